import type { Flag, Id, Paging } from '..'
import type { GoodsFilter, GoodsRecord } from '.'

declare module '..' {
  interface Calls {
    'GET /api/goods/resale/list': Calls['GET /api/goods/list']
    'GET /api/goods/list/search': Calls['GET /api/goods/list']
    /** Goods whose over-group is running or coming. */
    'GET /api/over/goods/list': { params: Paging & GoodsFilter & { tab_id?: Id }; data: GoodsRecord[] }
    /** What a store card can pay for. */
    'GET /api/store/card/card/goods/list': {
      params: Paging &
        Omit<GoodsFilter, 'shop_id' | 'goods_name' | 'is_shows'> & { cardId: Id; goodsName?: string }
      data: GoodsRecord[]
    }
    'GET /api/goods/collection/list': { params: Paging; data: KeptGoods[] }
    'GET /api/goods/visit_log/list': { params: Paging; data: KeptGoods[] }
    'POST /api/goods/remove/visit_log': Record<never, never>
    'GET /api/goods/agent/cat_list': { params: { shopId: Id }; data: PriceCategory[] }
    /** With `level`, only that level's prices. */
    'GET /api/agent/goods/level_price_list': {
      params: { shopId: Id; catId?: Id; level?: Id }
      data: PricedGoods[]
    }
  }
}

declare module '../home' {
  interface MineConfig {
    good?: GoodsSettings
    search?: { hideRecommend?: Flag; recommendCell?: number }
  }
}

/** How the cards of a goods grid look. Sizes are in design units. */
export interface GoodStyle {
  /** `acColor` fills the tag, or with the style "border" frames it. */
  tag?: { color?: string; acColor?: string; radius?: number | string; style?: string }
  price?: { color?: string; size?: number | string }
  /** "center" centres the texts of a strip. */
  pos?: string
  /** Only false shows the sales. */
  hideSales?: boolean
}

interface GoodsSettings {
  goodStyle?: GoodStyle
  hideEarn?: Flag
  /** The cell kind of the goods list page. */
  goodsCell?: number
  hideSort?: Flag
  /** The levels that aren't shown the category page. */
  canNotBuyLevel?: number[]
  /** Under a goods type's name, its `GoodsTypeSettings`. */
  [goodsType: string]: unknown
}

/** The list page of one goods type. */
export interface GoodsTypeSettings {
  title?: string
  /** A picture above the list. */
  topimg?: string
}

/** A favourite, or a footprint. Amounts are in fen. */
export interface KeptGoods extends GoodsRecord {
  img?: string
  origin_price?: number
  /** 1 on sale; 0 and 2 off the shelf. */
  state?: number
  /** Of a footprint: its day and its id. */
  visit_date?: string
  act_id?: number
}

export interface PriceCategory {
  catId?: number
  catName: string
}

/** What the agents of one level pay, in fen. */
export interface LevelPrice {
  levelId: number
  levelName?: string
  specPrice?: { specId: number; price: number }[] | null
}

/** A row of the agents' price list. A spec's `price` is the retail price, in fen. */
export interface PricedGoods {
  goodsId: number
  goodsName?: string
  img?: string
  spec?: { specId: number; specName?: string; price?: number }[] | null
  levelPrice?: LevelPrice[] | null
}
