import type { Flag, Id, Paging } from '..'

declare module '..' {
  interface Calls {
    'GET /api/shop/goods/list': { params: Paging & ShelfFilter; data: ShopGoods[] }
    'GET /api/shop/goods/count': { data: ShelfCounts }
    /** Puts goods of the user's shop on sale, or takes them off. */
    'POST /api/shop/goods/update_shelves': { params: { goodsIds: readonly Id[]; type: 'on' | 'off' } }
    /** Only the shop's own goods, once they are off the shelf. */
    'POST /api/shop/goods/delete': { params: { goodsIds: readonly Id[] } }
    'GET /api/shop/goods/detail': {
      params: { goodsId: Id; shopId: Id; type: PricingMode }
      data: ShopGoodsDetail
    }
    'POST /api/shop/goods/update': { params: { type: PricingMode; goodsId: Id; specs: SpecChange[] } }
    /** What the report service accepts. */
    'GET /api/wx_app/davinci/getAccessToekn': { data: { token?: string } }
  }
}

type ShelfState = 'in_sale' | 'off_shelf' | 'all'

export interface ShelfFilter {
  state: ShelfState
  /** None: the user's own shop. */
  shop_id?: Id
  cat_id?: Id
  goodsName?: string
  /** A name or a barcode. */
  name_barcode?: string
  stock_type?: 'local'
  stock_state?: 'adequate' | 'insufficient'
  sales_state?: 'unsalable' | 'non_unsalable'
  needSpecs?: boolean
  /** A dealer's stock at home, in place of a shop's. */
  is_agent?: Flag
}

export interface ShopGoodsSpec {
  specId: number
  specName?: string
  nAvailable: number
  /** With what is sold and not yet shipped. */
  totalStockNum: number
}

export interface ShopGoods {
  goodsId: number
  shopId: number
  goodsName: string
  catId?: number
  img?: string
  price: number
  /** What it costs the shop, in fen. */
  settlePrice: number
  nAvailable: number
  totalStockNum: number
  nSale: number
  /** 1: on sale; 0: not on sale; 2: the shop has taken it off. */
  state: 0 | 1 | 2
  /** 1: the shop has created it; 0: it is of the company's catalogue. */
  isOwnGoods?: Flag
  config?: { hasStock?: Flag } | null
  /** Only with `needSpecs`. */
  specs?: ShopGoodsSpec[]
}

export interface ShelfCounts {
  in?: number
  off?: number
  all?: number
}

/** "select" takes a goods of the company's catalogue into the shop, "modify" edits one that is there. */
export type PricingMode = 'select' | 'modify'

export interface PricedSpec {
  specId: number
  specName?: string
  price: number
  /** The company's price, in fen. */
  suggestPrice: number
  nAvailable: number
  img?: string
}

export interface ShopGoodsDetail extends Pick<ShopGoods, 'goodsId' | 'goodsName' | 'img' | 'config'> {
  specs?: PricedSpec[]
}

export interface SpecChange {
  specId: Id
  /** In fen; nothing is the text "0". */
  price: number | '0'
  /** The pieces that are added; below 0, taken away. */
  nStock?: number
}
