import type { Flag, Id, Paging } from '.'

declare module '.' {
  interface Calls {
    'GET /api/coupon/list': {
      params: { catId?: Id; couponId?: Id }
      data: {
        total: number
        category: CouponCategory[]
        coupons: Coupon[]
      }
    }
    'GET /api/coupon/take': { params: { couponId: Id }; data: Coupon; changes: true }
    'GET /api/coupon/goods/list': { params: { goodsId: Id; catId?: Id }; data: Coupon[] }
    /** Its state tells the outcome: 10 taken now, 11 taken before. */
    'GET /api/user/coupon/redeem': { params: { redeem_code: string }; data: Coupon; changes: true }
    'GET /api/user/coupon/list': {
      params: Paging & { state: number; shopId?: Id }
      data: { list: Coupon[] } & CouponCounts
    }
  }
}

export interface CouponCategory {
  cat_id: number
  cat_name: string
  num: number
}

/** How many of the user's coupons are in each state. */
export type CouponCounts = Record<'n_unused' | 'n_expire' | 'n_used' | 'n_wait', number>

/** A coupon on offer, or a user's own copy of one. */
export interface Coupon {
  coupon_id: number
  /** The user's copy. */
  coupon_user_id?: number
  coupon_name?: string
  /** "logistics": takes off freight. */
  type?: 'logistics' | (string & {})
  type_name?: string
  /** For members. */
  member?: Flag
  /** 0 not yet used, 1 expired, 2 used, 4 not activated, 9 can be taken, 10 taken, 11 none left. */
  state?: number
  /** The user may take one, or another one. */
  can_take?: Flag
  can_use?: Flag
  /** It fits the order at hand. */
  available?: Flag
  /** The user has chosen it. */
  _select?: Flag
  /** Stands before the value, which is then an amount in yuan. */
  prefix?: string
  value?: number | string
  /** Stands after the value, which is then a rate. */
  suffix?: string
  /** The condition in words. */
  threshold?: string
  /** 1: usable without a threshold. */
  coupon_limit_type?: number
  /** Fen. */
  amt_coupon_limit?: number
  /** Fen. */
  amt_coupon_discount?: number
  short_name?: string
  detail?: string
  limited_msg?: string
  t_start_expire?: string
  t_end_expire?: string
  /** The validity in words, where it has no dates yet. */
  n_day?: string
  /** The rules. */
  remark?: string
}
