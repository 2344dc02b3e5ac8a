import { shareOut, sum } from '../../model/amounts'
import { findSpec } from '../../model/goods'
import type { Promotion, Tier } from '../../model/promotions'
import type { Shopper } from '../../model/purchases'
import { levelPrice } from '../../model/usualPrice'
import { amountOf, findWayObstacle, type Line, type Shelves, takeFromShop } from './lines'
import type { Item, OrderRequest } from './request'

/** A promotion whose tier the order reaches. */
export interface Reward {
  promotion: Promotion
  tier: Tier
  times: number
  /** What it takes off. */
  off: number
}

/** The dearest pieces go into the package, of the highest tier that is cheaper than they are. */
function packageSaving(shopper: Shopper, { tiers, distinct }: Promotion, lines: Line[]): number {
  const dearest = lines.filter(({ bought }) => bought).sort((a, b) => b.price - a.price)
  const isFirstOfGoods = (line: Line) => dearest.find(({ goods }) => goods === line.goods) === line
  const prices = distinct
    ? dearest.filter(isFirstOfGoods).map(({ price }) => price)
    : dearest.flatMap(({ price, bought }) => Array<number>(bought).fill(price))
  const savings = tiers
    .filter(({ threshold }) => threshold <= prices.length)
    .map(
      ({ threshold, value }) =>
        sum(prices.slice(0, threshold), (price) => price) - levelPrice(shopper, value),
    )
  return savings.findLast((saving) => saving >= 0) ?? 0
}

function findReward(shopper: Shopper, promotion: Promotion, lines: Line[]): Reward | undefined {
  const { type, measure, tiers, loops, cap } = promotion
  const amount = sum(lines, amountOf)
  const reached = measure === 'amount' ? amount : sum(lines, ({ bought }) => bought)
  const tier = tiers.findLast(({ threshold }) => threshold <= reached)
  if (!tier) return undefined
  const times = loops ? Math.floor(reached / tier.threshold) : 1
  const savings: Partial<Record<Promotion['type'], () => number>> = {
    rebate: () => Math.min(tier.value * times, cap || amount, amount),
    discount: () => amount - Math.round((amount * tier.value) / 100),
    package: () => packageSaving(shopper, promotion, lines),
  }
  return { promotion, tier, times, off: savings[type]?.() ?? 0 }
}

/** A deposit counts for more than it is. No screen pays a balance later, so the two are charged together. */
const depositBonus = ({ deposit }: Promotion, lines: Line[]) =>
  deposit ? (deposit.countsFor - deposit.amount) * sum(lines, ({ bought }) => bought) : 0

/** Works the tiers out, and shares what they take off among their lines. */
export function applyPromotions(shopper: Shopper, lines: Line[]): Reward[] {
  return [...new Set(lines.flatMap(({ promotion }) => promotion ?? []))].flatMap((promotion) => {
    const own = lines.filter((line) => line.promotion === promotion)
    const reward = findReward(shopper, promotion, own)
    const shares = shareOut(reward?.off ?? depositBonus(promotion, own), own.map(amountOf))
    for (const [at, line] of own.entries()) {
      line.off = shares[at] ?? 0
      // A line whose tier isn't reached hasn't taken part.
      if (promotion.tiers.length && !reward) line.promotion = undefined
    }
    return reward ?? []
  })
}

/** Prices a gift or add-on goods. `given` are the presents that stand before it in the order. */
export function toPresentLine(
  request: OrderRequest,
  item: Item,
  { rewards, given, shelves }: { rewards: Reward[]; given: Line[]; shelves: Shelves },
): Line {
  const { goods } = findSpec(request.call, item.specId)
  const { promotion, tier, times = 0 } = rewards.find((one) => one.promotion.id === item.presentOf) ?? {}
  const isIt = ({ specId }: { specId: number }) => specId === item.specId
  const swap = promotion?.swaps?.find(isIt)
  const offer = swap ?? tier?.gifts?.find(isIt)
  const line: Line = {
    item,
    goods,
    promotion,
    price: swap?.price ?? 0,
    pieces: 1,
    bought: item.num,
    fromCloud: 0,
    off: 0,
  }

  const before = given.filter((other) => other.promotion === promotion && !other.obstacle)
  const ofItsGoods = before.filter((other) => other.goods === goods)
  const checks: [hinders: boolean, why: string][] = [
    [!offer, '未满足活动条件'],
    [!promotion?.givesAll && ofItsGoods.length < before.length, '只能选择一种'],
    [sum([...ofItsGoods, line], ({ bought }) => bought) > (offer?.count ?? 0) * times, '超过可选数量'],
    [!goods.isOnSale, '商品已下架'],
  ]
  line.obstacle =
    checks.find(([hinders]) => hinders)?.[1] ??
    findWayObstacle(request, goods) ??
    takeFromShop(request, shelves, line)
  return line
}
