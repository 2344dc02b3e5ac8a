/*
 * Runs the coupons of a live from the anchor's offer to the viewer's wallet. An anchor adds
 * coupons to the live, sending one marks it as pushed, and from then on viewers see it and can
 * fetch one copy. Names and terms come from the shared offers, while the stock is counted per live
 * in RoomCoupon. Planning a live uses checkCoupons as well.
 */
import type { LiveCoupon } from '@/common/api/live/records'
import { type Area, endpoint, id, listOf, optional, paged, paging, Refusal, text } from '../../endpoint'
import { findGoods } from '../../model/goods'
import { addCoupons, couponPushed, type Live, owned, type RoomCoupon } from '../../model/lives'
import type { Shopper } from '../../model/purchases'
import { giveCoupons, ownCoupons } from '../coupon'
import { covers, type Offer, offerOf, offers } from '../coupon/offers'
import { askedLive, inLive } from './asked'
import { toLiveGoods } from './records'

const named = { ...inLive, couponId: id() }

const isAvailable = ({ most, phase }: Offer) => most > 0 && !phase

/**
 * Throws at the first id that is unknown or unavailable, so callers run it before they change
 * anything. An unknown id has no name to show and gets the general word for a coupon.
 */
export function checkCoupons(couponIds: number[]) {
  for (const offer of couponIds.map(offerOf))
    if (!offer || !isAvailable(offer)) throw new Refusal(1, `${offer?.coupon.coupon_name ?? '优惠券'}不可用`)
}

/**
 * Searches the coupons of this live, so an offer that exists but wasn't added here is refused too.
 */
function findCoupon(live: Live, couponId: number): RoomCoupon {
  const found = live.coupons.find((coupon) => coupon.couponId === couponId)
  if (!found) throw new Refusal(404, '优惠券不存在')
  return found
}

/**
 * The live's own id and counts come after the spread, so they win over fields of the same name in
 * the offer.
 */
const toLiveCoupon = ({ couponId, remaining, total }: RoomCoupon): LiveCoupon => ({
  ...offerOf(couponId)?.coupon,
  coupon_id: couponId,
  n_coupon_remain: remaining,
  n_coupon_total: total,
})

/** A live hands each viewer one. */
const copyOf = (viewer: Shopper, couponId: number) =>
  ownCoupons(viewer).findLast(({ coupon_id }) => coupon_id === couponId)

export const endpoints: Area = {
  'GET /api/coupon/statistics/list': endpoint({
    params: { ...paging, couponName: optional(text()) },
    answer({ params }) {
      // Without a name the search text is empty, which matches every coupon that has a name.
      const found = offers.filter(({ coupon }) => coupon.coupon_name?.includes(params.couponName ?? ''))
      const rows = found.map((offer) => ({ ...offer.coupon, available: isAvailable(offer) }))
      return paged(rows, params)
    },
  }),
  'GET /api/live/coupon/anchor_list': endpoint({
    params: inLive,
    answer: (call) => owned(call, askedLive(call)).coupons.map(toLiveCoupon),
  }),
  'GET /api/live/coupon/user_list': endpoint({
    login: 'optional',
    params: inLive,
    // A viewer who holds a copy sees its state. For the others it is 9 while stock remains and 11
    // once it has run out.
    answer: (call) =>
      askedLive(call)
        .coupons.filter(({ isPushed }) => isPushed)
        .map((coupon) => ({
          ...toLiveCoupon(coupon),
          state: copyOf(call, coupon.couponId)?.state ?? (coupon.remaining ? 9 : 11),
        })),
  }),
  'GET /api/live/coupon/coupon_goods_list': endpoint({
    login: 'optional',
    params: named,
    answer(call) {
      const { shelf, anchorId } = askedLive(call)
      return shelf
        .filter((goodsId) => covers(call, call.params.couponId, findGoods(call, goodsId)))
        .map((goodsId) => toLiveGoods(call, goodsId, anchorId))
    },
  }),
  'POST /api/live/coupon/send': endpoint({
    params: named,
    answer(call) {
      const live = owned(call, askedLive(call))
      const coupon = findCoupon(live, call.params.couponId)
      if (!coupon.remaining) throw new Refusal(1, '优惠券已发完')
      // Sending again is allowed while stock remains: the flag stays set and the viewers are told
      // once more.
      coupon.isPushed = true
      couponPushed.tell(call, live, coupon.couponId)
    },
  }),
  'POST /api/live/coupon/fetch': endpoint({
    params: named,
    answer(call) {
      const coupon = findCoupon(askedLive(call), call.params.couponId)
      if (!coupon.isPushed) throw new Refusal(1, '主播还没有发放这张券')
      if (!coupon.remaining) throw new Refusal(1, '优惠券已领完')
      // Checked before giving, since this is what limits a viewer to one copy.
      if (copyOf(call, coupon.couponId)) throw new Refusal(1, '您已领取过这张券')
      giveCoupons(call, [coupon.couponId])
      // Counted down after the copy is given, so a failure there leaves the stock alone. A stock
      // of 100 becomes 99.
      coupon.remaining--
    },
  }),
  'POST /api/live/coupon/add': endpoint({
    params: { ...inLive, couponIds: listOf(id()) },
    answer(call) {
      const live = owned(call, askedLive(call))
      // One bad id refuses the whole list, before a coupon reaches the live.
      checkCoupons(call.params.couponIds)
      addCoupons(live, call.params.couponIds)
    },
  }),
}
