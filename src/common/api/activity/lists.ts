import type { Flag, Id, Paging } from '..'
import type { GoodsPicture, GoodsRecord } from '../goods'

declare module '..' {
  interface Calls {
    /** `goodsIds`, joined by commas: only the slots that sell one of these. */
    'GET /api/seckill/time': { params: Paging & { shop_id?: Id; goodsIds?: string }; data: SeckillSlot[] }
    /** `id` is a slot's. `goodsId` holds ids joined by commas. */
    'GET /api/seckill/goods': {
      params: Paging & { shop_id: Id; id: Id; goodsId?: string }
      data: GoodsRecord[]
    }
    'GET /api/group/list': { params: Paging & { shop_id?: Id }; data: GoodsRecord[] }
    'GET /api/crowd/list': { params: Paging; data: CrowdRecord[] }
    'GET /api/group_buying/list': { params: Paging; data: ShareGroupRecord[] }
  }
}

/** The flash sales that begin at one time. */
export interface SeckillSlot {
  id: number
  title?: string
  desc?: string
  /** It is running. */
  present?: Flag
}

/** A goods at the price of an activity. Amounts are in fen. */
export interface ActivityRow {
  goods_id: number
  goods_name?: string
  shop_id?: number
  head?: GoodsPicture[]
  price?: number
  origin_price?: number
}

export interface CrowdRecord extends ActivityRow {
  crowd_id: number
  /** What has been raised, and the target. */
  crowd_amount?: number
  min_amount?: number
  join_count?: number
}

export interface ShareGroupRecord extends ActivityRow {
  gb_id: number
  /** Seconds left. */
  count_down?: number
}
