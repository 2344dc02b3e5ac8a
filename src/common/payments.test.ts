import { expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { freshServices } from '../../tests/support/services'
import { orderSubject } from './payments'

const ORDER = { subject: orderSubject(7), name: { order: 7 } }

it.each([
  ['the order is paid', { data: { pay_state: 3 } }, 'paid', false],
  ['the order is not', { data: { pay_state: 1 } }, 'unpaid', false],
  ['the provider is still at work', { data: { pay_state: 2 } }, 'open', true],
  ['the answer is lost', new HttpFailure('timeout'), 'open', true],
])('asks the server: when %s, the payment is under way no more', async (_, answer, state, isOpen) => {
  const { services } = freshServices({ token: 't', answers: { '/api/order/pay/state': answer } })
  services.payments.begin(ORDER)
  expect(await services.payments.ask(ORDER.subject)).toBe(state)
  expect(!!services.payments.find(ORDER.subject)).toBe(isOpen)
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
  vi.advanceTimersByTime(3 * 60 * 60 * 1000)
  expect([ORDER.subject, 'transfer:3'].map((subject) => !!services.payments.find(subject))).toEqual([
    false,
    true,
  ])
  vi.useRealTimers()
})

it('believes the phone that a payment is made until the server must have heard of it', async () => {
  vi.useFakeTimers()
  const { services } = freshServices({
    token: 't',
    answers: { '/api/order/pay/state': { data: { pay_state: 1 } } },
  })
  services.payments.begin({ ...ORDER, isTold: true })
  const states = []
  for (let minute = 0; minute < 3; minute++) {
    states.push(await services.payments.withdraw(7))
    vi.advanceTimersByTime(60_000)
  }
  expect(states).toEqual(['open', 'open', 'unpaid'])
  vi.useRealTimers()
})

it('only asks after a payment that the server refuses to withdraw', async () => {
  const { services, sentTo } = freshServices({
    token: 't',
    answers: {
      '/api/order/pay/state': { data: { pay_state: 2 } },
      '/api/order/pay/cancel': { code: 1, msg: '支付结果确认中' },
    },
  })
  services.payments.begin({ ...ORDER, covers: ['group:1'] })
  for (let time = 0; time < 2; time++) expect(await services.payments.withdraw(7)).toBe('open')
  expect(services.payments.find('group:1')).toMatchObject({ ...ORDER, isTold: true })
  expect(sentTo('/api/order/pay/cancel')).toHaveLength(1)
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
      '/api/order/pay/state': () => ({ data: { pay_state: states.length > 1 ? states.shift() : states[0] } }),
      '/api/order/pay/cancel': () => (states[0] === 3 ? { code: 1, msg: '订单已支付' } : {}),
    },
  })
  expect(await services.payments.withdraw(7)).toBe(outcome)
  expect(sentTo('/api/order/pay/cancel')).toHaveLength(cancels)
})

it('keeps a newer attempt when the answer about the last one comes late', async () => {
  vi.useFakeTimers()
  const { services } = freshServices({
    token: 't',
    answers: {
      '/api/order/pay/state': () => {
        vi.advanceTimersByTime(1000)
        services.payments.begin({ ...ORDER, isTold: true })
        return { data: { pay_state: 1 } }
      },
    },
  })
  services.payments.begin(ORDER)
  expect(await services.payments.ask(ORDER.subject)).toBe('open')
  expect(services.payments.find(ORDER.subject)?.isTold).toBe(true)
  vi.useRealTimers()
})
