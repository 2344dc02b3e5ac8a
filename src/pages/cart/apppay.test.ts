/*
 * Opens the payment page from a link and plays the server for it. `open` builds the order and the
 * answers, mounts the page with the order in `obj`, and lets the first requests settle. The tests
 * then tap, and compare what was sent with `sentTo` and what is shown with `text`. The order's
 * `pay_state` is kept apart in `server`, so that a payment can change what later requests read.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { OrderRecord } from '@/common/api/order'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Apppay from './apppay.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const PAY = '/api/order/pay/new'
const WECHAT = { payment: 'wxpay', payment_detail: 'miniApp' }

async function open(
  obj: object | string,
  { ways = ['balance', 'wxpay'], ...fields }: Partial<OrderRecord> & { ways?: string[] } = {},
) {
  // Amounts are in hundredths: 6000 is shown as 60.
  const order = { order_id: 7, order_no: '1234', amt_total: 6000, ...fields }
  const server = { pay_state: fields.pay_state ?? 1 }
  const fresh = freshServices({
    token: 'token',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/order/detail': ({ params }) =>
        params.order_id === '7' ? { data: { ...order, ...server } } : { code: 404 },
      '/api/order/list': () => ({ data: [{ ...order, ...server }] }),
      '/api/order/unionPay/state': { data: { amount: 2000 } },
      '/api/user/pay': {
        data: ways.map((channel) => ({
          name: channel,
          paymentProcessType: channel,
          payment: channel,
          paymentDetail: 'miniApp',
        })),
      },
      '/api/order/pay/state': {},
      '/api/order/pay/cancel': {},
      [PAY]() {
        // The order counts as paid from the request on, before WeChat's own payment has gone
        // through.
        server.pay_state = 2
        return { data: { wxpay: { package: 'p' } } }
      },
    },
  })
  // A text goes into the link unchanged, so that broken JSON can be tried too.
  const address = encodeURIComponent(typeof obj === 'string' ? obj : JSON.stringify(obj))
  const { element } = mountComponent(Apppay, fresh.services, { url: `/pages/cart/apppay?obj=${address}` })
  await pass()
  return { ...fresh, server, text: () => element.textContent }
}

// The link's own `payment` and `total` must not count: 0.01 is asked for, and the order's 60 is
// shown. For the `unionPay` order, it is the 2000 of its state that WeChat pays.
test.each([
  [{ order_id: 7, payment: 'shopBalance', total: 0.01 }, {}, WECHAT, '待支付60'],
  [{ order_no: '1234' }, {}, WECHAT, '待支付60'],
  [
    { order_id: 7 },
    { payment: 'unionPay' },
    { payment: 'unionPay', payment_detail: 'unionPay', union_pay_params: [{ ...WECHAT, amount: 2000 }] },
    '待支付20',
  ],
])('the link %j pays by WeChat, and only once it is asked to', async (obj, order, way, price) => {
  const { sentTo, text } = await open(obj, order)
  // Time enough for a payment that would start by itself.
  await pass(5000)
  expect(sentTo(PAY)).toEqual([])
  expect(text()).toContain(price)
  await tapText('立即支付')
  expect(sentTo(PAY)).toEqual([{ order_id: 7, ...way }])
  expect(text()).toContain('支付成功')
})

// The list answers with order 1234 whatever is asked for, so the page has to compare the number
// itself: "123" must not pass for it.
test.each(['{', 'null', '{"order_no":"123"}', '{"order_no":"1234&num=9"}', '{"order_id":8}'])(
  'the link %s names no order',
  async (obj) => expect((await open(obj)).text()).not.toContain('立即支付'),
)

test('an order that WeChat cannot confirm is not paid here', async () => {
  const { sentTo, feedback } = await open({ order_id: 7 }, { ways: ['balance', 'shopBalance', 'zhongjin'] })
  await tapText('立即支付')
  expect(sentTo(PAY)).toEqual([])
  expect(feedback.toast).toHaveBeenCalledWith('该订单不支持微信支付')
})

test('once paid it leads back to the app', async () => {
  const { sharing } = await open({ order_id: 7 }, { pay_state: 3 })
  await tapText('返回App')
  expect(sharing.returnToApp).toHaveBeenCalledWith(encodeURIComponent('{"order_id":7,"pay_state":3}'))
})

test('a refused payment is withdrawn and not shown as paid', async () => {
  const { sentTo, payment, text } = await open({ order_id: 7 })
  // The server's order stands at 2 by now, and cancelling doesn't set it back. The page must still
  // not call it paid.
  payment.pay.mockRejectedValue({ errMsg: 'cancel' })
  await tapText('立即支付')
  expect(sentTo('/api/order/pay/cancel')).toEqual([{ order_id: '7' }])
  expect(text()).not.toContain('支付成功')
})

test('what WeChat has taken on an earlier visit is not offered again', async () => {
  const { services, sentTo, text } = await open({ order_id: 7 }, { pay_state: 2 })
  // Stands for a payment begun earlier. A tap must then neither withdraw it nor start a second
  // one.
  services.payments.begin({ subject: 'order:7', name: { order: 7 }, isTold: true })
  await pass()
  expect(text()).toContain('支付确认中')
  await tapText('立即支付')
  expect([sentTo('/api/order/pay/cancel'), sentTo(PAY)]).toEqual([[], []])
})
