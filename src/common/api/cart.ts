import type { CallName, Flag, Id, InCamel, ParamsOf } from '.'
import type { CrowdActivity, NewUserActivity } from './activity'
import type { AddressRecord } from './address'
import type { GoodsPicture, GoodsRecord, SaleTerms, SpecRecord } from './goods'
import type { LineMarket, MarketActivity, MarketType, PresentBlock } from './market'

declare module '.' {
  interface Calls {
    'GET /api/cart/goods/list': { params: { shop_id: Id; cart_type: CartType }; data: CartLine[] }
    'GET /api/policy/cart/list': {
      params: { shopId: Id; cartType: CartType; policyId: Id }
      data: CartLine[]
    }
    'POST /api/cart/goods/add': { params: CartChoice & { cart_type: CartType }; data: CartChange }
    /** `num` is a difference. */
    'POST /api/cart/goods/update': { params: { id: Id; num: number; cart_type: CartType }; data: CartChange }
    'POST /api/cart/goods/change': {
      params: CartChoice & { cart_id: Id; cart_type: CartType }
      data: CartChange
    }
    /** `ids` are joined by commas. */
    'POST /api/cart/goods/remove': { params: { ids: string } }
    'POST /api/cart/empty': { params: { shop_id: Id; cart_type: CartType } }

    'POST /api/policy/cart/add': InPool<'POST /api/cart/goods/add'>
    'POST /api/policy/cart/update': InPool<'POST /api/cart/goods/update'>
    'POST /api/policy/cart/change': InPool<'POST /api/cart/goods/change', { id: Id }>
    'POST /api/policy/cart/remove': { params: { ids: string; policyId: Id } }
    'POST /api/policy/cart/empty': { params: { shopId: Id; cartType: CartType; policyId: Id } }

    /** The first three are of the lines, joined by commas. */
    'GET /api/goods/guide/info': {
      params: { goods_ids: string; spec_id: string; num: string; invite_code?: string }
      data: GuideInfo
    }
    'POST /api/goods/spec/transformDirectSettle': { params: TransformParams; data: SpecTransform }
    /** It rewrites the cart too. */
    'POST /api/goods/spec/transform': {
      params: TransformParams & { cartType: CartType }
      data: SpecTransform
    }
  }
}

declare module './home' {
  interface MineConfig {
    /** The recommendations under the cart: whether there are none, and how many stand in a row. */
    cart?: { hideRecommend?: Flag; recommendCell?: number }
  }
}

/** The same call on the cart of a pool, which speaks camelCase. */
interface InPool<C extends CallName, More = unknown> {
  params: InCamel<ParamsOf<C>> & { policyId: Id } & More
  data: InCamel<CartChange>
}

export type CartType = 'default' | 'purchase' | 'reserve'

/** What is put into a cart. Without a unit, `num` counts single pieces. */
export interface CartChoice {
  shop_id?: Id
  goods_id: Id
  spec_id: Id
  num: number
  unit_id?: Id
}

/** A line as a change has left it. */
export interface CartChange {
  id: number
  goods_id: number
  spec_id: number
  num: number
}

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
  /** The unit of the refused line, 0: single pieces. None: every line of the spec. */
  unit_id?: number | null
  /** The promotion that it is a gift of. */
  present_market_id?: number
  msg?: string
}

/** The unit that a line counts in, as does the price of its spec; it holds `unit_num` pieces. */
export interface BuyUnit {
  unit_id?: number
  unit_num?: number
}

/** What `cartFilter` writes on a line. */
interface CartLineMarks {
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
  /** The coupon that the buyer has set out with: the checkout begins with it. */
  offerId?: Id
  /** The shop that sells, if not the one that the buyer is in. */
  shop_id?: Id
  resale_market_id?: Id
  /** Opens once the order is paid. */
  page?: string
}

/** What a checkout buys. One that isn't bought from the cart says in which pool and stock its goods is sold. */
export interface CheckoutLine
  extends Pick<
      SaleTerms,
      'goods_state' | 'id_required' | 'feature' | 'is_combined' | 'payments' | 'supplier_name'
    >,
    Pick<GoodsRecord, 'policy_id' | 'stock_type'> {
  shop_id?: number
  goods_id: number
  goods_name?: string
  spec_id?: number
  /** At its own price, not at that of a promotion. */
  spec: LineSpec
  num: number
  buy_unit?: BuyUnit | null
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

interface GuideInviter {
  nickname?: string
  avatar?: string | null
}

/** What the buyer should know before a checkout. */
export interface GuideInfo {
  /** Without a `guide`, it can't be bought. */
  has_guide?: Flag
  /** The first button confirms, the second cancels. */
  guide?: { desc?: string; btn?: { name?: string; url?: string }[] | null } | null
  /** The purchase would bind the buyer to another inviter. */
  invitor?: { new?: GuideInviter | null; old?: GuideInviter | null } | null
}

export interface TransformParams {
  shopId?: Id
  goodsSpecList: { goodsId: Id; specId?: Id; num: number }[]
}

/** A goods that is settled in other specs than those chosen, as loose pieces are by the case. */
export interface TransformedGoods {
  goodsId: number
  goodsName?: string
  picture?: string
  fromSpecList?: { specName?: string; num: number }[] | null
  toSpecList?: { specName?: string; num: number }[] | null
}

export interface SpecTransform {
  /** Empty: all stays as it is. */
  goodsList?: TransformedGoods[] | null
  /** All that is to be settled, changed or not. */
  specListForSettle?: { specId: number; num: number }[] | null
}
