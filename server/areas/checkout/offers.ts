import type { PointsOffer } from '@/common/api/checkout'
import type { Coupon } from '@/common/api/coupon'
import { companyAccount, postMoney, readAccount, userAccount } from '../../model/accounts'
import { dayText, now } from '../../model/clock'
import { isUnderWay, orderCancelled, orderPlaced, ordersOfPayment } from '../../model/orders'
import { ownCoupons } from '../coupon'
import type { OrderRequest } from './request'

// Coupons and points: what they take off, and that an order uses them up until it is cancelled.

declare module '../../model/orders' {
  interface OrderNotes {
    /** The buyer's copy of a coupon. Orders that were placed together share it. */
    couponUserId?: number
    points?: number
  }
}

/** A point is worth one fen. */
const MOST_PAID_BY_POINTS = 0.2

const takesOffers = ({ kind }: OrderRequest) => ['common', 'purchase', 'replenish'].includes(kind)

interface Sums {
  /** Of the goods that coupons apply to, after their promotions. */
  goods: number
  freight: number
}

function worthOf(coupon: Coupon, { goods, freight }: Sums): number {
  const { type, suffix, value, amt_coupon_limit = 0, amt_coupon_discount = 0 } = coupon
  if (goods < amt_coupon_limit) return 0
  if (suffix) return goods - Math.round((goods * Number(value)) / 10)
  return Math.min(amt_coupon_discount, type === 'logistics' ? freight : goods)
}

/** One copy of each coupon that the buyer holds, the one that takes off most first. 0: it doesn't fit. */
export function listCoupons(request: OrderRequest, sums: Sums) {
  const today = dayText(now(request.call))
  return ownCoupons(request.call)
    .filter(({ state, t_end_expire = today }) => state === 0 && t_end_expire >= today)
    .filter((coupon, at, all) => all.findIndex(({ coupon_id }) => coupon_id === coupon.coupon_id) === at)
    .map((coupon) => ({ coupon, off: takesOffers(request) ? worthOf(coupon, sums) : 0 }))
    .sort((a, b) => b.off - a.off)
}

export function offerPoints(request: OrderRequest, payable: number): Required<PointsOffer> {
  const { call } = request
  const { available: held } = readAccount(call, userAccount(call.userId, 'points'))
  const most = Math.min(held, Math.floor(payable * MOST_PAID_BY_POINTS))
  const score = takesOffers(request) ? most : 0
  const name = call.tenant.config.app?.purpose === 'commission' ? '青禾豆' : '积分'
  return { available: takesOffers(request), score, amount: score, name }
}

const findCopy = (owner: Parameters<typeof ownCoupons>[0], couponUserId?: number) =>
  ownCoupons(owner).find(({ coupon_user_id }) => coupon_user_id === couponUserId)

orderPlaced.listen((place, { id: orderId, buyerId, notes: { couponUserId, points: amount = 0 } }) => {
  const copy = findCopy({ ...place, userId: buyerId }, couponUserId)
  if (copy) Object.assign(copy, { state: 2, can_use: false })
  const [from, to] = [userAccount(buyerId, 'points'), companyAccount('points')]
  postMoney(place, { from, to, amount, reason: '订单抵扣', orderId })
})

orderCancelled.listen(
  (place, { id: orderId, buyerId, paymentId, notes: { couponUserId, points: amount = 0 } }) => {
    const copy = findCopy({ ...place, userId: buyerId }, couponUserId)
    const isStillUsed = ordersOfPayment(place, paymentId).some(
      (one) => isUnderWay(one) || one.state === 'completed',
    )
    if (copy && !isStillUsed) Object.assign(copy, { state: 0, can_use: true })
    const [from, to] = [companyAccount('points'), userAccount(buyerId, 'points')]
    postMoney(place, { from, to, amount, reason: '订单取消', orderId })
  },
)
