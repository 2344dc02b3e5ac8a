import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { now } from './clock'
import { findGoods, type Limit } from './goods'
import { takesPart } from './joining'
import { countPieces, type Shopper, standingOrders, type Usage, usageOf } from './purchases'
import { shelfOf, stockOf } from './stock'

/** Times are in milliseconds. */
export interface Timed {
  begin: number
  end: number
}

/** What each kind of activity has of its own. Amounts are in fen. */
export type ActivityTerms = {
  limit?: Limit
  /** The pieces of each spec that go at its price; none: all that are in stock. */
  quota?: number
} & (
  | { kind: 'seckill' | 'resale' }
  | { kind: 'group'; teamSize: number; hours: number; showsTeams: boolean }
  | { kind: 'over_group'; teamSize: number; sellsAlone: boolean; mostAtOnce?: number }
  | { kind: 'crowd'; target: number; partAmount: number; raisedBefore: number; supportersBefore: number }
  | { kind: 'share'; visitors: number }
  | { kind: 'new_user'; admitsOthers: boolean }
)

/** Sells one goods at other prices, by spec id. Its id is the wire's `seckill_id`, `group_id`, `gb_id` and so on. */
export type Activity = Timed & ActivityTerms & { id: number; goodsId: number; prices: Record<number, number> }

export type ActivityKind = Activity['kind']
export type ActivityOf<Kind extends ActivityKind> = Activity & { kind: Kind }

export const activities = memory((): Activity[] => [])

export const activitiesOfKind = <Kind extends ActivityKind>(place: Place, kind: Kind) =>
  activities(place).filter((activity): activity is ActivityOf<Kind> => activity.kind === kind)

export function findActivity<Kind extends ActivityKind>(place: Place, kind: Kind, activityId?: number) {
  const found = activitiesOfKind(place, kind).find(({ id }) => id === activityId)
  if (!found) throw new Refusal(404, '活动不存在')
  return found
}

/** The latest activity of a goods in a shop, in any state. A resale stands apart: it is reached only by its id. */
export const activityOf = (place: Place, goodsId: number, shopId?: number) =>
  activities(place).findLast(
    (one) => one.goodsId === goodsId && one.kind !== 'resale' && takesPart(place, shopId, one.id),
  )

/** 0 not started, 1 running, 2 ended. */
export function stateOf(place: Place, { begin, end }: Timed): 0 | 1 | 2 {
  const time = now(place)
  if (time < begin) return 0
  return time < end ? 1 : 2
}

/** Milliseconds to the start, or once it runs to the end. */
export const timeLeft = (place: Place, timed: Timed) =>
  Math.max(0, (stateOf(place, timed) === 0 ? timed.begin : timed.end) - now(place))

/** The pieces of a spec that can still be had in a shop at the activity's price. */
export function activityStock(
  place: Place,
  { id, goodsId, quota }: Activity,
  specId: number,
  shopId: number,
): number {
  const stock = stockOf(place, shelfOf(place, shopId, findGoods(place, goodsId)), specId)
  if (quota === undefined) return stock
  const sold = countPieces(
    standingOrders(place),
    (line) => line.specId === specId && line.notes.activityId === id,
  )
  return Math.max(0, Math.min(stock, quota - sold))
}

/** Of the activity's limit, if it has one. A new user gets one piece. */
export function activityUsage(shopper: Shopper, activity: Activity): Usage | undefined {
  const limit: Limit | undefined =
    activity.kind === 'new_user' ? { period: 'permanent', count: 1 } : activity.limit
  return limit && usageOf(shopper, limit, ({ notes }) => notes.activityId === activity.id)
}
