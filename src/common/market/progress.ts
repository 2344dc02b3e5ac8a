import type { LineMarket, MarketActivity, PresentEntry } from '../api/market'
import { marketFilter } from '../filters/market'
import { isSameId } from '../method/record'
import { checkRepeats, checkWorth } from './packages'
import {
  carryOver,
  giveFromStock,
  keepOneTick,
  matchGifts,
  stockOf,
  tickAvailable,
  toEntries,
} from './presents'
import {
  currentTier,
  exclusionOf,
  getOffRateMapToArr,
  getTimes,
  isShutOut,
  isTiered,
  type MarketTier,
  type MeasuredLine,
  measure,
  type Standing,
  tiersOf,
} from './tiers'
import {
  getArrayReductionTitle,
  getAudience,
  getProgressTips,
  getProgressTitle,
  promotionTerms,
} from './wording'

/** A promotion, for the ticked lines of a cart. */
export interface CartMarketState
  extends Pick<MarketActivity, 'present_all' | 'join_limit' | 'role_limit' | 'level_limit'> {
  state: Standing['state']
  reduction_title?: string
  /** What its header shows: the title, or why the user gets nothing. */
  errMsg?: string
  /** How often it applies. */
  times: number
  /** Of the tier reached, or of the first. */
  threshold: number
  /** The gifts or add-on goods, where the user gets any. */
  list: PresentEntry[] | null
  /** The stock of the gifts, or the most add-on pieces that may be taken. */
  present_all_num: number
}

/** By `market_id`. */
export type CartMarketStates = Record<number, CartMarketState | null | undefined>

export interface MarketProgress {
  state: Standing['state']
  reduction_title: string
  tips: string
}

type MarketLine = MeasuredLine & { _market?: LineMarket }

interface MarketState extends Pick<CartMarketState, 'state' | 'times'> {
  title?: string
  /** None where nothing was measured. */
  tier?: MarketTier
}

function getMarketState(allLines: readonly MarketLine[], activity: MarketActivity): MarketState {
  const { market_id, market_type, reduction } = activity
  const lines = allLines.filter(({ _market }) => _market && isSameId(_market._id, market_id))
  const counted = measure(lines, tiersOf(activity), reduction?.minus_type)
  const isPackage = market_type === 'package'
  const standing = isPackage ? checkRepeats(lines, checkWorth(lines, counted), reduction) : counted
  const tier = currentTier(standing)
  if (!tier) return { state: 0, times: 0, title: lines[0]?._market?._reduction_title }
  if (counted.sum <= 0) return { state: counted.state, times: 0 }

  const { state, index, sum } = standing
  const applies = state !== 0 && index >= 0 && isTiered(activity)
  const times = isPackage ? 1 : getTimes(tier, sum, reduction)
  return {
    state,
    tier,
    times: applies ? times : 0,
    title: getProgressTitle(promotionTerms(activity), standing),
  }
}

type Presents = Pick<CartMarketState, 'list' | 'present_all_num'>

function getPresents(activity: MarketActivity, { state, tier, times }: MarketState): Presents {
  const { market_type, reduction } = activity
  const isEarned = state !== 0 && !isShutOut(activity)
  if (isEarned && market_type === 'present') {
    const candidates = tier && activity.present_goods_map?.[tier.threshold]
    const list = toEntries(matchGifts(candidates, tier?.list ?? [], times, ({ price }) => price))
    giveFromStock(list)
    return { list, present_all_num: stockOf(list) }
  }
  if (isEarned && market_type === 'present_gap') {
    const swaps = (tier && reduction?.swap_goods?.map((swap) => ({ ...swap, num: swap.num ?? 1 }))) ?? []
    const list = toEntries(matchGifts(activity.swap_goods, swaps, times, (_, { spec }) => spec.swap_price))
    return { list, present_all_num: swaps[0] ? swaps[0].num * times : 1 }
  }
  return { list: null, present_all_num: 0 }
}

function getObstacle(activity: MarketActivity, { state }: MarketState, { present_all_num }: Presents) {
  if (exclusionOf(activity) === 'usedUp') return '已超过参与次数，本次将不参与优惠'
  const audience = getAudience(activity)
  if (audience) return `此${marketFilter(activity.market_type)}活动仅限${audience}参与哦`
  if (activity.market_type === 'present' && state !== 0 && !present_all_num) return '赠品已送完，下次早点哦'
}

function toCartState(
  lines: readonly MarketLine[],
  activity: MarketActivity,
  before?: CartMarketState | null,
) {
  const { market_type, auto_select, present_all, join_limit, role_limit, level_limit } = activity
  const found = getMarketState(lines, activity)
  const presents = getPresents(activity, found)
  const entries = presents.list ?? []
  const isGift = market_type === 'present'
  const isAll = Boolean(present_all)
  if (isGift || auto_select) tickAvailable(entries, isAll)
  carryOver(entries, before?.list, presents.present_all_num)
  if (isGift) giveFromStock(entries)
  if (!isAll) keepOneTick(entries, before?.list)
  // The gift that was chosen may be sold out or of another tier, and one that was sold out may be back.
  if (isGift && (isAll || !entries.some(({ _check }) => _check))) tickAvailable(entries, isAll)
  return {
    ...presents,
    join_limit,
    role_limit,
    level_limit,
    present_all: found.tier && present_all,
    state: found.state,
    times: found.times,
    threshold: found.tier?.threshold ?? 0,
    reduction_title: found.title,
    errMsg: getObstacle(activity, found, presents) ?? found.title,
  }
}

/** The state of each promotion among the lines. The gifts chosen in the states from `before` stay chosen. */
export function getCartMarketObj(
  lines: readonly MarketLine[],
  activities: readonly MarketActivity[],
  before?: CartMarketStates | null,
): CartMarketStates {
  const states: CartMarketStates = {}
  for (const activity of activities) {
    const { market_id: id } = activity
    if (id !== undefined) states[id] = toCartState(lines, activity, before?.[id])
  }
  return states
}

/** A period discount is told as one tier that everybody has reached. */
function shownTiers(activity: MarketActivity): MarketTier[] {
  const { market_type, threshold } = activity
  if (market_type !== 'period_discount') return tiersOf(activity)
  return getOffRateMapToArr({ market_type, off_rate_map: { 0: threshold?.discount ?? 0 } })
}

/** The whole rule as anybody is told it: it names its audience also to those who belong to it. */
export function getMarketTitle(activity: MarketActivity, hasMoreSpec = false): string {
  const audience = { role_limit: true, level_limit: true }
  return getArrayReductionTitle({
    ...promotionTerms(activity),
    ...audience,
    hasMoreSpec,
    arr: shownTiers(activity),
  })
}

/** How far the chosen lines of one promotion have come. */
export function getCommonMarketDetail(
  lines: readonly MeasuredLine[],
  activity: MarketActivity,
): MarketProgress {
  const { market_type, market_state, reduction } = activity
  // Before its start and after its end nobody gets anything.
  const isIdle = isTiered(activity) && (market_state === 0 || market_state === 2)
  const counted = measure(lines, shownTiers(activity), reduction?.minus_type)
  const standing = checkRepeats(
    lines,
    market_type === 'package' ? checkWorth(lines, counted) : counted,
    reduction,
  )
  return {
    state: standing.state,
    reduction_title: getMarketTitle(activity),
    tips: isIdle || isShutOut(activity) ? '' : getProgressTips(promotionTerms(activity), standing),
  }
}
