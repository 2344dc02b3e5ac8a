/*
 * Checks that a purchase waits when the address shown is out of date. The default address and its
 * detail answer with different streets, and the first tap on pay must bring up the newer one
 * without creating an order. A later tap may then send it.
 */
import { expect, it, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import ConfirmPurchase from './confirm_purchase.vue'

const CREATE = '/api/agent/stock/create'

it('sends nothing to an address that was changed elsewhere, before the user has seen it', async () => {
  const home = { addr_id: 1, name: '林晓晴', phone: '13800138001', province: '浙', city: '杭', county: '西' }
  const { services, sentTo } = freshServices({
    token: 't',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/user/address/default/info': { data: { ...home, detail: '老街' } },
      '/api/user/address/detail': { data: { ...home, detail: '新街' } },
      [CREATE]: { code: 1, msg: '库存不足' },
    },
  })
  services.warehouse.setGoods([{ goods_id: 1, spec_id: 1, _num: 5 }])
  const { element } = mountComponent(ConfirmPurchase, services, {
    url: '/pages_sub/warehouse/confirm_purchase?id=9&need_addr=1',
  })
  const pay = () => element.querySelector<HTMLElement>('.btn.main')?.click()
  await vi.waitUntil(() => element.textContent?.includes('老街'))
  pay()
  await vi.waitUntil(() => element.textContent?.includes('新街'))
  expect(sentTo(CREATE)).toEqual([])
  // Taps until a request goes out, as the page may not take the first of them.
  await vi.waitUntil(() => {
    pay()
    return sentTo(CREATE).length
  })
  expect(sentTo(CREATE)[0]).toMatchObject({ addr_id: 1 })
})
