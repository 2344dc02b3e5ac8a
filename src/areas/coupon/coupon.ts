import type { Coupon } from '@/common/api/coupon'
import { getFen, getYuan } from '@/common/filters'

/** What a list of coupons is for: taking them, or choosing one. Without a word it holds the user's own. */
export type CouponListType = 'getcenter' | 'choose' | ''

type CouponAction = 'take' | 'taken' | 'gone' | 'use'

const IN_FORCE = [0, 9, 10]

export const couponLook = (coupon: Coupon) =>
  IN_FORCE.includes(coupon.state ?? 0) ? couponKind(coupon) : 'unused'

/** The first and the last day, or how many days it holds. */
export const validityOf = ({ t_start_expire, t_end_expire, n_day }: Coupon) =>
  t_start_expire ? [`${t_start_expire}~`, t_end_expire] : [n_day]

export function couponKind({ type, coupon_limit_type }: Coupon) {
  if (type === 'logistics') return 'logistics'
  return coupon_limit_type === 1 ? 'unlimited' : ''
}

export function couponAction(
  { state, can_take, can_use }: Coupon,
  list?: CouponListType,
): CouponAction | undefined {
  if (list === 'choose') return undefined
  if (list === 'getcenter') {
    if (state === 9 || can_take) return 'take'
    if (state === 10) return 'taken'
    if (state === 11) return 'gone'
  }
  return state === 0 && can_use ? 'use' : undefined
}

/** An amount in yuan without its trailing zeros. */
const plainYuan = (yuan: Coupon['value']) => getYuan(getFen(yuan))

/** The value as it is drawn: its sign or its unit are smaller. */
export function couponValue({ prefix, value, suffix }: Pick<Coupon, 'prefix' | 'value' | 'suffix'>) {
  if (prefix) return { prefix, amount: plainYuan(value ?? '') }
  return suffix ? { amount: String(value ?? ''), suffix } : { amount: '' }
}

/** The offer in a few words, such as "满100减5". */
export function couponText(coupon: Coupon): string {
  const { short_name, suffix, value, amt_coupon_limit, amt_coupon_discount } = coupon
  if (short_name) return short_name
  const isUnlimited = coupon.coupon_limit_type === 1
  const condition = isUnlimited ? '无门槛' : `满${getYuan(amt_coupon_limit)}`
  if (suffix) return `${condition}打${value ?? ''}${suffix}`
  if (value) return `${condition}减${isUnlimited ? value : plainYuan(value)}`
  return `${condition}减${getYuan(amt_coupon_discount)}`
}

/** The goods that the coupon applies to. */
export function couponGoodsLink(coupon: Coupon): string {
  const { coupon_id, coupon_user_id, amt_coupon_limit } = coupon
  const text = encodeURIComponent(couponText(coupon))
  return `/pages/home/good?couponId=${coupon_id}&limit=${amt_coupon_limit || 0}&CUId=${coupon_user_id ?? ''}&couponText=${text}`
}
