import type { LiveCoupon } from '@/common/api/live/records'

export interface CouponButton {
  text: string
  isGreyed: boolean
  /** None: a tap does nothing. */
  action?: 'send' | 'take' | 'use'
}

export const TAKEN = 10

/** Whether the viewer can buy with it, also once none are left to take. */
export const isOwned = ({ state }: LiveCoupon) => state === 0 || state === TAKEN

const HAD = { text: '已领取', isGreyed: true }

/** By the coupon's state. */
const FOR_VIEWER: Record<number, Partial<CouponButton>> = {
  0: { text: '去使用', action: 'use' },
  1: HAD,
  2: HAD,
  9: { text: '立即领取', action: 'take' },
  [TAKEN]: HAD,
}

const whileLeft = ({ n_coupon_remain }: LiveCoupon, button: CouponButton): CouponButton =>
  n_coupon_remain === 0 ? { text: button.text, isGreyed: true } : button

export const viewersButton = (coupon: LiveCoupon) =>
  whileLeft(coupon, { text: '已领完', isGreyed: false, ...FOR_VIEWER[coupon.state ?? -1] })

export const anchorsButton = (coupon: LiveCoupon, isSent: boolean) =>
  whileLeft(coupon, { text: isSent ? '再次发券' : '立即发券', isGreyed: false, action: 'send' })
