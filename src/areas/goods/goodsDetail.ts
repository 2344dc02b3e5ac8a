import type { Flag } from '@/common/api'
import type { CrowdActivity } from '@/common/api/activity'
import type { GoodsPicture, GoodsRecord, SpecRecord } from '@/common/api/goods'
import type { MarketSpec } from '@/common/api/market'

/** A spec with the terms of its activity merged in. Prices that are texts are in yuan, numbers in fen. */
export interface SpecDetail extends SpecRecord, Omit<MarketSpec, 'price'> {
  img: GoodsPicture[]
  /** The price in effect. */
  _price: string
  _origin_price?: string
  _market_price?: string
  /** The price before a period discount, while that applies. */
  _market_origin_price?: number
  _seckill_price?: string
  _share_price?: string
  _new_price?: string
  /** Question marks until an over-group starts. */
  _group_price?: string
  /** The stock of a share-group activity. */
  _n_available?: number
  is_support?: Flag
  /** Its stock and its price at the till, whatever activity runs. */
  _own?: Pick<SpecRecord, 'n_available' | 'poster_price'>
  /** What is earned in the activity. */
  act_profit?: number | string
  _earn: string
  _earn_act?: string
}

export interface CrowdDetail extends CrowdActivity {
  /** How much of the target is raised. */
  _percent: number
  /** Where the label stands along the bar. */
  _show_percent: number
  _remain: string
}

/** A goods as `getGoodsDetail` leaves it. Without specs it has no prices. */
export interface GoodsDetail extends GoodsRecord {
  head: GoodsPicture[]
  spec: SpecDetail[]
  crowd?: CrowdDetail | null
  n_available: number
  /** The stock of a share-group activity. */
  _n_available?: number
  /** The place of the chosen spec. */
  activeIndex: number | null
  /** These three are in yuan. */
  _low_price?: number
  _poster_price?: number | string
  _poster_origin_price?: number
  /** Names the activity whose price the poster's is: "拼团价". */
  _poster_label?: string
  /** The whole freight line. */
  _logistics_fee?: string
  /** Set by who opens the spec chooser: the most that may be taken. */
  numberMax?: number
}
