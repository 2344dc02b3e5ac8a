/*
 * Keeps a fixed list of coupon offers and the copies that users own, and answers for the coupon
 * centre and the wallet. The offers are shared constants, while the copies live in memory and are
 * seeded when a world opens. Taking a coupon adds a copy with its own id and dates. How many a
 * user has taken is not stored but counted from the copies, and `toCoupon` turns that count into
 * the state shown on an offer.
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
} from '../endpoint'
import { DAY, dayText, now } from '../model/clock'
import { nextId } from '../model/ids'
import type { Shopper } from '../model/purchases'
import { worldOpened } from '../model/signal'
import { memory, type Place } from '../world'

/** What the company hands out, with how many a user may take; 0: none are left. */
interface Offer {
  /**
   * Shared by all callers, so it is spread into a new object before anything user-specific is
   * added.
   */
  coupon: Coupon
  category: keyof typeof CATEGORIES
  /**
   * The limit is per user. No common stock is counted down.
   */
  most: number
}

const CATEGORIES = { 1: '商品券', 2: '运费券', 3: '会员专享' }

/**
 * The texts show whole units and the `amt_` fields hold hundredths: `money(20, 99)` gives a value
 * of '20', a limit of 9900 and a discount of 2000. A threshold of 0 gives limit type 1 and the
 * text for no threshold.
 */
const money = (value: number, threshold: number): Partial<Coupon> => ({
  prefix: '¥',
  value: String(value),
  threshold: threshold ? `满${threshold}元可用` : '无门槛',
  coupon_limit_type: threshold ? 2 : 1,
  amt_coupon_limit: threshold * 100,
  amt_coupon_discount: value * 100,
})

/**
 * Ids must stay unique, since lookups stop at the first match and limits are counted by id. The
 * last offer does without `money` because its value is a rate, not an amount, so it has no
 * `amt_coupon_discount`.
 */
const offers: Offer[] = [
  {
    category: 1,
    most: 1,
    coupon: {
      coupon_id: 601,
      coupon_name: '新人见面礼',
      type_name: '满减券',
      detail: '全场商品可用，特价商品除外',
      n_day: '领取后7天内有效',
      remark:
        '1. 每人限领1张。\n2. 每笔订单限用1张，不可与其他满减券同时使用。\n3. 订单取消后，未过期的券会退回账户。',
      ...money(20, 99),
    },
  },
  {
    category: 1,
    most: 3,
    coupon: {
      coupon_id: 602,
      coupon_name: '周末随心购',
      type_name: '无门槛券',
      limited_msg: '每人可领3张',
      n_day: '领取后3天内有效',
      ...money(5, 0),
    },
  },
  {
    category: 1,
    most: 0,
    coupon: {
      coupon_id: 603,
      coupon_name: '限时秒杀大额券',
      type_name: '满减券',
      n_day: '领取当日有效',
      ...money(100, 399),
    },
  },
  {
    category: 2,
    most: 1,
    coupon: {
      coupon_id: 604,
      coupon_name: '运费抵扣',
      type: 'logistics',
      type_name: '运费券',
      detail: '仅抵扣快递费用',
      n_day: '领取后30天内有效',
      ...money(8, 39),
    },
  },
  {
    category: 3,
    most: 1,
    coupon: {
      coupon_id: 605,
      coupon_name: '会员日全场折扣',
      member: true,
      type_name: '折扣券',
      value: '8.5',
      suffix: '折',
      threshold: '满200元可用',
      coupon_limit_type: 2,
      amt_coupon_limit: 20_000,
      n_day: '领取后7天内有效',
    },
  },
]

/**
 * Negative days reach back, as for the expired coupon below.
 */
const day = (place: Place, days: number) => dayText(now(place) + days * DAY)

/** The coupons that users own. */
const copies = memory((): { userId?: number; coupon: Coupon }[] => [])

// The main user has some in every state.
worldOpened.listen((place) => {
  // The position sets id, value and threshold together: the first is 611, worth 10 with no
  // threshold, and the last is 615, worth 50 from 400. None of these ids is an offer's, so they do
  // not count towards a limit.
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

/**
 * Filters and unwraps in one step. What comes back are the stored coupons, not copies of them.
 */
export const ownCoupons = (call: Place & { userId: number }) =>
  copies(call).flatMap(({ userId, coupon }) => (userId === call.userId ? [coupon] : []))

/**
 * Counts copies in whatever state, so using a coupon does not make room for another.
 */
const countTaken = (call: Shopper, couponId: number) =>
  ownCoupons(call).filter(({ coupon_id }) => coupon_id === couponId).length

function give(call: Shopper, offer: Offer): Coupon {
  const own = { state: 0, can_use: true, t_start_expire: day(call, 0), t_end_expire: day(call, 7) }
  // `own` is spread after the offer so that its state and dates win. The new object leaves the
  // shared offer untouched.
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
  // 11 means none are left, 10 that the caller has at least one, and 9 that the caller has none.
  // State 10 does not rule out taking more: with a limit of 3 and one taken, `can_take` is still
  // true.
  const state = !most ? 11 : count ? 10 : 9
  return { ...coupon, state, can_take: count < most }
}

export const endpoints: Area = {
  'GET /api/coupon/list': endpoint({
    login: 'optional',
    params: { catId: optional(id()), couponId: optional(id()) },
    answer(call) {
      const { catId, couponId } = call.params
      // A filter that was not sent lets all offers through.
      const wanted = offers.filter(
        ({ category, coupon }) =>
          (!catId || category === catId) && (!couponId || coupon.coupon_id === couponId),
      )
      // The total and the numbers per category ignore the filters, so they stay at 5 and at 3, 1
      // and 1 whichever category is open. Object keys are text, hence the conversions to numbers.
      return {
        total: offers.length,
        category: Object.entries(CATEGORIES).map(([cat_id, cat_name]) => ({
          cat_id: Number(cat_id),
          cat_name,
          num: offers.filter(({ category }) => category === Number(cat_id)).length,
        })),
        coupons: wanted.map((offer) => toCoupon(call, offer)),
      }
    },
  }),
  'GET /api/coupon/take': endpoint({
    params: { couponId: id() },
    answer(call) {
      const { couponId } = call.params
      const offer = offers.find(({ coupon }) => coupon.coupon_id === couponId)
      if (!offer) throw new Refusal(404, '优惠券不存在')
      // Must come before the limit check: with a limit of 0, a count of 0 would already reach it
      // and give the other message.
      if (!offer.most) throw new Refusal(1, '优惠券已领完')
      if (countTaken(call, couponId) >= offer.most) throw new Refusal(1, '已达到领取上限')
      give(call, offer)
      // Built after `give`, so the new copy is counted and the state is 10.
      return toCoupon(call, offer)
    },
  }),
  'GET /api/coupon/listbyids': endpoint({
    params: { couponIds: text(/^\d+(,\d+)*$/) },
    answer(call) {
      const ids = call.params.couponIds.split(',').map(Number)
      // The answer follows the order of the offers, not of the request. Unknown ids are passed
      // over and repeated ones give one entry.
      return offers
        .filter(({ coupon }) => ids.includes(coupon.coupon_id))
        .map((offer) => toCoupon(call, offer))
    },
  }),
  /** What applies to a goods. */
  'GET /api/coupon/goods/list': endpoint({
    login: 'optional',
    params: { goodsId: id(), catId: optional(id()) },
    answer: (call) => offers.filter(({ most }) => most).map((offer) => toCoupon(call, offer)),
  }),
  'GET /api/user/coupon/list': endpoint({
    params: { state: oneOf(0, 1, 2, 4), shopId: optional(id()), ...paging },
    answer(call) {
      const own = ownCoupons(call)
      // State 0 is unused, 1 expired, 2 used and 4 waiting, as the counts below name them.
      const inState = (wanted: number) => own.filter(({ state }) => state === wanted)
      // Only the page comes from here; the counts below are taken over everything the user owns.
      const { data, total } = paged(inState(call.params.state), call.params)
      const counts = {
        n_unused: inState(0).length,
        n_expire: inState(1).length,
        n_used: inState(2).length,
        n_wait: inState(4).length,
      }
      return new Paged({ list: data, ...counts }, total)
    },
  }),
}
