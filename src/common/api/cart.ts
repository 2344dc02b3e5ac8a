import type { Flag, Id } from '.'
import type { CrowdActivity, NewUserActivity } from './activity'
import type { AddressRecord } from './address'
import type { GoodsPicture, SaleTerms, SpecRecord } from './goods'
import type { LineMarket, MarketActivity, MarketType, PresentBlock } from './market'

declare module '.' {
  interface Calls {
    'GET /api/cart/goods/list': { params: { shop_id: Id; cart_type: CartType }; data: CartLine[] }
    'GET /api/policy/cart/list': {
      params: { shopId: Id; cartType: CartType; policyId: Id }
      data: CartLine[]
    }
  }
}

export type CartType = 'default' | 'purchase' | 'reserve'

/** The spec of a line, with what the app writes on it. */
export interface LineSpec extends SpecRecord {
  /** Its own price in fen, while `price` is that of a promotion. */
  _market_origin_price?: number
  _img?: string
  _disabled?: Unsupported | null
}

/** Why the server won't sell a line. */
export interface Unsupported {
  goods_id?: number
  spec_id?: number
  /** The promotion that it is a gift of. */
  present_market_id?: number
  msg?: string
}

/** The unit that a line counts in; it holds `unit_num` pieces. */
export interface BuyUnit {
  unit_id?: number
  unit_num?: number
}

/** What `cartFilter` writes on a line. */
export interface CartLineMarks {
  /** The first line of a promotion's group, and the last. */
  _hasTitle?: boolean
  _hasBorder?: boolean
  _market?: LineMarket
}

export interface CartLine extends SaleTerms, CartLineMarks {
  id: number
  goods_id: number
  goods_name?: string
  shop_id: number
  num: number
  head: GoodsPicture[]
  spec_id?: number
  /** Its price and stock are of the line's unit. */
  spec?: LineSpec
  buy_unit?: BuyUnit | null
  /** Its tick can't be changed. */
  readonly?: Flag
  common_market?: MarketActivity | null
}

/** What makes an order more than a plain purchase. The first line that carries one speaks for all. */
export interface SpecialOrderContext {
  /** The order goes there, and the buyer can't change that. */
  address?: AddressRecord
  /** The order that is shipped from the seller's cloud stock. */
  sourceOrderId?: Id
  /** The order's kind: "purchase" for a chosen gift, "agent" for a pick-up of cloud stock. */
  order_type?: string
  policy_id?: Id
  /** These three: the gift of a policy activity. */
  gift_pay?: boolean
  coupon_id?: Id
  exchange_item_id?: Id
  /** The user for whom the order is made. */
  belong_user_id?: Id
  /** These two name the live room that the buyer came from. A `scene` of 0 counts. */
  scene?: Id
  foreignId?: Id
  resale_market_id?: Id
  /** Opens once the order is paid. */
  page?: string
}

/** What a checkout buys. */
export interface CheckoutLine
  extends Pick<
    SaleTerms,
    'goods_state' | 'id_required' | 'feature' | 'is_combined' | 'payments' | 'supplier_name'
  > {
  shop_id?: number
  goods_id: number
  goods_name?: string
  spec_id?: number
  /** At its own price, not at that of a promotion. */
  spec: LineSpec
  num: number
  unit_id?: number
  remark?: string

  /** These three: a gift or add-on goods that stands as a line of its own. */
  is_present?: boolean
  market_type?: MarketType
  market_id?: number
  /** Of a line from the cart: the spec ids of the gifts that it brings. */
  _present?: number[]
  /** Bought at once, it carries the gifts to choose from. */
  _common_market?: MarketActivity & { _present?: PresentBlock }
  _market?: LineMarket

  _crowd?: Omit<CrowdActivity, 'support_type'> & { support_type: 'all' | 'part' }
  /** An empty `og_id` opens a team; `duration` is in hours. */
  _group?: { group_id?: number; og_id?: Id; duration?: number }
  /** `join_num`: how many teams to try; -1: until one succeeds. */
  _over_group?: { market_id?: number; og_id: Id; join_num: number }
  _shareObj?: { invite_code?: string; gb_id?: number; group_id?: number }
  _new_user_act?: NewUserActivity
  _specilObj?: SpecialOrderContext
  _disabled?: Unsupported | null
}
