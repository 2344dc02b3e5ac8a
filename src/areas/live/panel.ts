import type { Id } from '@/common/api'
import type { LiveGoods } from '@/common/api/live/records'

export interface PanelOptions {
  /** The viewer's coupons in place of the goods. */
  onlyCoupon?: boolean
  /** Only the goods that this coupon is for. */
  couponId?: Id
}

export type OfferedGoods = LiveGoods & { _check?: boolean }

/** What the panel leaves to its host: 1 a push, with the card's `eventType`; 2 a purchase; 3 a tick. */
export type PanelMessage =
  | [kind: 1, goods: LiveGoods, eventType: 0 | 13]
  | [kind: 2, goods: LiveGoods]
  | [kind: 3, goods: OfferedGoods, offered: OfferedGoods[]]
