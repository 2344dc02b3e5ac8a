/*
 * Shows a shop owner the company's coupons by phase, with dates, reach and how many were taken,
 * and lets the owner join or leave the optional ones. Each request first settles which shop the
 * caller owns, then turns offers into wire records in which the shop's own choice is one field.
 * Taking part is kept in the joining model, per place and shop. When a world opens, a listener
 * withdraws the other shops from coming offers, so that their owners decide.
 */
import type { ShopCouponActivity } from '@/common/api/shop/activities'
import { type Area, endpoint, id, oneOf, optional, paged, paging, Refusal } from '../../endpoint'
import { setTakingPart, takesPart } from '../../model/joining'
import { worldOpened } from '../../model/signal'
import type { Place } from '../../world'
import { copiesOf, day } from '../coupon'
import { listedCategories, listedGoods, type Offer, offerOf, offers } from '../coupon/offers'
import { leaveToOwners, ownShopId, shelfState } from './owner'

/** Each with its state on the wire, and the days from today on which its dated coupons begin and end. */
const PHASES = {
  coming: { state: 1, days: [7, 21] },
  running: { state: 2, days: [] },
  over: { state: 3, days: [-60, -30] },
}
const PRINTED = 1000

/**
 * An offer without a phase counts as running, which gives it state 2 and no dates.
 */
const phaseOf = ({ phase }: Offer) => PHASES[phase ?? 'running']
/** What the company hands out itself holds in every shop. */
const isOptional = ({ category, phase }: Offer) => Boolean(category || phase)

/**
 * Offers come from a fixed lookup by coupon id, so an unknown id ends in a 404 here and callers
 * can use the result without a check.
 */
function findOffer(couponId: number): Offer {
  const offer = offerOf(couponId)
  if (!offer) throw new Refusal(404, '优惠券不存在')
  return offer
}

/**
 * Joins three sources: the offer for the texts and limits, the copies handed out in this place for
 * the numbers, and the joining model for this shop's choice.
 */
function toActivity(place: Place, shopId: number, offer: Offer): ShopCouponActivity {
  const { coupon, scope, notTo, most, category } = offer
  const { coupon_id, prefix, value, suffix, threshold, remark } = coupon
  const { state, days } = phaseOf(offer)
  // A coming offer starts 7 days from today and ends after 21. A running one has an empty list, so
  // both times stay undefined.
  const [startTime, endTime] = days.map((count) => day(place, count))
  const copies = copiesOf(place, coupon_id)
  // With a `most`, the copies in hand count as issued: 3 copies leave 997 of 1000. When it is
  // missing or 0 the whole print run counts as issued, and none remain.
  const issued = most ? copies.length : PRINTED
  const isFreight = coupon.type === 'logistics'
  // `suitGoodsType` is 1 without a scope, 2 for a scope by goods and 4 for other scopes, plus 1 if
  // the scope excludes: a category scope that excludes gives 5.
  return {
    couponId: coupon_id,
    couponName: coupon.coupon_name,
    prefix,
    value,
    suffix,
    threshold,
    remark,
    couponType: isFreight ? 'logistics' : 'goods',
    couponTypeName: isFreight ? '运费券' : '商品券',
    state,
    startTime,
    endTime,
    nDays: coupon.n_day,
    activeTypeName: coupon.member ? '会员' : undefined,
    joinState: takesPart(place, shopId, coupon_id),
    allowUpdate: Number(isOptional(offer)),
    receiveType: category ? 2 : 1,
    receiveTimes: Number.isFinite(most) ? `每人${most || 1}次` : '不限次数',
    suitGoods: scope ? coupon.detail : '全部商品',
    suitGoodsType: scope ? (scope.by === 'goods' ? 2 : 4) + (scope.excludes ? 1 : 0) : 1,
    catName: scope?.by === 'category' ? listedCategories(place, scope).map(({ name }) => name) : [],
    suitAreaType: notTo ? 3 : 1,
    areaName: notTo,
    nums: PRINTED,
    nCouponIssued: issued,
    nCouponRemain: PRINTED - issued,
    nCouponUsed: copies.filter((copy) => copy.state === 2).length,
  }
}

// The empty array makes `flatMap` drop an offer, so only the ids of those that are coming or left
// to owners are passed on.
worldOpened.listen((place) =>
  leaveToOwners(
    place,
    offers.flatMap(({ phase, isLeftToOwners, coupon }) =>
      phase === 'coming' || isLeftToOwners ? coupon.coupon_id : [],
    ),
  ),
)

export const endpoints: Area = {
  'GET /api/shop/coupon/list': endpoint({
    params: { shopId: id(), state: oneOf(1, 2, 3), ...paging },
    answer(call) {
      const shopId = ownShopId(call)
      const wanted = offers.filter((offer) => phaseOf(offer).state === call.params.state)
      return paged(
        wanted.map((offer) => toActivity(call, shopId, offer)),
        call.params,
      )
    },
  }),
  'GET /api/shop/coupon/detail': endpoint({
    params: { couponId: id(), shopId: optional(id()) },
    answer: (call) => toActivity(call, ownShopId(call), findOffer(call.params.couponId)),
  }),
  'GET /api/shop/coupon/goods/list': endpoint({
    params: { couponId: id(), shopId: optional(id()), ...paging },
    answer(call) {
      const shopId = ownShopId(call)
      const { scope } = findOffer(call.params.couponId)
      // Only a scope by goods can name its goods one by one; with a category scope or none, the
      // page is empty.
      const rows = (scope?.by === 'goods' ? listedGoods(call, scope) : []).map((goods) => ({
        picture: goods.pictures[0],
        goodsName: goods.name,
        shelvesState: shelfState(call, shopId, goods),
      }))
      return paged(rows, call.params)
    },
  }),
  'POST /api/shop/coupon/enterin': endpoint({
    params: { couponId: id(), shopId: id(), state: oneOf(1, 2) },
    answer(call) {
      const { couponId, state } = call.params
      const shopId = ownShopId(call)
      const offer = findOffer(couponId)
      // Both refusals come before the write, so neither an offer that is over nor one that the
      // company runs itself can change hands here. State 1 joins and state 2 leaves.
      if (offer.phase === 'over') throw new Refusal(1, '活动已结束')
      if (!isOptional(offer)) throw new Refusal(1, '该活动由公司统一安排')
      setTakingPart(call, shopId, couponId, state === 1)
    },
  }),
}
