/*
 * Turns an activity into the block of fields that describes it next to its goods. toActivityBlocks
 * gathers what the kinds have in common, namely state, time left, purchase limit and priced specs,
 * and then each kind picks and renames what its block needs. A crowd goes through toCrowd, which
 * adds its progress. Usage is undefined when no limit applies, and the blocks express that in
 * different ways.
 */
import type { ActivityBlocks, CrowdActivity, PurchaseLimitFields } from '@/common/api/activity'
import { avatar } from '../../media'
import {
  type Activity,
  type ActivityOf,
  activityStock,
  activityUsage,
  stateOf,
  timeLeft,
} from '../../model/activities'
import { crowdProgress } from '../../model/crowds'
import { findGoods, profitAt } from '../../model/goods'
import { levelOf, type Shopper, type Usage } from '../../model/purchases'

const VISITORS = ['woman', 'man', 'girl', 'man-cook'].map(avatar)

/**
 * Without a limit, the counts of bought and remaining pieces are left out altogether, not sent as
 * 0.
 */
export const toLimitFields = (usage?: Usage): PurchaseLimitFields =>
  usage
    ? {
        limited_type: usage.period,
        n_limited: usage.count,
        n_purchased: usage.bought,
        can_buy_num: usage.left,
      }
    : { limited_type: 'unlimited', n_limited: null }

function pricedSpecs(shopper: Shopper, activity: Activity) {
  return findGoods(shopper, activity.goodsId).specs.flatMap((spec) => {
    // A spec that the activity sets no price for is not part of it and is left out. The test is
    // for undefined, so a price of 0 still counts.
    const price = activity.prices[spec.id]
    return price === undefined ? [] : { spec_id: spec.id, price, profit: profitAt(spec, price) }
  })
}

function toCrowd(shopper: Shopper, crowd: ActivityOf<'crowd'>): CrowdActivity {
  const { raised, isReached, supporters, inFull } = crowdProgress(shopper, crowd)
  // State 2 goes out as -1 when the crowd has not reached its target, and unchanged when it has.
  // The other states are passed on as they are.
  const state = stateOf(shopper, crowd)
  return {
    crowd_id: crowd.id,
    state: state === 2 && !isReached ? -1 : state,
    t_begin: crowd.begin,
    remain: Math.ceil(timeLeft(shopper, crowd) / 1000),
    crowd_amount: raised,
    min_amount: crowd.target,
    join_count: supporters,
    all_count: inFull,
    support_type: 2,
    part_support_amount: crowd.partAmount,
    all_amount_desc: '众筹成功后按支持顺序发货；未达目标将全额退款。',
    part_amount_desc: '众筹成功后抽取若干名幸运用户发货，其余订单原路退款；未达目标将全额退款。',
    spec: pricedSpecs(shopper, crowd).map(({ price, ...spec }, at) => ({
      ...spec,
      crowd_price: price,
      is_support: at === 0,
    })),
  }
}

/** An activity as the block of its goods. A share-group's price holds for who came `throughLink`. */
export function toActivityBlocks(
  shopper: Shopper,
  activity: Activity,
  shopId: number,
  throughLink = false,
): ActivityBlocks {
  // The id goes out under a name that depends on the kind, such as seckill_id, market_id or gb_id.
  const { id } = activity
  // Rounded up to the second: who counts it down and asks again finds the next state.
  const seconds = Math.ceil(timeLeft(shopper, activity) / 1000)
  // Here count_down is in milliseconds but always a whole number of seconds: 1500 ms left gives
  // 2000.
  const timed = { state: stateOf(shopper, activity), t_begin: activity.begin, count_down: seconds * 1000 }
  const usage = activityUsage(shopper, activity)
  const limits = toLimitFields(usage)
  const specs = pricedSpecs(shopper, activity)
  // Stock is counted for the activity in the given shop. Only the 'seckill' and 'share' blocks
  // send it.
  const stocked = specs.map((spec) => ({
    ...spec,
    n_available: activityStock(shopper, activity, spec.spec_id, shopId),
  }))
  const forTeams = specs.map(({ price, ...spec }) => ({ ...spec, group_price: price }))

  // There is no default case, so a new kind of activity needs its own case here.
  switch (activity.kind) {
    case 'seckill': {
      const spec = stocked.map((one) => ({ ...one, poster_price: one.price }))
      // No limit is shown as null together with is_limited 0, and the other two fields are then
      // undefined.
      const limit = { n_limit: usage?.count ?? null, n_purchased: usage?.bought, can_buy_num: usage?.left }
      return { seckill: { ...timed, ...limit, seckill_id: id, is_limited: usage ? 1 : 0, spec } }
    }
    case 'crowd':
      return { crowd: toCrowd(shopper, activity) }
    case 'group': {
      const team = { num: activity.teamSize, duration: activity.hours, show_other_team: activity.showsTeams }
      return { group: { ...timed, ...limits, ...team, group_id: id, spec: forTeams } }
    }
    case 'over_group': {
      const team = { num: activity.teamSize, permit_purchased_separately: activity.sellsAlone }
      // Spread after limits on purpose: n_limited is null there when there is no limit, and this
      // block must say -1.
      const most = { n_limited: usage?.count ?? -1, n_single_limited: activity.mostAtOnce ?? -1 }
      return { over_group: { ...timed, ...limits, ...team, ...most, market_id: id, spec: forTeams } }
    }
    case 'share': {
      // The group exists only for who came through the link. Its id is derived from the
      // activity's, 1200 giving 12000, and its members' pictures are the fixed VISITORS.
      const group = throughLink ? { group_id: id * 10, avators: VISITORS, num: activity.visitors } : null
      const has_auth = levelOf(shopper).level > 0
      // This kind counts down in seconds, so the field has to follow timed, whose milliseconds it
      // replaces: 90 in place of 90000.
      return {
        share: { ...timed, ...limits, count_down: seconds, gb_id: id, group, has_auth, spec: stocked },
      }
    }
    case 'new_user':
      return { new_user_act: { ...timed, allow_all: activity.admitsOthers ? 1 : 0, spec_list: specs } }
    case 'resale':
      return {}
  }
}
