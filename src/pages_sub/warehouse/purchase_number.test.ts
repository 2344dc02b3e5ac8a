import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { purchaseSubject } from '@/common/payments'
import { pass } from '../../../tests/support/hands'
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
  services.payments.begin({ subject: purchaseSubject(9), isTold: true })
  const { element } = mountComponent(PurchaseNumber, services, {
    url: '/pages_sub/warehouse/purchase_number?id=9&t=1',
  })
  await pass(4000)
  expect(element.textContent).toContain('进货款已付清，正在开通')
  expect([sentTo('/api/agent/goods/list'), pages.redirectTo.mock.calls]).toEqual([[], []])
  application.state = 1
  await pass(4000)
  expect(pages.redirectTo.mock.calls).toEqual([['/pages_sub/warehouse/success?t=4']])
  expect(services.payments.find(purchaseSubject(9))).toBeUndefined()
})
