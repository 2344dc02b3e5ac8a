import type { Component } from 'vue'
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
  const fresh = freshServices({ token: 'token', ...options })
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
