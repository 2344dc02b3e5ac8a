/*
 * Mounts the payment page on stubbed services and checks where it sends the user. With an address
 * it asks first and then opens it, except in WeChat's browser, which only shows it. With a charge
 * or an order, a press on the bottom button asks the server how the payment stands, and the answer
 * decides the event or the next page.
 */
import { expect, test, vi } from 'vitest'
import { mountComponent } from '../../tests/support/mount'
import { browseWith, WECHAT } from '../../tests/support/phone'
import { type FreshOptions, freshServices } from '../../tests/support/services'
import Alipay from './alipay.vue'

function open(query: string, { agrees = true, ...options }: FreshOptions & { agrees?: boolean } = {}) {
  const fresh = freshServices({ token: 'token', ...options })
  // The answer must be set before mounting, because the page asks as soon as it opens.
  fresh.feedback.modal.mockResolvedValue(agrees)
  const { element } = mountComponent(Alipay, fresh.services, { url: `/pages_third/alipay?${query}` })
  return {
    ...fresh,
    element,
    press: () => element.querySelector<HTMLElement>('.bottom-bar button')?.click(),
  }
}

// The first address holds an escaped &, which must arrive unchanged: decoding it once too often
// would turn %26 into a further separator. Schemes other than https are not opened even though the
// user would agree.
test.each([
  ['https://pay.test/?a=1&b=%26', true, 1],
  ['https://pay.test/', false, 0],
  ['javascript:alert(1)', true, 0],
  ['weixin://pay', true, 0],
])('a browser outside WeChat goes to %s, answered %s, %i times', async (url, answer, times) => {
  const { device, feedback } = open(`url=${encodeURIComponent(url)}`, { agrees: answer })
  expect(device.openUrl).not.toHaveBeenCalled()
  // Waits for whatever questions were asked. Where none was, the list is empty and the wait ends
  // at once, as does the loop over the contents below.
  await Promise.all(feedback.modal.mock.results.map(({ value }) => value))
  expect(device.openUrl.mock.calls).toEqual(Array(times).fill([url]))
  for (const [asked] of feedback.modal.mock.calls) expect(asked.content).toContain('pay.test')
})

test('whoever has refused can still go there', async () => {
  const { device, feedback, press } = open(`url=${encodeURIComponent('https://pay.test/')}`, {
    agrees: false,
  })
  // The first refusal has to be over before the stub starts to agree, or the press would not be
  // what opens the address.
  await feedback.modal.mock.results[0]?.value
  feedback.modal.mockResolvedValue(true)
  press()
  await vi.waitFor(() => expect(device.openUrl).toHaveBeenCalledWith('https://pay.test/'))
})

test("WeChat's browser shows the address and goes nowhere", () => {
  browseWith(WECHAT)
  const { feedback, element } = open(`url=${encodeURIComponent('https://pay.test/')}`)
  expect(feedback.modal).not.toHaveBeenCalled()
  expect(element.textContent).toContain('https://pay.test/')
})

test.each([
  [{ data: 'successful' }, 1],
  [{ data: 'waiting' }, 0],
  [{ code: 1 }, 0],
])('a business payment with the answer %j is announced %i times', async (answer, times) => {
  // A lone % is a malformed escape, on which decodeURIComponent throws; the page must work in
  // spite of it.
  const { press, events, pages } = open('chargeId=5&url=%', {
    answers: { '/api/scan/recharge/result': answer },
  })
  const heard = vi.fn()
  events.on('charge', heard)
  press()
  // The page goes back whatever the answer is, so this marks the end even for the cases in which
  // no event is expected.
  await vi.waitFor(() => expect(pages.navigateBack).toHaveBeenCalled())
  expect(heard).toHaveBeenCalledTimes(times)
})

// States 2 and 3 lead to the success page with the number of orders. State 1 leads to the order
// itself, or to the list when the payment was split, as one id can't stand for several orders.
test.each([
  [3, 1, '/pages/cart/success?id=7&pay_state=3&n_split_order=1'],
  [2, 2, '/pages/cart/success?id=7&pay_state=2&n_split_order=2'],
  [1, 1, '/pages/me/order_detail?id=7'],
  [1, 2, '/pages/me/order_list?w=me&t=all'],
])('with the state %d, %d orders go on at %s, and the payment is left alone', async (pay_state, n, page) => {
  // The state is read from the order's detail; the answer of the pay state request is empty here.
  const { press, pages, sentTo } = open(`orderId=7&n_split_order=${n}`, {
    answers: { '/api/order/pay/state': {}, '/api/order/detail': { data: { pay_state } } },
  })
  press()
  await vi.waitFor(() => expect(pages.redirectTo).toHaveBeenCalledWith(page))
  expect(sentTo('/api/order/pay/cancel')).toEqual([])
})
