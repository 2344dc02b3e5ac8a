import type { Id, InCamel } from '..'
import type { Coupon } from '../coupon'

declare module '..' {
  interface Calls {
    /** `activeId`: the popup of that policy activity. Mostly there is none. */
    'GET /api/user/popup': { params: { activeId?: Id }; data: InCamel<PopupRecord> | null }
    /** The user never sees it again. */
    'POST /api/user/close_popup': { params: { popup_id: Id } }
  }
}

/** Greets the user with an activity's picture, or with coupons that have just been given. */
export interface PopupRecord {
  popup_id: number
  type?: 'activity' | 'coupon'
  name?: string
  image_url?: string
  activity_url?: string
  coupon_list?: Coupon[] | null
  /** In place of `coupon_list`: the coupons by activity. */
  activity_list?: { coupon_list?: Coupon[] | null }[] | null
}
