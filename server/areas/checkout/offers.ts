import type { PointsOffer } from '@/common/api/checkout'
import type { Coupon } from '@/common/api/coupon'
import { companyAccount, postMoney, readAccount, userAccount } from '../../model/accounts'
import { shareOut, sum } from '../../model/amounts'
import type { Goods } from '../../model/goods'
import { takesPart } from '../../model/joining'
import {
  isUnderWay,
  type Order,
  orderCancelled,
  orderPlaced,
  orderRefunded,
  placedTogether,
} from '../../model/orders'
import type { Place } from '../../world'
import { ownCoupons } from '../coupon'
import { covers, offerOf } from '../coupon/offers'
import { hasBoughtLeft } from '../order/notes'
import { pointsName } from '../points'
import type { OrderRequest } from './request'

// Coupons and points: what they take off, and that an order uses them up until it is cancelled or paid back whole.

declare module '../../model/orders' {
  interface OrderNotes {
    /** The buyer's copy of a coupon. Orders that were placed together share it. */
    couponUserId?: number
    points?: number
    /** Coupon and points are the buyer's again. */
    areOffersBack?: boolean
  }
}

/** A point is worth one fen. */
const MOST_PAID_BY_POINTS = 0.2

const NOTHING = { off: 0, shares: [] as number[] }

const takesOffers = ({ kind }: OrderRequest) => ['common', 'purchase', 'replenish'].includes(kind)

/** What coupons can take off in one of the orders that are placed together. */
interface Parcel {
  /** The goods at their usual prices, after their promotions. */
  lines: { goods: Goods; payable: number }[]
  freight: number
}

/** What a coupon takes off, and the share of each parcel in it. Only goods in its scope count. */
function worthOf(place: Place, coupon: Coupon, parcels: Parcel[]) {
  const { coupon_id, type, suffix, value, amt_coupon_limit = 0, amt_coupon_discount = 0 } = coupon
  const covered = parcels.map(({ lines }) =>
    sum(lines, ({ goods, payable }) => (covers(place, coupon_id, goods) ? payable : 0)),
  )
  if (sum(covered, Number) < amt_coupon_limit) return NOTHING
  const bases = type === 'logistics' ? parcels.map(({ freight }) => freight) : covered
  const base = sum(bases, Number)
  const off = suffix ? base - Math.round((base * Number(value)) / 10) : Math.min(amt_coupon_discount, base)
  return off ? { off, shares: shareOut(off, bases) } : NOTHING
}

/** One copy of each coupon that the buyer holds, the one that takes off most first. 0: it doesn't fit. */
export function listCoupons(request: OrderRequest, parcels: Parcel[], province = '') {
  const { call, shop } = request
  const applies = ({ coupon_id }: Coupon) =>
    takesOffers(request) &&
    takesPart(call, shop.shop_id, coupon_id) &&
    !offerOf(coupon_id)?.notTo?.includes(province)
  return ownCoupons(call)
    .filter(({ state }) => state === 0)
    .filter((coupon, at, all) => all.findIndex(({ coupon_id }) => coupon_id === coupon.coupon_id) === at)
    .map((coupon) => ({ coupon, ...(applies(coupon) ? worthOf(call, coupon, parcels) : NOTHING) }))
    .sort((a, b) => b.off - a.off)
}

export function offerPoints(request: OrderRequest, payable: number): Required<PointsOffer> {
  const { call } = request
  const { available: held } = readAccount(call, userAccount(call.userId, 'points'))
  const most = Math.min(held, Math.floor(payable * MOST_PAID_BY_POINTS))
  const score = takesOffers(request) ? most : 0
  return { available: takesOffers(request), score, amount: score, name: pointsName(call) }
}

const findCopy = (owner: Parameters<typeof ownCoupons>[0], couponUserId?: number) =>
  ownCoupons(owner).find(({ coupon_user_id }) => coupon_user_id === couponUserId)

orderPlaced.listen((place, { id: orderId, buyerId, notes: { couponUserId, points: amount = 0 } }) => {
  const copy = findCopy({ ...place, userId: buyerId }, couponUserId)
  if (copy) Object.assign(copy, { state: 2, can_use: false })
  const [from, to] = [userAccount(buyerId, 'points'), companyAccount('points')]
  postMoney(place, { from, to, amount, reason: '订单抵扣', orderId })
})

const usesOffers = (order: Order) =>
  !order.notes.areOffersBack && (isUnderWay(order) || order.state === 'completed')

function giveOffersBack(place: Place, order: Order, reason: string) {
  const { id: orderId, buyerId, notes } = order
  if (notes.areOffersBack) return
  notes.areOffersBack = true
  const copy = findCopy({ ...place, userId: buyerId }, notes.couponUserId)
  if (copy && !placedTogether(place, order).some(usesOffers)) Object.assign(copy, { state: 0, can_use: true })
  const [from, to] = [companyAccount('points'), userAccount(buyerId, 'points')]
  postMoney(place, { from, to, amount: notes.points ?? 0, reason, orderId })
}

orderCancelled.listen((place, order) => giveOffersBack(place, order, '订单取消'))
orderRefunded.listen((place, order) => {
  if (order.refunded === order.total && !hasBoughtLeft(order)) giveOffersBack(place, order, '售后退回')
})
