/*
 * Tests when the button that leads a dealer to the own shop appears, and what a click on it does.
 * The shop and the configuration are placed in the store before mounting.
 */
import { expect, it, vi } from 'vitest'
import type { HomeConfig } from '@/common/api/home'
import type { ShopRecord } from '@/common/api/shop'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import AppDealer from './appDealer.vue'

const agent: HomeConfig = { app: { purpose: 'agent' } }
const own = { shop_id: 2 }

function show(homeConfig: HomeConfig, shop: ShopRecord) {
  const answers = { '/api/shop/info': { data: { shop: own, my_shop: own } } }
  const fresh = freshServices({ token: 't', answers })
  Object.assign(fresh.services.store, { homeConfig, shop })
  const { element } = mountComponent(AppDealer, fresh.services, { url: '/pages/me/index' })
  return { ...fresh, button: element.querySelector('button') }
}

// Each row breaks one condition that the click test below meets: another shop is open, an own shop
// exists, no `shopId` is fixed, and the purpose is `agent`.
it.each([
  ['in the own shop', agent, { ...own, my_shop: own }],
  ['without an own shop', agent, { shop_id: 1, my_shop: null }],
  ['in a company of one shop', { ...agent, mine: { agent: { shopId: 1 } } }, { shop_id: 1, my_shop: own }],
  ['in another kind of company', {}, { shop_id: 1, my_shop: own }],
])('keeps away %s', (_, config, shop) => {
  expect(show(config, shop).button).toBeNull()
})

// The prepared answers hold only the shop's info, none for the switch.
it('opens the home page in the own shop, even when the server refuses the switch', async () => {
  const { button, pages, services, sent } = show(agent, { shop_id: 1, my_shop: own })
  button?.click()
  await vi.waitUntil(() => pages.reLaunch.mock.calls.length)
  expect(pages.reLaunch).toHaveBeenCalledWith('/pages/index?shop_id=2')
  // The switch is the first request sent, and the store still ends up with shop 2.
  expect(sent[0]).toMatchObject({ path: '/api/shop/switch', params: { shopId: 2 } })
  expect(services.store.shop?.shop_id).toBe(2)
})
