import type { Flag, Id, Paging } from '.'

declare module '.' {
  interface Calls {
    'GET /api/coupon/list': {
      params: { catId?: Id; couponId?: Id }
      data: {
        total: number
        category: { cat_id: number; cat_name: string; num: number }[]
        coupons: Coupon[]
      }
    }
    'GET /api/coupon/take': { params: { couponId: Id }; data: Coupon }
    'GET /api/coupon/goods/list': { params: { goodsId: Id; catId?: Id }; data: Coupon[] }
    'GET /api/user/coupon/list': {
      params: Paging & { state: number; shopId?: Id }
      data: { list: Coupon[]; n_unused: number; n_expire: number; n_used: number; n_wait: number }
    }
  }
}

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
