/*
 * Turns a coupon activity into what a shop is shown: the join buttons, the usage figures, and
 * labelled terms for the coupon, its receiving, its use and its scope. Apart from the join
 * request, the functions only read the activity and choose wording by its numeric codes. The
 * request has the shape that useJoining expects, so the pages can pass it on.
 */
import { POST } from '@/common/ajax/options'
import type { Ajax } from '@/common/ajax/types'
import type { ShopCouponActivity } from '@/common/api/shop/activities'
import { isGiven } from '@/common/method/record'
import { type Enter, footerButton, type JoinButton, type Term } from './joining'

export const ENDED = 3

/**
 * Leaving is sent as state 2 here, whereas market activities send 0.
 */
export const enterCoupon =
  ($ajax: Ajax): Enter<ShopCouponActivity> =>
  ({ couponId }, shopId, joins) =>
    $ajax('/api/shop/coupon/enterin', { couponId, shopId, state: joins ? 1 : 2 }, POST)

/** A row doesn't tell its state: the list's tab does. */
export function couponRowButton(
  { joinState, allowUpdate }: ShopCouponActivity,
  state: number,
): JoinButton | undefined {
  // The order matters: an ended activity says so even if the shop has joined, and a joined one is
  // never offered again. Leaving is possible only through the footer button.
  if (state === ENDED) return { text: '已结束', disabled: true }
  if (joinState) return { text: '已参与', disabled: true }
  return allowUpdate ? { text: '参与活动' } : undefined
}

export function couponFooterButton(activity: ShopCouponActivity): JoinButton | undefined {
  const hasEnded = activity.state === ENDED
  // An ended activity keeps its disabled button even without allowUpdate; a running one that can't
  // be updated gets no button at all.
  return hasEnded || activity.allowUpdate ? footerButton(activity, hasEnded) : undefined
}

/**
 * The used count falls back to 0 before the filter, so a missing one is shown as 0, while the
 * other two are tested as they come.
 */
export const usageFigures = ({ nCouponIssued, nCouponRemain, nCouponUsed }: ShopCouponActivity) =>
  [
    { label: '已发放', value: nCouponIssued },
    { label: '剩余', value: nCouponRemain },
    { label: '已使用', value: nCouponUsed ?? 0 },
  ].filter(({ value }) => isGiven(value))

export const basicTerms = ({ couponTypeName, couponName, suitGoods, nums }: ShopCouponActivity): Term[] => [
  ['优惠券类型', couponTypeName],
  ['优惠券名称', couponName],
  ['优惠方式', suitGoods],
  ['优惠券数量', `${nums ?? 0}张`],
]

export const receivingTerms = ({ receiveType, receiveTimes, remark }: ShopCouponActivity): Term[] => [
  ['领取方式', receiveType === 2 ? '领券中心/商品详情领取' : '系统自动派发'],
  ['领取次数', receiveTimes],
  ['领取说明', remark],
]

/**
 * A start time wins over nDays; if the end is missing, the range is left open after 至.
 */
export const usingTerms = ({ threshold, startTime, endTime, nDays }: ShopCouponActivity): Term[] => [
  ['使用门槛', threshold],
  ['券有效期', startTime ? `${startTime} 至 ${endTime ?? ''}` : nDays],
]

const SCOPE_HEADINGS: Record<number, string> = {
  1: '适用商品',
  2: '适用商品',
  3: '不适用商品',
  4: '适用商品类别',
  5: '不适用商品类别',
}

/**
 * Number() lets a code sent as text find its heading. An unknown code is shown as it is, and a
 * missing one gives an empty heading.
 */
export const scopeHeading = ({ suitGoodsType: scope }: ShopCouponActivity) =>
  SCOPE_HEADINGS[Number(scope)] ?? String(scope ?? '')

export const listsGoods = ({ suitGoodsType }: ShopCouponActivity) =>
  suitGoodsType === 2 || suitGoodsType === 3

/**
 * With the names A and B and what as 类别, the excluding form reads 除A、B外，其它类别都适用; otherwise the
 * joined names stand alone.
 */
function listed(names: string[] | null | undefined, excludes: boolean, what: string) {
  const text = names?.join('、') ?? ''
  return excludes ? `除${text}外，其它${what}都适用` : text
}

export const goodsScopeText = ({ suitGoodsType, catName }: ShopCouponActivity) =>
  suitGoodsType === 1 ? '全部商品' : listed(catName, suitGoodsType === 5, '类别')

/**
 * The excluding code is 3 for areas, but 5 for goods categories.
 */
export const regionScopeText = ({ suitAreaType, areaName }: ShopCouponActivity) =>
  suitAreaType === 1 ? '全部地区' : listed(areaName, suitAreaType === 3, '地区')
