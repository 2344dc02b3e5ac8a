/*
 * Runs useTrade with the real channels inside a mounted setup, through an action that first clears
 * an earlier payment and then pays. The tests change the server's answers midway and move the
 * clock, then count the payment requests and the calls of paid. What the phone has kept can be
 * handed to a second open(), which plays a restart.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { HttpFailure } from '@/platform/http'
import { pass } from '../../../tests/support/hands'
import { mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { useChannels } from './modal/channels'
import { useTrade } from './trade'
import type { BusinessWay } from './types'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const PAY = '/api/recharge/pay'
const RESULT = '/api/scan/recharge/result'
const codes = { payment: 'balance', paymentDetail: 'balance' }
const way: BusinessWay = {
  ...codes,
  name: '余额',
  paymentProcessType: 'balance',
  isAddCard: false,
  bindCardInfo: null,
}

/** `stored`: what the phone held when it dropped the page. */
function open(stored = {}) {
  // Both answers are read from this object at the time of a request, so a test can change them
  // after open().
  const server = { opens: { data: { transId: 5 } } as unknown, result: 'waiting' }
  const phone = freshServices({
    token: 't',
    stored,
    answers: { [PAY]: () => server.opens as object, [RESULT]: () => ({ data: server.result }) },
  })
  const look = { place: '流水', open: vi.fn(), reload: vi.fn(), paid: vi.fn() }
  const { made, unmount } = mountSetup(phone.services, () => {
    const { $ajax } = useApp()
    const toPay = useChannels(() => Promise.resolve('beside' as const))
    const trade = useTrade(ref({ toPay }), { subject: () => 'recharge', ...look })
    const recharge = useAction(async (steps) => {
      // Has to come before pay: while an earlier payment is open, this asks the user, and a
      // refusal keeps the action from reaching the request below.
      await trade.clear(steps)
      await trade.pay(steps, way, 500, () =>
        $ajax(PAY, { accountType: 0, amount: 500, ...codes }, { type: 'post' }),
      )
    })
    return { trade, recharge }
  })
  return { ...phone, ...made, look, server, unmount }
}

it('goes on asking after a payment that nobody has confirmed, and takes no second one meanwhile', async () => {
  const { recharge, trade, look, server, sentTo, feedback } = open()
  recharge()
  await pass(6000)
  expect([trade.isOpen, look.paid.mock.calls.length, look.reload.mock.calls.length]).toEqual([true, 0, 1])
  expect(feedback.toast.mock.lastCall?.[0]).toContain('支付确认中')

  // The user declines to pay again, so the count of requests stays at 1. The 500 of the first
  // payment appears as ¥5 in the question.
  feedback.modal.mockResolvedValueOnce(false)
  recharge()
  await pass()
  expect(feedback.modal.mock.lastCall?.[0].content).toContain('上一次“充值 ¥5”没有收到结果')
  expect([sentTo(PAY).length, look.open.mock.calls.length]).toEqual([1, 1])

  server.result = 'successful'
  await pass(3000)
  expect([trade.isOpen, look.paid.mock.calls.length]).toEqual([false, 1])
})

it('is paid only once when its answer is lost', async () => {
  const { recharge, trade, server, sentTo, feedback } = open()
  // A timeout does not tell whether the server took the payment, so it counts as open and the
  // second tap sends nothing.
  server.opens = new HttpFailure('timeout')
  feedback.modal.mockResolvedValue(false)
  recharge()
  await pass()
  recharge()
  await pass()
  expect([sentTo(PAY).length, trade.isOpen]).toEqual([1, true])
})

it('tells how a payment has ended, though the phone had dropped its page, and the app was shown without it', async () => {
  const { recharge, kept, unmount } = open()
  recharge()
  await pass(6000)
  unmount()
  // The new page never pays, so the amount 500 and transId 5 expected below can only come from
  // what was kept.
  const { look, server, services } = open(Object.fromEntries(kept))
  server.result = 'successful'
  await services.payments.askAll()
  await pass(3000)
  expect(look.paid.mock.calls).toEqual([[{ amount: 500, transId: 5 }]])
})

it('is not paid again by who is still asked about it when it is heard of', async () => {
  const { recharge, look, server, sentTo, feedback } = open()
  recharge()
  await pass(6000)
  let answer = (_: boolean) => {}
  feedback.modal.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve
    }),
  )
  recharge()
  await pass()
  server.result = 'successful'
  await pass(3000)
  // The consent comes after the payment was found successful, so it must not lead to a second
  // request.
  answer(true)
  await pass()
  expect([look.paid.mock.calls.length, sentTo(PAY).length]).toEqual([1, 1])
})
