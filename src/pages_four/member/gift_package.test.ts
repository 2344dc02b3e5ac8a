/*
 * Mounts the gift page without a token and checks the address that a tap on a goods card leads to.
 */
import { expect, it, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import GiftPackage from './gift_package.vue'

it('sells a gift package to a visitor in the shop that they see, and not in the head shop', async () => {
  const goods_list = [{ goods_id: 5, shop_id: 1, goods_name: '礼包' }]
  const { services, pages } = freshServices({
    answers: { '/api/vip/policyset/vip_exclusive': { data: { goods_list } } },
  })
  // The goods belong to shop 1 and the visitor is in shop 9, so an id taken from either would show
  // up in the address, where `shop_id` is expected to be empty.
  services.store.shop = { shop_id: 9 }
  const { element } = mountComponent(GiftPackage, services)
  const card = () => element.querySelector<HTMLElement>('.goods-cell')
  // The card appears only once the list has been answered.
  await vi.waitUntil(card)
  card()?.click()
  expect(pages.navigateTo.mock.calls).toEqual([['/pages/goods/detail?goods_id=5&shop_id=&action=common']])
})
