/*
 * Mounts the transfer page on canned answers, taps its submit button and types the payment
 * password, then looks at the requests sent and the messages shown. The tests share `submit`,
 * whose answers they override by path. Time is faked, so a late answer arrives only when a test
 * passes the time. An order counts as made once a request to a path ending in `/create` is sent.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { TransferPreview } from '@/common/api/order/shipping'
import { pass, tapText, typePassword } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import TransferOrder from './transfer_order.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const detail = { data: { order_id: 7, order_profile: { dock: '东门' } } }

async function submit(more: Answers, query = '') {
  // `more` is spread last, so a test's answer replaces the default for the same path.
  const answers: Answers = {
    '/api/order/new/preview': { data: { amtTotal: 100 } },
    '/api/page/extends/fields': { data: [{ fieldName: 'dock' }, { fieldName: 'day' }] },
    '/api/order/detail': detail,
    '/api/order/new/create': {},
    '/api/user/pay/success': {},
    ...more,
  }
  const fresh = freshServices({ token: 'token', answers })
  mountComponent(TransferOrder, fresh.services, { url: `/pages_third/me/transfer_order?id=7${query}` })
  await pass()
  await tapText(query ? '提交订单' : '确认转单')
  // `created` is a function because the order is sent only after the password, when `submit` has
  // long returned.
  return { ...fresh, created: () => fresh.sent.filter(({ path }) => path.endsWith('/create')) }
}

const late = () => new Promise<typeof detail>((resolve) => setTimeout(resolve, 3000, detail))

// `dock` keeps its stored value, while `day` has none and goes out blank. If the detail fails, no
// profile is sent: `toEqual` takes an undefined property for a missing one.
test.each<[string, Answers, object | undefined]>([
  ['have come', {}, { dock: '东门', day: '' }],
  ['are late', { '/api/order/detail': late }, { dock: '东门', day: '' }],
  ['have failed', { '/api/order/detail': { code: 1 } }, undefined],
])('no blank overwrites stored values that %s', async (_, answers, orderProfile) => {
  const { created } = await submit(answers)
  await typePassword()
  // Longer than the 3000 ms of `late`, so the order that waits for the detail is out by then.
  await pass(4000)
  expect(created().map(({ params }) => params)).toEqual([
    { orderId: '7', type: 'transfer', payPassword: expect.stringMatching(/^\w{32}$/), orderProfile },
  ])
})

test.each<TransferPreview>([{ error: { code: 1, msg: '余额不足' } }, { goods: [{ unsupported: '已下架' }] }])(
  'a preview with %j tells why, and is not submitted',
  async (data) => {
    await submit({ '/api/order/new/preview': { data } })
    expect(document.body.textContent).toMatch(/余额不足|已下架/)
    await expect(typePassword()).rejects.toThrow('No keypad')
  },
)

test("what the company ships is paid by the shop's account, not by the dealer's", async () => {
  const { sentTo } = await submit({}, '&type=consignment')
  await typePassword()
  for (const step of ['preview', 'create'])
    expect(sentTo(`/api/order/new/${step}`).at(-1)).toMatchObject({ type: 'consignment' })
})

test.each<[TransferPreview, string]>([
  [{ amtTotal: 120 }, '订单金额已变为¥1.20，请确认后再提交'],
  [{ amtTotal: 100, goods: [{ unsupported: '已下架' }] }, '已下架'],
])('what has become %j behind the keypad is told, and not submitted', async (now, told) => {
  // The answer reads `data` anew at each request, so the reassignment below reaches only later
  // previews. Amounts are in fen: 120 is told as ¥1.20.
  let data: TransferPreview = { amtTotal: 100 }
  const { created, feedback } = await submit({ '/api/order/new/preview': () => ({ data }) })
  data = now
  await typePassword()
  expect(feedback.toast).toHaveBeenCalledWith(told)
  expect(created()).toEqual([])
})

test('a user without a contract is led to sign one', async () => {
  const { pages } = await submit({ '/api/order/new/create': { code: -30, msg: '请先签约' } })
  await typePassword()
  await pass(1000)
  await tapText('签约')
  expect(pages.navigateTo).toHaveBeenCalledWith('/pages_sub/account/employed_certification')
})
