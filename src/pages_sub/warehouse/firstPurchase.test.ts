/*
 * Drives a first purchase through payments that are split, late, interrupted or cancelled, and
 * checks what was paid, kept and sent. `open` mounts the composable over faked services with a
 * small server, whose count of the payments it has heard of decides how it answers about the
 * purchase. The fake payment raises that count unless the server is slow, so that phone and server
 * can disagree. A second `open` that is given the storage of the first plays the app being started
 * again.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { type ResumeRecord, useResumeRecord } from '@/areas/warehouse/resumeRecord'
import { Deferred } from '@/common/deferred'
import { purchaseSubject } from '@/common/payments'
import { useAction } from '@/components/action/action'
import { pass } from '../../../tests/support/hands'
import { mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { useFirstPurchase } from './firstPurchase'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const CREATE = '/api/agent/stock/create'
const EACH = 2000

/** A purchase of 50 yuan, of which WeChat takes 20 at a time. */
function open(stored: Record<string, unknown> = {}, more = {}) {
  const server = { known: 0, isSlow: false }
  // Worked out anew for each request: with `known` at 2 it reports 4000 fen paid and offers part
  // 3; at 3 the sum is capped at 5000 and `wxpay` is left out, as nothing remains to be paid.
  const offer = () => {
    const amtPayment = Math.min(server.known * EACH, 5000)
    const wxpay = amtPayment < 5000 ? { timestamp: String(server.known + 1) } : undefined
    return {
      data: {
        transNo: 'T1',
        amtTotal: 5000,
        amtPayment,
        currPayTime: server.known + 1,
        totalPayTime: 3,
        wxpay,
        ...more,
      },
    }
  }
  const phone = freshServices({
    token: 't',
    stored,
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      [CREATE]: offer,
      '/api/agent/stock/pay': offer,
    },
  })
  const asked: string[] = []
  const { made, page } = mountSetup(phone.services, () => {
    const purchase = useFirstPurchase({
      applyId: 9,
      transNo: ref(''),
      lines: ref([{ goods_id: 1, spec_id: 1, _num: 5 }]),
      delivery: async () => ({}),
      ask({ content = '' }) {
        asked.push(content)
        // Resolved at once, so each dialog counts as confirmed and the purchase runs on
        // unattended.
        return new Deferred<void, unknown>().resolve()
      },
    })
    return { ...purchase, submit: useAction(purchase.submit), records: useResumeRecord() }
  })
  const taken: string[] = []
  // The time stamp numbers the part, so `taken` tells which parts were paid. A slow server keeps
  // its old count although the phone says ok.
  phone.payment.pay.mockImplementation(async (request) => {
    if (request.provider === 'wxpay') taken.push(String(request.timeStamp))
    if (!server.isSlow) server.known++
    return { errMsg: 'ok' }
  })
  return { ...phone, ...made, page, server, asked, taken }
}

it('takes each part once, and then waits for the agent to be activated', async () => {
  const { submit, taken, asked, records, services, pages } = open()
  submit()
  await pass()
  expect(taken).toEqual(['1', '2', '3'])
  // Before part 3 the server reports 4000 of 5000 fen, which leaves 10 yuan.
  expect(asked.at(-1)).toContain('您已成功支付第 2 笔，再支付 10元')
  expect(await records.unfinished()).toBeUndefined()
  expect(services.payments.find(purchaseSubject(9))).toBeDefined()
  expect(pages.redirectTo).toHaveBeenCalledWith('/pages_sub/warehouse/success?t=3&id=9')
})

it('does not take a part again of which the server has yet to hear', async () => {
  const { submit, taken, server, isConfirming } = open()
  server.isSlow = true
  submit()
  await pass()
  submit()
  await pass()
  // The record has part 1 as taken while the server still offers it, so the second tap asks the
  // server again but opens no payment.
  expect([taken, isConfirming.value]).toEqual([['1'], true])

  Object.assign(server, { known: 1, isSlow: false })
  submit()
  await pass()
  expect([taken, isConfirming.value]).toEqual([['1', '2', '3'], false])
})

it('goes on with what was paid when the phone had ended the app', async () => {
  const ended = open()
  // This never settles, so storage stays as it was written just before the payment opened:
  // purchase T1 with no part taken.
  ended.payment.pay.mockImplementation(() => new Promise(() => {}))
  ended.submit()
  await pass()
  const stored = Object.fromEntries(ended.kept)

  const { submit, server, taken, sentTo } = open(stored)
  // The payment did go through while the app was gone, so the new start has to begin at part 2.
  server.known = 1
  submit()
  await pass()
  expect([sentTo(CREATE), taken]).toEqual([[], ['2', '3']])
})

it('holds nobody to a purchase that was paid in full before the app was closed', async () => {
  const ended = open()
  // With two parts known, the creation offers part 3 straight away; the phone takes it, but the
  // server doesn't hear of it.
  Object.assign(ended.server, { known: 2, isSlow: true })
  ended.submit()
  await pass()
  const stored = Object.fromEntries(ended.kept)
  const { records, services, server, submit, sentTo, pages } = open(stored)
  // The records are read here before `submit` has had a chance to load the profile they depend on.
  await services.store.getProfile()
  server.known = 2
  expect((await records.unfinished())?.transNo).toBe('T1')
  server.known = 3
  expect(await records.unfinished()).toBeUndefined()
  // No unfinished record is left to resume, so `submit` goes by the payment noted for the
  // application and finishes without creating anything.
  submit()
  await pass()
  expect(sentTo(CREATE)).toEqual([])
  expect(pages.redirectTo).toHaveBeenCalledWith('/pages_sub/warehouse/success?t=3&id=9')
})

it('goes on with the same purchase when nobody has told whether it is paid', async () => {
  const { submit, payment, page, sentTo } = open()
  payment.pay.mockImplementation(() => new Promise(() => {}))
  submit()
  await pass()
  // The page is hidden and shown again while time passes, which must end the wait for an answer
  // that never comes.
  for (const shown of [false, true]) {
    page.state.shown = shown
    await pass(4000)
  }
  expect(submit.busy).toBe(false)
  submit()
  await pass()
  expect([sentTo(CREATE).length, payment.pay.mock.calls.length]).toEqual([1, 2])
})

it.each([
  [0, undefined],
  [1, 'T1'],
])('with %i parts paid, a payment that was broken off leaves the purchase %s', async (known, transNo) => {
  const { submit, server, payment, records, pages } = open()
  // At 0 the cancel concerns part 1, so the record is dropped. At 1 it concerns part 2, and the
  // record has to stay because money was already taken.
  server.known = known
  payment.pay.mockRejectedValue({ errMsg: 'cancel' })
  submit()
  await pass()
  const left: ResumeRecord | undefined = await records.unfinished(9)
  expect([left?.transNo, pages.redirectTo.mock.calls]).toEqual([transNo, []])
})

it('holds nobody to an only payment that was broken off, though the server writes null for its number', async () => {
  // Null must count as payment 1 of 1: the cancel then empties `transNo`, and the second tap
  // creates a purchase of its own.
  const { submit, payment, sentTo } = open({}, { currPayTime: null, totalPayTime: null })
  payment.pay.mockImplementation(() => new Promise(() => {}))
  for (const _tap of [1, 2]) {
    payment.pay.mockRejectedValueOnce({ errMsg: 'cancel' })
    submit()
    await pass()
  }
  expect([sentTo(CREATE).length, payment.pay.mock.calls.length]).toEqual([2, 2])
})
