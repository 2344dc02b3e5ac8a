/*
 * Mounts a page on fresh services whose store already holds a shop and a home configuration, and
 * builds goods and discounts as test data.
 */
import type { Component } from 'vue'
import type { GoodsRecord } from '@/common/api/goods'
import type { CompanyType, MineConfig } from '@/common/api/home'
import { mountComponent } from './mount'
import { type FreshOptions, freshServices } from './services'

interface Options extends FreshOptions {
  purpose?: CompanyType
  mine?: MineConfig
}

/** Opens a page for a user who is logged in, in the shop 9. */
export function openInShop(
  component: Component,
  url: string,
  { purpose = 'social_mall', mine, ...options }: Options,
) {
  // The options are spread last, so a test's own token wins; an explicit undefined leaves the
  // phone without a login.
  const fresh = freshServices({ token: 'token', ...options })
  // Filled before the mount below, so that the component finds its shop and purpose from setup on.
  Object.assign(fresh.services.store, { homeConfig: { app: { purpose }, mine }, shop: { shop_id: 9 } })
  return {
    ...fresh,
    ...mountComponent(component, fresh.services, { url }),
  }
}

export const textsOf = (selector: string) =>
  [...document.querySelectorAll(selector)].map(({ textContent }) => textContent?.trim())

export const namedGoods = (...ids: number[]) =>
  ids.map((goods_id) => ({ goods_id, goods_name: `商品${goods_id}` }))

/** A period discount that is open now. */
export function runningDiscount(spec_id: number, price: number): GoodsRecord['common_market'] {
  // In whole seconds: at 1000000 the period runs from 999400 to 1000600, ten minutes either way.
  const now = Math.floor(Date.now() / 1000)
  return {
    market_id: 3,
    market_type: 'period_discount',
    market_state: 1,
    market_config: { trepeat_begin: now - 600, trepeat_end: now + 600 },
    spec: [{ spec_id, price }],
  }
}
