import type { Id } from '.'
import type { GoodsPicture, MarketActivity, SpecRecord } from './goods'

declare module '.' {
  interface Calls {
    'GET /api/cart/goods/list': { params: { shop_id: Id; cart_type: CartType }; data: CartLine[] }
    'GET /api/policy/cart/list': {
      params: { shopId: Id; cartType: CartType; policyId: Id }
      data: CartLine[]
    }
  }
}

export interface CartLine {
  id: number
  goods_id: number
  goods_name?: string
  shop_id: number
  num: number
  head: GoodsPicture[]
  spec_id?: number
  spec?: SpecRecord
  common_market?: MarketActivity
}

/** What a checkout buys. */
export interface CheckoutLine {
  goods_id: number
  spec_id?: number
  num: number
}

export type CartType = 'default' | 'purchase' | 'reserve'
