/*
 * Answers for the coupon centre, the wallet and redeem codes, on top of the offers defined next
 * door. Copies that users own live in memory: opening a world seeds them, `give` adds to them, and
 * passing time expires them. Taking and redeeming both end in `give`, but an offer without a
 * category stays out of the centre and is reached by code or through `giveCoupons`. Limits are
 * counted from the copies, and shops that do not take part are left out when coupons are shown.
 */
import type { Coupon } from '@/common/api/coupon'
import {
  type Area,
  type Call,
  endpoint,
  id,
  oneOf,
  optional,
  Paged,
  paged,
  paging,
  Refusal,
  text,
} from '../../endpoint'
import { DAY, dayText, now } from '../../model/clock'
import { findGoods } from '../../model/goods'
import { nextId } from '../../model/ids'
import { takesPart } from '../../model/joining'
import type { Shopper } from '../../model/purchases'
import { currentShop } from '../../model/shops'
import { timePassed, worldOpened } from '../../model/signal'
import { memory, type Place } from '../../world'
import { CATEGORIES, covers, money, type Offer, offerOf, offers } from './offers'

/**
 * Worked out once on loading. Lookups by id list and by code go through all offers instead.
 */
const inCentre = offers.filter(({ category }) => category)

export const day = (place: Place, days: number) => dayText(now(place) + days * DAY)

/** The coupons that users own. */
const copies = memory((): { userId?: number; coupon: Coupon }[] => [])

// The main user has some in every state.
worldOpened.listen((place) => {
  // The dates fit the states: the expired one, 613, ended yesterday, while the others run for 15
  // more days.
  for (const [index, state] of [0, 0, 1, 2, 4].entries())
    copies(place).push({
      userId: place.tenant.people[0]?.info.user_id,
      coupon: {
        coupon_id: 611 + index,
        coupon_user_id: nextId(place),
        coupon_name: index ? '老客户专享' : '生日礼券',
        type_name: '满减券',
        state,
        can_use: state === 0,
        t_start_expire: day(place, state === 1 ? -30 : 0),
        t_end_expire: day(place, state === 1 ? -1 : 15),
        ...money(10 * (index + 1), 100 * index),
      },
    })
})

timePassed.listen((place) => {
  // The last day still counts, because only an end before today expires. A coupon of three days is
  // good on the third day after it was taken and expired on the fourth. Only unused copies change;
  // used and waiting ones keep their state.
  const today = day(place, 0)
  for (const { coupon } of copies(place))
    if (coupon.state === 0 && (coupon.t_end_expire ?? today) < today)
      Object.assign(coupon, { state: 1, can_use: false })
})

/**
 * Hands out the stored coupons, so a change made by the caller lands in the wallet.
 */
export const ownCoupons = (call: Place & { userId: number }) =>
  copies(call).flatMap(({ userId, coupon }) => (userId === call.userId ? [coupon] : []))

/** Of all users. */
export const copiesOf = (place: Place, couponId: number) =>
  copies(place).flatMap(({ coupon }) => (coupon.coupon_id === couponId ? [coupon] : []))

/**
 * Used and expired copies count as well, so a limit once reached stays reached.
 */
const countTaken = (call: Shopper, couponId: number) =>
  ownCoupons(call).filter(({ coupon_id }) => coupon_id === couponId).length

function give(call: Shopper, offer: Offer): Coupon {
  // An offer without `days` runs for seven; one with 3 ends three days from today.
  const own = {
    state: 0,
    can_use: true,
    t_start_expire: day(call, 0),
    t_end_expire: day(call, offer.days ?? 7),
  }
  // The order of the spreads matters: the copy's own state and dates must override the offer's.
  const coupon = { ...offer.coupon, ...own, coupon_user_id: nextId(call) }
  copies(call).push({ userId: call.userId, coupon })
  return coupon
}

/** Puts a copy of each into the user's wallet, as far as the user may have one. */
export const giveCoupons = (call: Shopper, couponIds: number[]) =>
  offers
    .filter(
      ({ coupon: { coupon_id }, most }) =>
        couponIds.includes(coupon_id) && countTaken(call, coupon_id) < most,
    )
    .map((offer) => give(call, offer))

/** The offer as it stands for the caller. */
function toCoupon(call: Call<unknown>, { coupon, most }: Offer): Coupon {
  const count = countTaken(call, coupon.coupon_id)
  // An offer with no copies to hand out shows 11 even to someone who owns one. Otherwise owning
  // any gives 10 and owning none gives 9, while `can_take` alone tells whether another may be had.
  const state = !most ? 11 : count ? 10 : 9
  return { ...coupon, state, can_take: count < most }
}

export const endpoints: Area = {
  'GET /api/coupon/list': endpoint({
    login: 'optional',
    params: { catId: optional(id()), couponId: optional(id()) },
    answer(call) {
      const { catId, couponId } = call.params
      const wanted = inCentre.filter(
        ({ category, coupon }) =>
          (!catId || category === catId) && (!couponId || coupon.coupon_id === couponId),
      )
      // These figures describe the whole centre and do not shrink with the filters; only `coupons`
      // does.
      return {
        total: inCentre.length,
        category: Object.entries(CATEGORIES).map(([cat_id, cat_name]) => ({
          cat_id: Number(cat_id),
          cat_name,
          num: inCentre.filter(({ category }) => category === Number(cat_id)).length,
        })),
        coupons: wanted.map((offer) => toCoupon(call, offer)),
      }
    },
  }),
  'GET /api/coupon/take': endpoint({
    params: { couponId: id() },
    answer(call) {
      const { couponId } = call.params
      const offer = offerOf(couponId)
      // An offer outside the centre gets the same answer as an unknown id, so a coupon meant for a
      // code cannot be taken here.
      if (!offer?.category) throw new Refusal(404, '优惠券不存在')
      // Checked ahead of the limit, which a count of 0 would already reach when `most` is 0.
      if (!offer.most) throw new Refusal(1, '优惠券已领完')
      if (countTaken(call, couponId) >= offer.most) throw new Refusal(1, '已达到领取上限')
      give(call, offer)
      return toCoupon(call, offer)
    },
  }),
  'GET /api/coupon/listbyids': endpoint({
    params: { couponIds: text(/^\d+(,\d+)*$/) },
    answer(call) {
      const ids = call.params.couponIds.split(',').map(Number)
      // Offers outside the centre are found here too. The result keeps their order, and unknown
      // ids drop out.
      return offers
        .filter(({ coupon }) => ids.includes(coupon.coupon_id))
        .map((offer) => toCoupon(call, offer))
    },
  }),
  /** What applies to a goods in the shop that the user is in. */
  'GET /api/coupon/goods/list': endpoint({
    login: 'optional',
    params: { goodsId: id(), catId: optional(id()) },
    answer(call) {
      const goods = findGoods(call, call.params.goodsId)
      // The shop comes from where the user is now, not from the request, so the same goods can
      // show other coupons elsewhere.
      const { shop_id } = currentShop(call)
      return inCentre
        .filter(
          ({ most, coupon: { coupon_id } }) =>
            most && covers(call, coupon_id, goods) && takesPart(call, shop_id, coupon_id),
        )
        .map((offer) => toCoupon(call, offer))
    },
  }),
  'GET /api/user/coupon/redeem': endpoint({
    params: { redeem_code: text() },
    answer(call) {
      // Only the input is turned into capitals, so a code must be written in capitals in the offer
      // to be found. Offers without a code do not match.
      const offer = offers.find(({ code }) => code === call.params.redeem_code.toUpperCase())
      if (!offer) throw new Refusal(404, '口令不存在，请核对后重试')
      // Any phase other than an empty or zero one refuses the code before a copy is given.
      if (offer.phase) throw new Refusal(1, '口令不在有效期内')
      // At the limit the list comes back empty, so `copy` is undefined and the answer is state 11
      // rather than a refusal. A new copy gives 10.
      const [copy] = giveCoupons(call, [offer.coupon.coupon_id])
      return { ...offer.coupon, state: copy ? 10 : 11 }
    },
  }),
  'GET /api/user/coupon/list': endpoint({
    params: { state: oneOf(0, 1, 2, 4), shopId: optional(id()), ...paging },
    answer(call) {
      const own = ownCoupons(call)
      // Run over everything the user owns, so the four counts are the same whichever state or page
      // is asked for.
      const inState = (wanted: number) => own.filter(({ state }) => state === wanted)
      const { data, total } = paged(inState(call.params.state), call.params)
      const counts = {
        n_unused: inState(0).length,
        n_expire: inState(1).length,
        n_used: inState(2).length,
        n_wait: inState(4).length,
      }
      // Whether a coupon can be used depends on the shop asked about, so it is worked out on a
      // copy for this answer and not stored. Doing it after paging limits the check to the coupons
      // on the page.
      const list = data.map((one) => ({
        ...one,
        can_use: one.can_use && takesPart(call, call.params.shopId, one.coupon_id),
      }))
      return new Paged({ list, ...counts }, total)
    },
  }),
}
