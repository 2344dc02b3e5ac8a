import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Apppay from './apppay.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function open(obj: string, { isRefused = false } = {}) {
  const fresh = freshServices({
    token: 'token',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/order/list': { data: [{ order_id: 7, order_no: '1234', payment: 'wxpay' }] },
      '/api/order/pay/new': { data: { wxpay: { package: 'p' } } },
    },
  })
  if (isRefused) fresh.payment.pay.mockRejectedValue({ errMsg: 'cancel' })
  const url = `/pages/cart/apppay?obj=${encodeURIComponent(obj)}`
  const { element } = mountComponent(Apppay, fresh.services, { url })
  await pass()
  return { ...fresh, element }
}

test.each([
  ['{"order_id":5}', [{ order_id: 5, payment: 'zhongjin' }]],
  ['{"order_no":"1234"}', [{ order_id: 7, payment: 'wxpay' }]],
  ['{"order_no":"123","order_id":5}', []],
  ['{"order_no":"1234&num=9"}', []],
  ['{', []],
  ['null', []],
])('the link %s pays %j', async (obj, paid) => {
  const { sentTo } = await open(obj)
  expect(sentTo('/api/order/pay/new')).toEqual(paid)
})

test('once paid it leads back to the app', async () => {
  const { sharing } = await open('{"order_id":5}')
  await tapText('返回App')
  expect(sharing.returnToApp).toHaveBeenCalledWith(encodeURIComponent('{"order_id":5,"pay_state":3}'))
})

test('a refused payment is withdrawn and not shown as paid', async () => {
  const { sentTo, element } = await open('{"order_id":5}', { isRefused: true })
  expect(sentTo('/api/order/pay/cancel')).toEqual([{ order_id: '5' }])
  expect(element.textContent).not.toContain('支付成功')
})
