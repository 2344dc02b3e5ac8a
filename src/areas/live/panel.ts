import type { Id } from '@/common/api'
import type { LiveGoods } from '@/common/api/live/records'

export interface PanelOptions {
  /** The viewer's coupons in place of the goods. */
  onlyCoupon?: boolean
  /** Only the goods that this coupon is for. */
  couponId?: Id
}

export type PanelGoods = LiveGoods & { _check?: boolean }

/** What the panel leaves to its host. */
export const PANEL = { push: 1, buy: 2, tick: 3 } as const

export type PanelMessage =
  | [kind: typeof PANEL.push, goods: LiveGoods, eventType: 0 | 13]
  | [kind: typeof PANEL.buy, goods: LiveGoods, couponId?: Id]
  | [kind: typeof PANEL.tick, goods: PanelGoods, offered: PanelGoods[]]
