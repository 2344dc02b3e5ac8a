import type {
  GiftEntry,
  MarketActivity,
  MarketConfig,
  MarketReduction,
  MarketType,
  MinusType,
} from '../api/market'
import { timeInRange } from '../filters/time'
import { sum } from '../method/number'
import { type CountedLine, piecesOf } from './units'

export interface MarketTier {
  /** Fen or pieces, by the `minus_type`. */
  threshold: number
  /** Of a discount the tenths paid (8.5); else fen. */
  discount?: number
  /** The gifts. */
  list?: GiftEntry[]
}

/** As much of a line as counts towards a threshold. */
export interface MeasuredLine extends CountedLine {
  goods_id?: number
  spec?: { price?: number }
}

const TIERED: (MarketType | undefined)[] = ['discount', 'rebate', 'present', 'package', 'present_gap']

export const isTiered = ({ market_type }: Pick<MarketActivity, 'market_type'>) => TIERED.includes(market_type)

/** What keeps the user out of a promotion, if anything: they have used it up, or it is for others. */
export function exclusionOf({
  join_limit,
  role_limit,
  level_limit,
}: Pick<MarketActivity, 'join_limit' | 'role_limit' | 'level_limit'>) {
  if (join_limit) return 'usedUp'
  return role_limit || level_limit ? 'audience' : undefined
}

export const isShutOut = (limits: Parameters<typeof exclusionOf>[0]) => exclusionOf(limits) !== undefined

/** The running promotion of this type, if it is for the user. */
export const runningMarket = (
  { common_market: market }: { common_market?: MarketActivity | null },
  type: 'period_discount' | 'pre_sell',
) => (market?.market_type === type && market.market_state === 1 && !isShutOut(market) ? market : undefined)

/** Whether the window of a period discount is open now. */
export function isInWindow(config?: MarketConfig | null): boolean {
  const { trepeat_begin: begin, trepeat_end: end } = config ?? {}
  return !!begin && !!end && timeInRange([begin * 1000, end * 1000])
}

/** The tiers, the lowest first. */
export function getOffRateMapToArr(
  given: Pick<MarketActivity, 'market_type'> & Pick<MarketReduction, 'off_rate_map' | 'present_map'>,
): MarketTier[] {
  const { market_type: type } = given
  if (type === 'present') return toTiers(given.present_map, (list) => ({ list: list ?? [] }))
  if (!isTiered(given) && type !== 'period_discount') return []
  const scale = type === 'discount' || type === 'period_discount' ? 10 : 1
  return toTiers(given.off_rate_map, (value) => ({
    discount: Number(((Number(value) || 0) / scale).toPrecision(12)),
  }))
}

function toTiers<T>(map: Record<string, T> | null | undefined, reward: (value: T) => Partial<MarketTier>) {
  return Object.entries(map ?? {})
    .map(([threshold, value]) => ({ threshold: Number(threshold), ...reward(value) }))
    .sort((one, other) => one.threshold - other.threshold)
}

export const tiersOf = ({ market_type, reduction }: MarketActivity) =>
  getOffRateMapToArr({ ...reduction, market_type })

export const priceOf = (line: MeasuredLine) => line.spec?.price ?? 0

export const dearestFirst = <T extends MeasuredLine>(lines: readonly T[]) =>
  [...lines].sort((one, other) => priceOf(other) - priceOf(one))

/** What the lines count for: fen or pieces. */
function getMarketSum(lines: readonly MeasuredLine[], minusType?: MinusType): number {
  if (minusType === 'AMT_DISCOUNT') return sum(lines, (line) => priceOf(line) * (line.num ?? 0))
  return minusType === 'NUM_DISCOUNT' ? sum(lines, piecesOf) : 0
}

/** The highest tier that the sum reaches; -1: none. */
const getTierIndex = (tiers: readonly MarketTier[], sum: number) =>
  tiers.filter(({ threshold }) => threshold <= sum).length - 1

/** How often a tier applies. */
export const getTimes = ({ threshold }: MarketTier, sum: number, reduction?: MarketReduction | null) =>
  reduction?.is_loop && threshold > 0 ? Math.max(1, Math.floor(sum / threshold)) : 1

/** How far some lines have come in a promotion. */
export interface Standing {
  tiers: MarketTier[]
  sum: number
  /** The tier reached; -1: none. */
  index: number
  /** 0 no tier reached, 1 one reached, 2 a package reached by count whose goods repeat. */
  state: 0 | 1 | 2
}

export function measure(
  lines: readonly MeasuredLine[],
  tiers: MarketTier[],
  minusType?: MinusType,
): Standing {
  const reached = getMarketSum(lines, minusType)
  const index = getTierIndex(tiers, reached)
  return { tiers, sum: reached, index, state: index < 0 ? 0 : 1 }
}

/** The tier reached, or the first one to reach. */
export const currentTier = ({ tiers, index }: Standing): MarketTier | undefined => tiers[Math.max(index, 0)]
