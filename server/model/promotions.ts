import type { MarketType } from '@/common/api/market'
import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { stateOf, type Timed } from './activities'
import { takesPart } from './joining'
import { isNewUser, levelOf, ownOrders, type Shopper } from './purchases'

/** `count` pieces each time that the promotion applies. */
export interface Gift {
  specId: number
  count: number
}

export interface Tier {
  /** Fen or pieces, by the promotion's measure. */
  threshold: number
  /** The percentage paid of a discount, the amount off of a rebate, the price of a package. */
  value: number
  gifts?: Gift[]
}

/** Amounts are in fen. */
export interface Promotion extends Timed {
  id: number
  type: MarketType
  goodsIds: number[]

  measure: 'amount' | 'pieces'
  /** The lowest first. A period discount and a pre-sale have none. */
  tiers: Tier[]
  /** The reward repeats for each multiple of the threshold. */
  loops?: boolean
  /** The most that a rebate takes off. */
  cap?: number
  /** The pieces of a package must be different goods. */
  distinct?: boolean
  /** A gift of each goods of the tier is given, and not one of them all. */
  givesAll?: boolean
  swaps?: (Gift & { price: number })[]
  ticksFirstSwap?: boolean

  /** Of a period discount or pre-sale, by spec id, and the percentage of the plain prices that they are. */
  prices: Record<number, number>
  percent?: number
  /** When a period discount holds. */
  window?: Timed
  /** Of a pre-sale, with the time in which the balance is paid. */
  deposit?: Timed & { amount: number; countsFor: number }
  ships?: { on?: number; withinDays?: number }

  role?: 'new' | 'old'
  /** The names of the levels that it is for; none: all. */
  levels?: string[]
  /** In how many orders one user may take part. */
  timesEach?: number
  /** The users who did so once before the orders of this world. */
  joinedBefore?: number[]
}

export const promotions = memory((): Promotion[] => [])

export function findPromotion(place: Place, promotionId: number): Promotion {
  const found = promotions(place).find(({ id }) => id === promotionId)
  if (!found) throw new Refusal(404, '活动不存在')
  return found
}

/** The latest promotion of a goods in a shop, in any state. */
export const promotionOf = (place: Place, goodsId: number, shopId?: number) =>
  promotions(place).findLast(({ id, goodsIds }) => goodsIds.includes(goodsId) && takesPart(place, shopId, id))

/** What keeps a user out of a promotion. */
export function limitsOf(shopper: Shopper, { id, role, levels, timesEach, joinedBefore }: Promotion) {
  const joined = ownOrders(shopper).filter(({ lines }) => lines.some(({ notes }) => notes.promotionId === id))
  const times = joined.length + (joinedBefore?.includes(shopper.userId) ? 1 : 0)
  return {
    join_limit: timesEach !== undefined && times >= timesEach,
    role_limit: role !== undefined && (role === 'new') !== isNewUser(shopper),
    level_limit: levels !== undefined && !levels.includes(levelOf(shopper).name),
  }
}

/** The promotion that a user gets for a goods now, if any. */
export function promotionFor(shopper: Shopper, goodsId: number, shopId?: number): Promotion | undefined {
  const promotion = promotionOf(shopper, goodsId, shopId)
  if (!promotion || Object.values(limitsOf(shopper, promotion)).includes(true)) return
  const isOn = [promotion, promotion.window ?? promotion].every((timed) => stateOf(shopper, timed) === 1)
  return isOn ? promotion : undefined
}
