/*
 * Adds the goods calls to the shared `Calls` map, and a `category` block to the home module's
 * `MineConfig`, by declaration merging. The list, config and detail calls all answer with
 * `GoodsRecord`, and recommendations wrap such records in named groups. Only `goods_id` is certain
 * in a record, so readers must allow for the rest being absent.
 */
import type { Flag, Id, Paging } from '.'

declare module '.' {
  interface Calls {
    'GET /api/goods/list': { params: Paging & GoodsFilter; data: GoodsRecord[] }
    /** `goodsIds` are joined by commas. */
    'GET /api/goods/config/list': {
      params: { goodsIds: string; shop_id: Id; is_shows?: string }
      data: GoodsRecord[]
    }
    'GET /api/goods/detail': { params: { goods_id: Id; shop_id?: Id }; data: GoodsRecord }
    'GET /api/goods/recommend/new': { params: { shop_id?: Id }; data: RecommendGroup[] }
  }
}

declare module './home' {
  interface MineConfig {
    category?: { addNumberToCart?: Flag }
  }
}

export interface GoodsPicture {
  pic_thumb?: string
  pic_middle?: string
  pic_origin?: string
}

/** Amounts are in fen. */
export interface SpecRecord {
  spec_id: number
  spec_name?: string
  price: number
  origin_price?: number
  /**
   * It may come as a string, and then `+` joins instead of adding: "100" + 50 gives "10050".
   */
  profit?: number | string
  n_available?: number
  img?: GoodsPicture[]
  unit_id?: number
}

/** 0 not started, 1 running, 2 ended. */
export type ActivityState = 0 | 1 | 2

export type MarketType =
  'discount' | 'rebate' | 'present' | 'package' | 'period_discount' | 'present_gap' | 'pre_sell'

export interface MarketActivity {
  market_id?: number
  market_type?: MarketType
  market_state?: number
  market_config?: {
    trepeat_notice?: unknown
    /** Unix seconds. */
    trepeat_begin?: number
    trepeat_end?: number
    _state?: 0 | 1
  }
}

export interface GroupSpec {
  spec_id: number
  group_price: number
  profit?: number | string
}

export interface GoodsRecord {
  goods_id: number
  goods_name?: string
  shop_id?: number
  head?: GoodsPicture[]
  spec?: SpecRecord[]
  total_sales?: number
  customized_no?: string
  /**
   * This block and the two group blocks hold their specs under `spec`, but `new_user_act` uses
   * `spec_list`. Group specs carry `group_price` in place of `price`.
   */
  seckill?: { state: ActivityState; spec: SpecRecord[] }
  group?: { state: ActivityState; spec: GroupSpec[] }
  over_group?: { state: ActivityState; spec: GroupSpec[] }
  new_user_act?: { state: ActivityState; spec_list: SpecRecord[] }
  common_market?: MarketActivity
}

export interface RecommendGroup {
  name: string
  list: GoodsRecord[]
}

/** The goods that is being created or edited. */
export interface GoodsDraft {
  /**
   * Keys here are in camel case, unlike those of `GoodsRecord`, so spreading a record into a draft
   * would leave `goodsId` unset.
   */
  goodsId?: number | string
  feature?: unknown
  catId?: unknown
  specList?: unknown[]
  specProperty?: unknown[]
  logisticsExpress?: Flag
  expressTplId?: unknown
  logisticsStore?: Flag
  shopTplId?: unknown
  logisticsSelfTake?: Flag
  catName?: string
  expressTpl?: unknown
  shopTpl?: unknown
  headImage?: unknown[]
  detailImage?: unknown[]
}

export interface GoodsFilter {
  shop_id?: Id
  cat_id?: Id
  tag_id?: Id
  goods_type?: string
  /** The shelf states wanted, joined by commas. */
  is_shows?: string
  stock_type?: 'local' | 'cloud'
}
