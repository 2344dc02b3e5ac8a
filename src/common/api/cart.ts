import type { GoodsPicture, MarketActivity, SpecRecord } from './goods'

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
