/*
 * Plays one lost answer through the whole page: the server saves the waybill number, but the page
 * only sees a timeout. The handlers share the mutable `record`, so the detail request that follows
 * can reveal what the failed one has done. The test then expects the number on the page and the
 * dialog gone.
 */
import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import OrderAfter from './order_after.vue'

test('the dialog for a waybill closes when its answer was lost and the number stands there', async () => {
  vi.useFakeTimers()
  const record = {
    id: 7,
    type: 'returned',
    state: 'returning',
    goodsDeliverState: true,
    buyerLogisticsNo: '',
  }
  const { services } = freshServices({
    token: 't',
    answers: {
      '/api/after-sale/detail': () => ({ data: { ...record } }),
      '/api/logistics/company/list': { data: [{ code: 'SF', name: '顺丰速运' }] },
      '/api/company/stat_type': {},
      '/api/after-sale/deliver'({ params }) {
        record.buyerLogisticsNo = String(params.logisticsNo)
        return new HttpFailure('timeout')
      },
    },
  })
  const { element, page } = mountComponent(OrderAfter, services, { url: '/pages_sub/order/order_after?id=7' })
  emit(page, 'onShow')
  await pass()
  await tapText('填写单号')
  await tapText('请选择')
  await tapText('确定')
  const number = document.querySelector('input') as HTMLInputElement
  number.value = 'SF100'
  // Setting `value` from a script fires no event, so the page would not notice the number without
  // this.
  number.dispatchEvent(new Event('input'))
  await tapText('确定')
  await pass(5000)
  expect(element.textContent).toContain('SF100')
  expect(document.body.textContent).not.toContain('物流单号：')
  vi.useRealTimers()
})
