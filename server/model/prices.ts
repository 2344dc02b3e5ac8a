import { Refusal } from '../endpoint'
import { type Activity, activities, activityOf, stateOf } from './activities'
import { findSpec, findUnit, type Unit } from './goods'
import { takesPart } from './joining'
import { type Promotion, promotionFor } from './promotions'
import { isNewUser, type Shopper } from './purchases'
import { levelPrice, usualPrice } from './usualPrice'

/** The activities that a buyer has to ask for. "crowd_part" supports with the partial amount. */
export type Way = 'group' | 'over_group' | 'crowd' | 'crowd_part' | 'share' | 'resale'

export interface Price {
  /** Of a single piece, in fen. */
  price: number
  /** The pieces in the unit that was asked for. */
  pieces: number
  /** Whose price it is. Note its id on the line as `activityId`: limits and quotas count by that. */
  activity?: Activity
  /** What the line takes part in, to be noted as `promotionId`. Tiers are not in the price. */
  promotion?: Promotion
}

export const priceInUnit = (price: number, unit?: Unit) => Math.round((price * (unit?.percent ?? 100)) / 100)

function askedActivity(shopper: Shopper, goodsId: number, way: Way, shopId?: number): Activity {
  const kind = way === 'crowd_part' ? 'crowd' : way
  const found = activities(shopper).findLast((one) => one.goodsId === goodsId && one.kind === kind)
  if (!found) throw new Refusal(404, '活动不存在')
  if (!takesPart(shopper, shopId, found.id)) throw new Refusal(1, '本店未参与该活动')
  const state = stateOf(shopper, found)
  if (state !== 1) throw new Refusal(1, state === 0 ? '活动暂未开始' : '活动已结束')
  return found
}

/** The activity whose price a user gets without asking. */
export function standingActivity(shopper: Shopper, goodsId: number, shopId?: number): Activity | undefined {
  const activity = activityOf(shopper, goodsId, shopId)
  if (!activity || stateOf(shopper, activity) !== 1) return
  return activity.kind === 'seckill' || (activity.kind === 'new_user' && isNewUser(shopper))
    ? activity
    : undefined
}

/** The price in effect for a user. A way whose activity isn't running is refused. */
export function priceFor(
  shopper: Shopper,
  specId: number,
  { way, unitId, shopId }: { way?: Way; unitId?: number; shopId?: number } = {},
): Price {
  const { goods, spec } = findSpec(shopper, specId)
  const unit = findUnit(goods, unitId)
  const pieces = unit?.pieces ?? 1
  const activity = way
    ? askedActivity(shopper, goods.id, way, shopId)
    : standingActivity(shopper, goods.id, shopId)
  if (way === 'crowd_part' && activity?.kind === 'crowd')
    return { price: activity.partAmount, pieces, activity }
  if (activity) return { price: activity.prices[specId] ?? spec.price, pieces, activity }
  const promotion = promotionFor(shopper, goods.id, shopId)
  const promoted = promotion?.prices[specId]
  const price =
    promoted === undefined
      ? priceInUnit(usualPrice(shopper, shopId, spec), unit)
      : levelPrice(shopper, promoted)
  return { price, pieces, promotion }
}
