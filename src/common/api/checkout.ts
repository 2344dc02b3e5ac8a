import type { Flag, Id } from '.'
import type { RealNameRecord } from './account'
import type { CheckoutLine, Unsupported } from './cart'
import type { Coupon } from './coupon'
import type { CombinedItem } from './goods'
import type { PayAnswer, PayParams } from './pay'

declare module '.' {
  interface Calls {
    /** These four act on the pool of the header `x-policy`. */
    'POST /api/order/preview': { params: OrderBody; data: OrderPreview; changes: false }
    'POST /api/order/create': { params: OrderBody & PayParams; data: PayAnswer }
    /** These two: a dealer's order into cloud stock. */
    'POST /api/reserve/preview': Calls['POST /api/order/preview']
    'POST /api/reserve/commit': Calls['POST /api/order/create']
  }
}

declare module './order' {
  interface OrderSettings {
    /** The company's own words for the kinds of order. */
    typeMap?: Record<string, string>
    /** A pick-up of cloud stock can be booked into a store. */
    showSelectStore?: Flag
  }
}

declare module './cart' {
  /** What the checkout takes over from its preview. */
  interface CheckoutLine extends Omit<PreviewedLine, 'cardItems'> {
    cardItems?: CardItem[]
    showCardItems?: boolean
  }
}

/** "store": within the city, by the shop itself. */
export type LogisticsType = 'express' | 'selfTake' | 'store' | 'none'

export interface OrderBodyItem {
  shop_id?: Id
  goods_id: Id
  spec_id: Id
  /** In the sale unit, if it has one. */
  num: number
  unit_id?: Id
  remark?: string
  /** A gift or add-on goods of the promotion `market_id`. */
  is_present?: boolean
  market_id?: Id
}

/** What an order is previewed and created with. Slot times read "2025-03-08 8:00:00". */
export interface OrderBody extends Partial<Omit<RealNameRecord, 'realname_id'>> {
  items: OrderBodyItem[]
  /** The kind, in the company's own word for it; none: an ordinary order. */
  type?: string
  logistics_type: LogisticsType
  addr_id?: Id | null
  self_take?: { reserved_phone: string; pick_up_start_time: string; pick_up_end_time: string }
  intra_city?: { deliver_start_time: string; deliver_end_time: string }
  /** These two: an order of virtual goods. */
  virtual?: { phone: string }
  category?: 1
  /** Empty: none. */
  coupon_id?: Id
  /** The points to spend. */
  point_num?: number
  remark?: string
  /** The vouchers of an offline payment. */
  pay_order?: string[]
  /** The values of the company's extra fields. */
  order_profile?: Record<string, string>

  crowd?: { crowd_id?: Id; support_type: 'all' | 'part' }
  /** An empty `og_id` opens a team. */
  group?: { group_id?: Id; og_id: Id }
  over_group?: CheckoutLine['_over_group']
  share?: CheckoutLine['_shareObj']
  goods_source?: { from_type: 'resale'; market_id: Id }
  /** The buyer's order that this one ships from cloud stock. */
  source_order_id?: Id
  /** The chosen gift of a policy activity. */
  exchange_item_id?: Id
  /** The user for whom it is made. */
  belong_user_id?: Id

  /** "cart": its lines leave the cart. */
  source?: string
  /** These two name the live room that the buyer came from. */
  scene?: Id
  foreign_id?: Id
  invite_code?: string
  attach?: string
  /** The code of the inviter to whom the buyer has agreed to change. */
  share_code?: string

  /** Only at creation, as the other real-name fields. Empty for a record that has just been saved. */
  realname_id?: Id
  /** Only at creation: the store into which the goods are booked on receipt. */
  inStockShopId?: Id
}

/** `score` points take off `amount` fen. */
export interface PointsOffer {
  available?: Flag
  score?: number
  amount?: number
  /** The company's word for points. */
  name?: string
}

/** Amounts are in fen. */
export interface OrderPreview {
  amt_goods?: number
  amt_logistics?: number
  amt_discount?: number
  amt_total?: number
  /** What is taken off is below zero. */
  bill?: { name: string; amount: number }[] | null
  coupon_list?: Coupon[] | null
  integral_info?: PointsOffer | null
  unsupported?: Unsupported[] | null
  /** The single pieces of each spec that come out of the dealer's cloud stock, and aren't bought. */
  cloud_deduction?: { goods_id: number; spec_id: number; num?: number }[] | null
  /** Into how many orders it splits; none: 1. */
  n_split_order?: number
  split_prompt?: string
  purchase_limit_msg?: string
  /** The pool's account or the freight account is short, and nothing else can pay. */
  policy_balance_lack?: Flag
  luck_free_order_msg?: string
  /** The address must be edited first. */
  wrong_address?: { msg?: string } | null
  /** By the position of the items that were sent. */
  order_item_list?: PreviewedLine[] | null
}

export interface PreviewedLine {
  orderItemSupportRemark?: Flag
  /** One assembly method may cover several units. */
  isMultiple?: Flag
  cardItems?: CombinedItem[] | null
}

/** One spec of a service on a card goods. */
interface CardItem {
  image?: string
  name?: string
  specName?: string
  price?: number | string
  num: number
}
