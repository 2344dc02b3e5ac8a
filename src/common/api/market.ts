import type { Flag, Id, InCamel, Paging } from '.'
import type { ActivityState } from './activity'
import type { BuyUnit, CartType, LineSpec, Unsupported } from './cart'
import type { GoodsRecord } from './goods'

// Promotions. Amounts are in fen, times in Unix seconds.

declare module '.' {
  interface Calls {
    'GET /api/goods/market/detail': {
      params: { market_id: Id; shop_id?: Id; cart_type?: CartType }
      data: InCamel<MarketActivity>
    }
    /** The goods that take part. */
    'GET /api/goods/market/items': {
      params: Paging & { market_id: Id; shop_id?: Id }
      data: InCamel<GoodsRecord>[]
    }
    /** `market_list` is the ids, joined by commas. */
    'GET /api/goods/market/batch_detail': {
      params: { market_list: string; shop_id?: Id; cart_type?: CartType }
      data: InCamel<MarketActivity>[]
    }
  }
}

/** "present_gap" offers add-on goods at a price; "package" is so many pieces for one price. */
export type MarketType =
  'discount' | 'rebate' | 'present' | 'package' | 'period_discount' | 'present_gap' | 'pre_sell'

/** Thresholds are amounts, or pieces. */
export type MinusType = 'AMT_DISCOUNT' | 'NUM_DISCOUNT'

/** A gift or add-on goods; `num` pieces each time that the promotion applies. */
export interface GiftEntry {
  goods_id?: number
  spec_id: number
  num?: number
  price?: number
}

export interface MarketReduction {
  minus_type?: MinusType
  /** The reward repeats for each multiple of the threshold. */
  is_loop?: Flag
  /** By threshold: the percentage paid of a discount, the amount off of a rebate, the price of a package. */
  off_rate_map?: Record<string, number | string> | null
  /** The gifts, by threshold. */
  present_map?: Record<string, GiftEntry[] | null> | null
  swap_goods?: GiftEntry[] | null
  /** The most that a rebate takes off; 0: no cap. */
  max_limit?: number
  /** The pieces of a package must be different goods. */
  is_mix?: Flag
}

export interface MarketConfig {
  /** The window of a period discount. */
  trepeat_begin?: number
  trepeat_end?: number
  /** The window lies ahead, and is announced. */
  trepeat_notice?: Flag
  /** 2: a period discount is told by its lowest price, `min_price`, and not by its rate. */
  period?: number
  min_price?: number

  /** Of a pre-sale: 1 paid in full, 2 as a deposit and a balance. */
  pay_tern?: number
  full_pay_begin?: number
  full_pay_end?: number
  balance_begin?: number
  balance_end?: number
  /** 1 on `deliver_time`, 2 within `deliver_days` of paying, else after them. */
  deliver_type?: number
  deliver_time?: number
  deliver_days?: number

  /** Set by the app. A period discount: 1 inside its window. A pre-sale: 2 until the balance is past, else 1. */
  _state?: 0 | 1 | 2
  /** Set by the app: those times as texts. */
  _deliver_time?: string
  _balance_begin?: string
  _balance_end?: string
}

/** A spec's terms in a period discount or pre-sale. */
export interface MarketSpec {
  spec_id: number
  price?: number
  profit?: number | string
  pre_deposit?: number
  /** What the deposit counts for. */
  ratio_price?: number
  balance_price?: number
}

/** A goods with the one spec that a promotion gives, or sells at `swap_price`. */
export interface OfferedGoods
  extends Pick<
    GoodsRecord,
    'goods_id' | 'shop_id' | 'goods_name' | 'goods_state' | 'head' | 'id_required' | 'group' | 'crowd_id'
  > {
  spec: LineSpec & { swap_price?: number }
  num?: number
}

export interface MarketActivity {
  market_id?: number
  market_type?: MarketType
  market_state?: ActivityState
  t_start?: number
  t_end?: number
  /** The percentage paid in a period discount. */
  threshold?: { discount?: number } | null
  reduction?: MarketReduction | null
  market_config?: MarketConfig | null
  spec?: MarketSpec[] | null
  /** Only for "new" or for "old" users; any other value is everybody. */
  role_type?: string
  /** Only for these levels. */
  level_name?: string[] | null
  /** All gifts of a tier are given, and not one of them. */
  present_all?: Flag
  /** The first add-on goods is ticked at once. */
  auto_select?: Flag

  /** The user has taken part as often as allowed. A goods' own block lacks these three. */
  join_limit?: Flag
  /** The user is not of `role_type`. */
  role_limit?: Flag
  /** The user is of none of the levels. */
  level_limit?: Flag

  /** Only in the promotion's detail: the gifts by threshold, and the add-on goods. */
  present_goods_map?: Record<string, OfferedGoods[] | null> | null
  swap_goods?: OfferedGoods[] | null

  /** Set by the app: the whole rule as a text. */
  reduction_title?: string
  /** Set by the app from the detail: the gifts of all tiers, each spec once, and the add-on goods. */
  _present_goods?: OfferedGoods[] | null
  _swap_goods?: OfferedGoods[] | null
}

// What the rules of `common/market` make of it, and lines carry into the checkout.

/** The promotion that a line takes part in. */
export interface LineMarket {
  _id?: number
  _type?: MarketType
  _reduction_title?: string
  /** 0: it doesn't count for the line, as before it begins. 1: the price of a period discount lies over the line's. */
  _state?: 0 | 1
}

/** A gift or add-on goods on offer. Its `spec` is the chosen one of `_specs`, at the promotion's price. */
export interface PresentEntry extends OfferedGoods {
  num: number
  /** What the buyer has set `num` to. Fewer may be on offer for a while. */
  _num?: number
  _specs: OfferedGoods['spec'][]
  is_present: true
  /** It goes with the order. */
  _check: boolean
  _disabled: Unsupported | null
  /** Only in a `PresentBlock`. */
  market_id?: number
  buy_unit?: BuyUnit | null
  remark?: string
}

/** What a line that is bought at once brings. */
export interface PresentBlock {
  market_id?: number
  present_all?: Flag
  /** The stock of the gifts, or the most add-on pieces that may be taken. */
  present_all_num: number
  list: PresentEntry[]
  /** Only of add-on goods. */
  reduction_title?: string
}
