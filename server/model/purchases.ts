import { findPerson } from '../people'
import type { Place } from '../world'
import { sum } from './amounts'
import { beginningOf, now } from './clock'
import type { Goods, Limit, Spec } from './goods'
import { isUnderWay, type Order, type OrderItem, orders } from './orders'

// What has been bought, as the orders tell it.

declare module './orders' {
  interface LineNotes {
    /** The activity at whose price it was bought. */
    activityId?: number
    /** The promotion that it took part in. */
    promotionId?: number
  }
}

/** A place as one user sees it; 0 is a visitor. */
export type Shopper = Place & { userId: number }

/** The orders that have not come to nothing. */
export const standingOrders = (place: Place) =>
  orders(place).filter((order) => isUnderWay(order) || order.state === 'completed')

export const ownOrders = (shopper: Shopper) =>
  standingOrders(shopper).filter(({ buyerId }) => buyerId === shopper.userId)

export const countPieces = (within: readonly Order[], counts: (line: OrderItem) => boolean) =>
  sum(within.flatMap(({ lines }) => lines).filter(counts), ({ count, returned }) => count - returned)

export function salesOf(place: Place, goods: Goods): number {
  const paid = standingOrders(place).filter(({ state }) => state !== 'unpaid')
  return goods.soldBefore + countPieces(paid, ({ goodsId }) => goodsId === goods.id)
}

export const isNewUser = (shopper: Shopper) => ownOrders(shopper).length === 0

/** A dealer's level as an agent; anybody else's as a member. */
export function levelOf(shopper: Shopper): { level: number; name: string } {
  const { agent, info } = findPerson(shopper, shopper.userId) ?? {}
  return shopper.tenant.config.app?.purpose === 'dealer'
    ? { level: agent?.level ?? 0, name: agent?.level_name ?? '' }
    : { level: info?.vip_level ?? 0, name: info?.level_name ?? '' }
}

/** Why the user's level may not buy so many of a spec, if so. */
export function levelObstacle(shopper: Shopper, { levelRules }: Spec, count: number): string | undefined {
  if (!levelRules) return
  const rule = levelRules.find(({ level }) => level === levelOf(shopper).level)
  if (!rule) return '当前等级限制购买'
  const { num = 1, type, limit } = rule
  if (count < num) return `购买数量至少为${num}`
  if (type === 2 && count % num) return `购买数量倍数为${num}`
  if (limit && count > limit) return `单次最多可购买${limit}件`
}

const PERIODS = { daily: 'day', weekily: 'week', monthly: 'month' } as const

/** How much of a limit the user has used in its period, and how much is left. */
export function usageOf(shopper: Shopper, limit: Limit, counts: (line: OrderItem) => boolean) {
  const since = limit.period === 'permanent' ? 0 : beginningOf(PERIODS[limit.period], now(shopper))
  const bought = countPieces(
    ownOrders(shopper).filter(({ placedTime }) => placedTime >= since),
    counts,
  )
  return { ...limit, bought, left: Math.max(0, limit.count - bought) }
}

export type Usage = ReturnType<typeof usageOf>

/** Of the goods' own limit, if it has one. */
export function goodsUsage(shopper: Shopper, { id, limit }: Goods): Usage | undefined {
  return (
    limit && usageOf(shopper, limit, ({ goodsId }) => [id, ...(limit.sharedWith ?? [])].includes(goodsId))
  )
}
