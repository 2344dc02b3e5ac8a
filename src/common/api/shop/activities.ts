import type { Flag, Id, Paging } from '..'

export type ShopMarketType = 'seckill' | 'group' | 'rebate' | 'discount' | 'present' | 'presentGap'

interface MarketList {
  params: Paging & { marketType: ShopMarketType; shopId: Id; state: number }
  data: ShopMarketActivity[]
}

interface MarketDetail {
  params: { marketId: Id; shopId: Id }
  data: ShopMarketActivity
}

declare module '..' {
  interface Calls {
    'GET /api/market/seckill/list': MarketList
    'GET /api/market/seckill/detail': MarketDetail
    'GET /api/market/group/list': MarketList
    'GET /api/market/group/detail': MarketDetail
    'GET /api/market/rebate/list': MarketList
    'GET /api/market/rebate/detail': MarketDetail
    'GET /api/market/discount/list': MarketList
    'GET /api/market/discount/detail': MarketDetail
    'GET /api/market/present/list': MarketList
    'GET /api/market/present/detail': MarketDetail
    'GET /api/market/presentGap/list': MarketList
    'GET /api/market/presentGap/detail': MarketDetail
    /** The state: 1 joins, 0 leaves. */
    'GET /api/shop/market/enterin': { params: { marketId: Id; shopId: Id; state: number }; changes: true }

    /** The state: 1 not started, 2 running, 3 ended. */
    'GET /api/shop/coupon/list': {
      params: Paging & { shopId: Id; state: number }
      data: ShopCouponActivity[]
    }
    'GET /api/shop/coupon/detail': { params: { couponId: Id; shopId?: Id }; data: ShopCouponActivity }
    'GET /api/shop/coupon/goods/list': { params: Paging & { couponId: Id; shopId?: Id }; data: ScopeGoods[] }
    /** The state: 1 joins, 2 leaves. */
    'POST /api/shop/coupon/enterin': { params: { couponId: Id; shopId: Id; state: number } }
  }
}

/** An activity of the company, as a shop that may take part sees it. Amounts are in fen. */
export interface ShopMarketActivity {
  marketId: number
  name?: string
  activeTypeName?: string
  /** Seconds, milliseconds or a text. */
  beginTime?: number | string
  endTime?: number | string
  /** 0 not started, 1 running, 2 ended. */
  state?: number
  joinState?: Flag
  /** The shop may choose whether it takes part. */
  shopSelectable?: Flag
  /** Warns of goods that are not on the shop's shelves. */
  unShelveGoods?: string
  /** One of a flash sale or a group, a list of the others. */
  goods?: ShopMarketGoods | ShopMarketGoods[] | null

  orderNums?: number
  userNums?: number
  paidNum?: number
  /** The orders of groups that were formed, and their persons. */
  ordersNum?: number
  personNum?: number
  buyNum?: number

  pic?: string
  shopStock?: number
  minPrice?: number
  maxPrice?: number

  /** The kind of group, in words. */
  type?: string
  /** The persons that a group needs. */
  num?: number
  duration?: string
  limitNum?: number | string
  showOtherTeam?: Flag

  /** The tiers, one text each. */
  offRate?: string[] | null
  minusType?: 'amtDiscount' | 'numDiscount'
  isLoop?: Flag
  /** 0: several add-on goods may be chosen. */
  isOneProduce?: number
  swapGoods?: string[] | null
  /** Who may take part, in words. */
  roleType?: string
  threshold?: { limitedType: 'unlimited' | (string & {}); limitedNum?: number } | null
}

export interface ShopMarketGoods {
  pic?: string
  goodsName: string
  /** 1: on the shop's shelves. */
  shelvesState?: number
  originSales?: number
  /** -1: no limit. */
  limitNum?: number
  spec?: { specName: string; price: number; seckillPrice: number; shopStock: number }[] | null
}

export interface ShopCouponActivity {
  couponId: number
  couponType?: 'goods' | 'logistics' | (string & {})
  couponTypeName?: string
  couponName?: string
  /** Stands before the value, which is then an amount in yuan. */
  prefix?: string
  value?: number | string
  suffix?: string
  threshold?: string
  activeTypeName?: string
  /** The goods that it applies to, in words. */
  suitGoods?: string
  startTime?: string
  endTime?: string
  /** The validity in words, where it has no dates. */
  nDays?: string
  joinState?: Flag
  /** 1: the shop may join or leave. */
  allowUpdate?: number
  /** 3: ended. */
  state?: number
  nums?: number
  /** 2: buyers take it; else it is handed out. */
  receiveType?: number
  receiveTimes?: number | string
  remark?: string
  /** It can NOT be combined with a promotion. */
  isOfferOverlay?: Flag
  /** 1 all goods, 2 the listed, 3 all but those, 4 the listed categories, 5 all but those. */
  suitGoodsType?: number
  catName?: string[] | null
  /** 1 all regions, 3 all but the listed, else the listed. */
  suitAreaType?: number
  areaName?: string[] | null
  nCouponIssued?: number | null
  nCouponRemain?: number | null
  nCouponUsed?: number | null
}

export interface ScopeGoods {
  picture?: string
  goodsName: string
  /** 1: on the shop's shelves. */
  shelvesState?: number
}
