import type { Flag, Id, InCamel, Paging } from '..'
import type { ActivityBlocks, PurchaseLimitFields } from '../activity'
import type { MarketActivity } from '../market'

declare module '..' {
  interface Calls {
    'GET /api/goods/list': { params: Paging & GoodsFilter; data: GoodsRecord[] }
    /** What a dealer can order; of one pool with the header `x-policy`. */
    'GET /api/sell/goods/list': { params: Paging & GoodsFilter; data: GoodsRecord[] }
    /** The goods of one selling policy. */
    'GET /api/policy/goods/list': { params: Paging & GoodsFilter & { policy_id: Id }; data: GoodsRecord[] }
    /** `goodsIds` are joined by commas; the goods come in their order. */
    'GET /api/goods/config/list': {
      params: Paging & { goodsIds: string; shop_id?: Id; is_shows?: string }
      data: InCamel<GoodsRecord>[]
    }
    'GET /api/goods/category/list': { params: Paging & CategoryFilter; data: InCamel<CategoryRecord>[] }
    'GET /api/goods/detail': { params: GoodsParams; data: GoodsRecord }
    'GET /api/goods/resale/detail': {
      params: Omit<GoodsParams, 'goods_id' | 'shop_id' | 'market_id'> & {
        goodsId?: Id
        shopId?: Id
        marketId?: Id
      }
      data: GoodsRecord
    }
    'GET /api/goods/recommend/new': { params: { shop_id?: Id }; data: RecommendGroup[] }
    'POST /api/goods/collection': { params: { goods_id: Id; shop_id?: Id; is_collection: Flag } }
  }
}

declare module '../home' {
  interface MineConfig {
    detail?: DetailSettings
    category?: { addNumberToCart?: Flag }
  }
}

/** How the company shows and sells a goods. */
export interface DetailSettings {
  hideEarnTitle?: Flag
  hideAvailable?: Flag
  /** What is said of a goods that can't be bought. */
  notAvailableWord?: string
  /** A first purchase offers the membership. */
  showGoVip?: Flag
  /** The banner fills the width, and carries the share icon. */
  headFull?: Flag
  /** The content overlaps the banner's foot. */
  showbtr?: Flag
  hideEarnBtn?: Flag
  /** Stands in place of the freight. */
  logistics?: string
  /** The rules of pre-sales and of over-groups, and the promises of service. */
  preSellTip?: Tip[]
  overGroupZip?: Tip[]
  ztip?: Tip[]
  /** Hides the promises. */
  hideTips?: Flag
  /** Shows where it would be sent. */
  address?: Flag
  /** A picture that invites to the membership. */
  vipimg?: string
  showComment?: Flag
  hideRecommend?: Flag
  /** The recommendations come before the goods' body. */
  recommend_postop?: Flag
  recommend_cell?: number
  /** An agent's shop offers customer service in place of the way into the shop. */
  agentKefu?: Flag
  /** The colours of the share buttons. */
  share?: { bg?: string; color?: string }
}

export type Tip = string | { title?: string; desc?: string }

/** The dealer's stock that a goods is sold into. */
type StockType = 'local' | 'cloud' | 'all'

export interface GoodsFilter {
  shop_id?: Id
  /** With the categories below it. */
  cat_id?: Id
  tag_id?: Id
  /** The goods that this coupon applies to. */
  coupon_id?: Id
  goods_type?: string
  feature?: GoodsFeature
  /** A part of the name. */
  goods_name?: string
  /** These two: a part of the name, or a bar code. */
  queryStr?: string
  name_barcode?: string
  /** Joined by commas: 1 the goods that the category page shows, 0 those that it hides. */
  is_shows?: string
  stock_type?: StockType
  /** "company": the company's catalogue, from which a shop picks its goods. */
  read?: string
}

export interface CategoryFilter {
  /** None: the company's catalogue. */
  shop_id?: Id
  company_id?: Id
  filter?: 'miniapp'
  /** The levels wanted, from 1 and joined by commas. */
  cat_level_list?: string
  parent_id?: Id
  /** The category of the first level above them. */
  root_parent_id?: Id
}

/** Names one goods, and the activity through which the user came to it. */
export interface GoodsParams {
  /** Only a `review_key` can stand in for it. */
  goods_id?: Id
  shop_id?: Id
  crowd_id?: Id
  group_id?: Id
  /** A share-group activity. */
  gb_id?: Id
  /** An over-group activity, or a resale listing. */
  market_id?: Id
  /** The open team to join. */
  og_id?: Id
  stock_type?: StockType
  read?: string
  /** Opens the preview of a goods that isn't on sale yet. */
  review_key?: string
}

/** Null and empty values are not sent. The stock is that in which the goods is bought. */
export type GoodsQuery = { [K in Exclude<keyof GoodsParams, 'stock_type'>]?: GoodsParams[K] | null } & {
  /** "resale" asks for a resale listing. */
  action?: string | null
  /** Shows the loading layer. */
  loading?: boolean
  /** As the cart sells it: without the terms that a buyer has to ask for, such as those of a team. */
  alone?: boolean
}

/** What the spec chooser is opened with. */
export type ChooserQuery = GoodsQuery & {
  goods_id: Id
  /** Merged into the records of its clicks. */
  activityData?: Record<string, unknown>
}

export interface CategoryRecord {
  cat_id: number
  cat_name: string
  /** 0: a category of the first level. */
  parent_id: number
  cat_level?: number
  /** How many goods it holds. */
  num: number
  /** How many categories of the third level lie below one of the second. */
  third_cat_num?: number
  icon?: string
  /** The icon while it is selected. */
  check_icon?: string
  banner?: string
}

export interface GoodsPicture {
  pic_thumb?: string
  pic_middle?: string
  pic_origin?: string
  /** Only in a goods' `head`. */
  is_cover?: Flag
}

/** What a level may buy of a spec. */
export interface LevelRule {
  level: number
  /** The least quantity. */
  num?: number
  /** 2: the quantity must be a multiple of `num`. */
  type?: number
  /** The most in one purchase; 0 or none: any. */
  limit?: number | null
}

/** A level that its list doesn't name may not buy. A bare level has no rule. */
export interface SpecConfig {
  /** Of a dealer company. */
  agentLevelList?: (LevelRule | number)[] | null
  vipLevelList?: (LevelRule | number)[] | null
  /** The same, in an answer whose keys were converted, as the gifts of a promotion are. */
  agent_level_list?: (LevelRule | number)[] | null
  vip_level_list?: (LevelRule | number)[] | null
}

/** Amounts are in fen. */
export interface SpecRecord {
  spec_id: number
  goods_id?: number
  shop_id?: number
  spec_name?: string
  /** The label where `spec_name` is missing. */
  name?: string
  price: number
  /** Struck through; 0 or missing: none. */
  origin_price?: number
  /** The price on posters and at the cashier. */
  poster_price?: number
  /** What the seller or sharer earns. */
  profit?: number | string
  /** What can be bought now, in pieces. */
  n_available?: number
  img?: GoodsPicture[]
  /** The `tag` of its option in each of the goods' `spec_properties`. */
  properties?: Id[]
  unit_id?: number
  spec_config?: SpecConfig | null
}

/** A dimension of the specs, such as the colour. `v` is an option's text. */
interface SpecProperty {
  name: string
  options?: { tag: Id; v: string }[]
}

/** A unit of sale, such as the box. Its prices (fen) and stock are of whole units. */
export interface SaleUnit {
  unit_id: number
  unit_name?: string
  spec_list: Pick<SpecRecord, 'spec_id' | 'price' | 'origin_price' | 'n_available'>[]
}

/** `unit_count` `unit` hold `convert_unit_count` `convert_unit`: 1箱=12瓶. */
interface GoodsPackage {
  unit_id: number
  unit_count: number
  unit: string
  convert_unit_count: number
  convert_unit: string
}

/** A sale at set times. */
interface RegularSale {
  /** Only while the goods can't be bought. */
  tips?: {
    title?: string
    /** Unix seconds. */
    next_begin_time?: number
    next_count_down_sec?: number
  } | null
}

/** A lesson of a paid course. */
export interface CourseContent {
  content_id: number
  title?: string
  format_type?: 'video' | 'audio' | 'article'
  url?: string
  /** When it opens, in milliseconds; -1: always open. */
  un_lock_time?: number
  /** Seconds that anybody may watch. */
  content_trial_time?: number
}

/** A service on a card goods. `num` is how often it may be used, `price` that of one time, in fen. */
export interface CombinedItem {
  image?: string
  name?: string
  spec_list?: { name?: string; price?: number | string; num?: number }[] | null
}

type GoodsFeature = 'practical' | 'virtual'

/** What decides whether a goods can be bought. Its cart lines carry it too. */
export interface SaleTerms extends PurchaseLimitFields {
  /** 1 on sale. */
  goods_state?: number
  /** It can't be bought here; the message says why. */
  limited_buy?: Flag
  limited_buy_msg?: string
  regular_sale?: RegularSale | null
  /** The buyer must give a real-name record. */
  id_required?: Flag
  feature?: GoodsFeature
  is_combined?: Flag
  /** Goods marked "globalStock" or "tonglian" are settled apart from the others. */
  payments?: string[] | null
  supplier_name?: string
}

/** A goods as the server sends it; rows of lists lack what only its page shows. Amounts are in fen. */
export interface GoodsRecord extends SaleTerms, ActivityBlocks {
  goods_id: number
  goods_name?: string
  shop_id?: number
  company_id?: number
  cat_id?: number
  cat_name?: string
  /** Its own number, quoted to customer service. */
  customized_no?: string
  /** "free": a giveaway; "vip": a gift package that makes a member. Companies have further ones. */
  goods_type?: string
  /** Above 0: a service; 3: a card of services. */
  virtual_type?: number
  /** Of its row in a list: 1 on sale. */
  state?: number
  /** The summary. */
  describe?: string
  head?: GoodsPicture[]
  video?: { cover: string; url: string }[] | null
  /** "text": the body is the rich text `content`; else the pictures `detail`. */
  display_type?: string
  content?: string
  detail?: GoodsPicture[] | null
  contents?: CourseContent[] | null
  combined_goods_items?: CombinedItem[] | null
  /** 1: it has a corner label. */
  tag_state?: number
  /** "hot", "new" or a company's own. */
  tag_code?: string
  tag_name?: string

  spec?: SpecRecord[]
  spec_properties?: SpecProperty[] | null
  /** What it is sold by beside the single piece. */
  unit_list?: SaleUnit[] | null
  goods_packages?: GoodsPackage[] | null
  /** In lists: the first spec's price and profit, and the stock of all. */
  price?: number
  profit?: number | string
  n_available?: number
  /** False hides the stock. */
  show_stock?: Flag
  total_sales?: number
  /** The lowest freight. */
  logistics_fee?: number

  /** Left out, it can't be put into the cart. */
  allow_cart?: Flag
  /** In a detail, left out means no; in a list, only 0 or false does. */
  allow_buy?: Flag
  /** Why neither is allowed. */
  buy_limit_msg?: string
  /** The pool of a dealer company that it belongs to. */
  policy_id?: number | null
  stock_type?: StockType
  /** 1: the shop has made it; 0: it is the company's. */
  is_own_goods?: Flag
  /** In the company's catalogue: the shop has it already. */
  has_sync?: Flag
  /** It is a favourite of the user. */
  is_collection?: Flag
  /** The user counts as a new one. */
  new_user_flag?: Flag

  /** Of a cross-border goods. */
  trade_type?: 'bonded_area' | 'hongkong' | 'oversea'
  /** Where its brand is from. */
  country?: string
  /** "whole_price" includes the tax; on a "list_price" comes the tax `rate`, a fraction. */
  price_type?: 'whole_price' | 'list_price'
  rate?: number

  crowd_id?: number
  /** The resale listing that it is offered through. */
  market_id?: number
  common_market?: MarketActivity | null
}

export interface RecommendGroup {
  name: string
  list: GoodsRecord[]
}
