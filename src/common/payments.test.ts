/*
 * Runs the payments service against canned server answers, keyed by path, and checks the state it
 * returns and what it still holds. A test begins a payment, or doesn't, then asks or withdraws.
 * Age decides much, so some tests move a fake clock and put the real one back at the end.
 */
import { expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { type Answers, freshServices } from '../../tests/support/services'
import type { OrderRecord } from './api/order'
import { orderSubject, type PaymentState } from './payments'

const ORDER = { subject: orderSubject(7), name: { order: 7 } }

const STATE = '/api/order/pay/state'
const CANCEL = '/api/order/pay/cancel'
const RECORD = '/api/order/detail'

/**
 * After a lost cancel an unpaid order stays open; after a refused one it may end, once two minutes
 * have passed.
 */
const LOST = new HttpFailure('timeout')
const REFUSED = { code: 1, msg: '没有进行中的支付' }

// With pay_state 4, an order_state of -1 still reads as paid but -2 as closed. The record of 1 and
// 1 says "due", which ask reports as open while the payment is held.
it.each<[string, Partial<OrderRecord>, PaymentState, Answers?]>([
  ['is paid', { order_state: 2, pay_state: 3 }, 'paid'],
  ['is not paid yet', { order_state: 1, pay_state: 1 }, 'open'],
  ['is still with the provider', { order_state: 1, pay_state: 2 }, 'open'],
  ['may have been paid since', { order_state: 1, pay_state: 1 }, 'open', { [STATE]: LOST }],
  ['is paid, though the server can ask nobody', { order_state: 2, pay_state: 3 }, 'paid', { [STATE]: LOST }],
  ['is silent', {}, 'open', { [RECORD]: LOST }],
  ['was paid, and its group has failed', { order_state: -1, pay_state: 4 }, 'paid'],
  ['was paid too late', { order_state: -2, pay_state: 4 }, 'closed'],
  ['has expired', { order_state: -2, pay_state: 1 }, 'closed'],
  ['was cancelled while it was paid', { order_state: 0, pay_state: 2 }, 'closed'],
])('has the server ask the provider, and reads the order: it %s', async (_, data, state, answers) => {
  const { services } = freshServices({ token: 't', answers: { [STATE]: {}, [RECORD]: { data }, ...answers } })
  services.payments.begin(ORDER)
  expect(await services.payments.ask(ORDER.subject)).toBe(state)
  expect(!!services.payments.find(ORDER.subject)).toBe(state === 'open')
})

/** What three tries to withdraw a payment come to, a minute apart. */
async function withdrawThrice(pay_state: number, answers: Answers, isUnpaid?: boolean) {
  vi.useFakeTimers()
  const { services, sentTo } = freshServices({
    token: 't',
    answers: { [STATE]: {}, [RECORD]: { data: { order_state: 1, pay_state } }, ...answers },
  })
  services.payments.begin({ ...ORDER, covers: ['group:1'] })
  const states = []
  // The tries fall at ages of 0, 60 and 120 seconds. A server may be unaware of a payment only
  // below 120, so the third try is the first at which a refusal can mean that nothing is left to
  // close.
  for (let minute = 0; minute < 3; minute++) {
    // Only the first knows how the phone has put it.
    states.push(await services.payments.withdraw(7, isUnpaid && !minute))
    vi.advanceTimersByTime(60_000)
  }
  vi.useRealTimers()
  return { states, cancels: sentTo(CANCEL).length, held: services.payments.find('group:1') }
}

/** A server may call an order unpaid all the time until the money comes. */
const NOT_YET = [REFUSED, REFUSED, {}]

// In the third row the refused cancel counts as the server having looked, so the next reading of
// the order gives "due" though the state request is lost. With pay_state 2 it reads as open at
// each of the three tries.
it.each<[string, number, Answers, string[], number]>([
  ['closes it only later', 1, { [CANCEL]: () => NOT_YET.shift() ?? {} }, ['open', 'open', 'unpaid'], 3],
  ['has nothing to close', 1, { [CANCEL]: REFUSED }, ['open', 'open', 'unpaid'], 3],
  [
    'has nothing to close, nor to tell',
    1,
    { [CANCEL]: REFUSED, [STATE]: LOST },
    ['open', 'open', 'unpaid'],
    3,
  ],
  ['is still confirming it', 2, { [CANCEL]: REFUSED }, ['open', 'open', 'open'], 3],
  ["can't be reached", 1, { [CANCEL]: LOST }, ['open', 'open', 'open'], 3],
])('takes no refusal for a payment, and tries again each time: a server that %s', async (...given) => {
  const [, pay_state, answers, expected, cancels] = given
  const { states, held, ...sent } = await withdrawThrice(pay_state, answers)
  expect([states, sent.cancels]).toEqual([expected, cancels])
  expect([!!held, held?.isTold]).toEqual([expected.at(-1) === 'open', undefined])
})

// Only the first call passes isUnpaid; the later two answer the same because the payment was
// marked isBrokenOff. That mark also clears covers, so "group:1" finds nothing although the
// order's payment is still held.
it('lets nobody wait for a server to close what was broken off on the phone', async () => {
  const { states, cancels, held } = await withdrawThrice(2, { [CANCEL]: REFUSED }, true)
  expect([states, cancels, held]).toEqual([['unpaid', 'unpaid', 'unpaid'], 3, undefined])
})

it.each([
  ['successful', 'paid'],
  ['waiting', 'open'],
  ['failed', 'unpaid'],
])('takes "%s" of a trade for %s', async (data, state) => {
  const { services } = freshServices({ token: 't', answers: { '/api/scan/recharge/result': { data } } })
  services.payments.begin({ subject: 'recharge:1', name: { trade: 5 } })
  expect(await services.payments.ask('recharge:1')).toBe(state)
})

it('forgets a payment that no provider takes any more, but warns longer of what nobody can ask after', () => {
  vi.useFakeTimers()
  const { services } = freshServices()
  services.payments.begin(ORDER)
  services.payments.begin({ subject: 'transfer:3', note: '转账 ¥500' })
  // Three hours lies between the limits: two for a payment with a name, 24 for one with neither
  // name nor isTold.
  vi.advanceTimersByTime(3 * 60 * 60 * 1000)
  expect([ORDER.subject, 'transfer:3'].map((subject) => !!services.payments.find(subject))).toEqual([
    false,
    true,
  ])
  vi.useRealTimers()
})

it('believes the phone that a payment is made until the server must have heard of it', async () => {
  vi.useFakeTimers()
  const { services, sentTo } = freshServices({
    token: 't',
    answers: { [STATE]: {}, [CANCEL]: {}, [RECORD]: { data: { pay_state: 1 } } },
  })
  services.payments.begin({ ...ORDER, isTold: true })
  const states = []
  for (let minute = 0; minute < 3; minute++) {
    // Below 120 seconds isTold keeps the cancel from going out. At 120 the "due" order clears it,
    // and the same call goes on to cancel.
    states.push([await services.payments.withdraw(7), sentTo(CANCEL).length])
    vi.advanceTimersByTime(60_000)
  }
  expect(states).toEqual([
    ['open', 0],
    ['open', 0],
    ['unpaid', 1],
  ])
  vi.useRealTimers()
})

// Age is the absolute distance from since: a payment dated three days ahead would otherwise have a
// negative age and be held until the clock caught up.
it.each([-3, 3])('holds nobody up for days when a clock that was %d days off is put right', async (days) => {
  vi.useFakeTimers()
  const { services } = freshServices()
  const now = Date.now()
  vi.setSystemTime(now + days * 24 * 60 * 60 * 1000)
  services.payments.begin(ORDER)
  vi.setSystemTime(now)
  expect(services.payments.find(ORDER.subject)).toBeUndefined()
  vi.useRealTimers()
})

it('closes what was begun here also where the order never says that it is being paid', async () => {
  const { services, sentTo } = freshServices({
    token: 't',
    answers: { [STATE]: {}, [CANCEL]: {}, [RECORD]: { data: { order_state: 1, pay_state: 1 } } },
  })
  services.payments.begin(ORDER)
  // The first round sends the cancel and ends the payment. The second finds an unpaid order with
  // nothing begun and answers without a cancel.
  for (let time = 0; time < 2; time++) expect(await services.payments.withdraw(7)).toBe('unpaid')
  expect(sentTo(CANCEL)).toHaveLength(1)
})

it.each([
  ['is paid', [3], 'paid', 0],
  ['is not paid', [1], 'unpaid', 0],
  ['is open', [2], 'unpaid', 1],
  ['is paid while it is withdrawn', [2, 3], 'paid', 1],
])('withdraws only what is open: an order that %s', async (_, states, outcome, cancels) => {
  const { services, sentTo } = freshServices({
    token: 't',
    answers: {
      [STATE]: {},
      // Each reading of the order uses up one state, and the last one repeats. For [2, 3] the
      // first reading gives 2 and leaves [3], so the cancel is refused and the next reading finds
      // 3: paid.
      [RECORD]: () => ({ data: { pay_state: states.length > 1 ? states.shift() : states[0] } }),
      [CANCEL]: () => (states[0] === 3 ? { code: 1, msg: '订单已支付' } : {}),
    },
  })
  expect(await services.payments.withdraw(7)).toBe(outcome)
  expect(sentTo(CANCEL)).toHaveLength(cancels)
})

it('keeps a newer attempt when the answer about the last one comes late', async () => {
  vi.useFakeTimers()
  const { services } = freshServices({
    token: 't',
    answers: {
      [STATE]: {},
      [RECORD]: () => {
        // The second that passes gives the newer attempt another since, by which the late answer
        // is seen to belong to the older one.
        vi.advanceTimersByTime(1000)
        services.payments.begin({ ...ORDER, note: 'the newer one' })
        return { data: { pay_state: 1 } }
      },
    },
  })
  services.payments.begin(ORDER)
  expect(await services.payments.ask(ORDER.subject)).toBe('open')
  expect(services.payments.find(ORDER.subject)?.note).toBe('the newer one')
  vi.useRealTimers()
})
