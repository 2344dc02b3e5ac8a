/*
 * Covers two states in which the first-purchase page must not sell: the goods are already paid for
 * and activation is pending, or WeChat payment can't be used here. Both tests change the faked
 * server's state while the page is open and check where it then leads the user, and that the goods
 * list was not requested before.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { purchaseSubject } from '@/common/payments'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import PurchaseNumber from './purchase_number.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('tells who has paid for a member when the member is activated, and sells nothing meanwhile', async () => {
  const application = { apply_id: 9, state: 0 }
  const { services, pages, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/apply_detail': () => ({ data: { ...application } }),
    },
  })
  // The payment is already noted before the page opens, so the page has to wait for activation
  // instead of offering goods.
  services.payments.begin({ subject: purchaseSubject(9), isTold: true })
  const { element } = mountComponent(PurchaseNumber, services, {
    url: '/pages_sub/warehouse/purchase_number?id=9&t=1',
  })
  await pass(4000)
  expect(element.textContent).toContain('进货款已付清，正在开通')
  expect([sentTo('/api/agent/goods/list'), pages.redirectTo.mock.calls]).toEqual([[], []])
  // The answer copies `application` at each request. No page event follows, so the page must find
  // the change by asking again as time passes.
  application.state = 1
  await pass(4000)
  expect(pages.redirectTo.mock.calls).toEqual([['/pages_sub/warehouse/success?t=4']])
  // Once the activation has been told, the note of the payment has to be gone.
  expect(services.payments.find(purchaseSubject(9))).toBeUndefined()
})

it('sells nothing where only WeChat could be paid by, and leads home whoever was activated elsewhere', async () => {
  const agent = { activated: 0 }
  const { services, device, feedback, pages, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
      '/api/home/conf': { data: { shop: { shop_id: 1, phone: '400' } } },
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': () => ({ data: { ...agent } }),
      '/api/shop/info': { data: { shop: { shop_id: 1, phone: '400' } } },
    },
  })
  // Without the app there is no way to pay, which the page must say before it loads any goods.
  device.hasApp.mockReturnValue(false)
  const { element, page } = mountComponent(PurchaseNumber, services, {
    url: '/pages_sub/warehouse/purchase_number',
  })
  await pass()
  expect(element.textContent).toContain('首次进货只能用微信支付，此处无法付款')
  expect(sentTo('/api/agent/goods/list')).toEqual([])
  await tapText('联系客服')
  expect(feedback.modal.mock.lastCall?.[0].content).toContain('400')
  // Coming home is tied to activation: as long as `activated` is 0, the user stays on the page.
  expect(pages.reLaunch).not.toHaveBeenCalled()
  agent.activated = 1
  // The activation happened elsewhere, so the page learns of it when it is shown again.
  emit(page, 'onShow')
  await pass()
  expect(pages.reLaunch.mock.calls).toEqual([['/pages/index']])
})
