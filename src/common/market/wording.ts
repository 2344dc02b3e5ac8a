/*
 * Builds the Chinese texts that tell a promotion's rule and how far the user has come in it.
 * `promotionTerms` flattens an activity into terms, `getTierTitle` words one tier from them, and
 * the exported titles add the restriction, the audience or the gap. `getArrayReductionTitle` tells
 * all the tiers it is given, while the two progress texts tell just the one from `currentTier`. An
 * empty string means that there is nothing to say, and `between` passes it on, so that no prefix
 * or suffix is left standing alone.
 */
import type { MarketActivity, MarketConfig, MarketReduction, MinusType } from '../api/market'
import { getMarketIdentityLimit, marketFilter } from '../filters/market'
import { getYuan } from '../filters/money'
import { timeFilter } from '../filters/time'
import { currentTier, exclusionOf, type MarketTier, type Standing } from './tiers'

type Audience = Pick<MarketActivity, 'role_limit' | 'level_limit' | 'role_type' | 'level_name'>

/** What the texts of a promotion are made from. */
export interface PromotionTerms
  extends Audience,
    Pick<MarketActivity, 'market_type' | 'market_config'>,
    Pick<MarketReduction, 'minus_type' | 'is_loop' | 'max_limit' | 'is_mix'> {
  /** The price or rate of a period discount is the lowest of several. */
  hasMoreSpec?: boolean
}

/**
 * `reduction` is spread last, so its fields win over those of the same name in the activity.
 */
export const promotionTerms = (activity: MarketActivity): PromotionTerms => ({
  ...activity,
  ...activity.reduction,
})

/** Whom the promotion is for, where the user is outside of that; else empty. */
export function getAudience({ role_limit, level_limit, role_type, level_name }: Audience): string {
  // A limit counts only with something to name: a new or old role, or at least one level.
  const isOutside =
    (role_limit && (role_type === 'new' || role_type === 'old')) || (level_limit && level_name?.length)
  return isOutside ? getMarketIdentityLimit(role_type, level_name) : ''
}

/** Said of promotions that the user has used up; empty where there are none. */
export function usedUpNotice(activities: readonly (MarketActivity | null | undefined)[]): string {
  const usedUp = activities.flatMap((activity) =>
    activity && exclusionOf(activity) === 'usedUp' ? marketFilter(activity.market_type) : [],
  )
  return between('已超过', [...new Set(usedUp)].join('、'), '活动参与次数，本次不享受活动')
}

/** `text` between two others; empty where it is. */
const between = (before: string, text: string, after = '') => text && before + text + after

/**
 * Any other `minus_type` gives an empty text, and with it the caller's "满", "还差" or "再买" goes too.
 */
function quantity(value: number, minusType?: MinusType): string {
  if (minusType === 'AMT_DISCOUNT') return `${getYuan(value)}元`
  return minusType === 'NUM_DISCOUNT' ? `${value}件` : ''
}

const packageOffer = ({ discount, threshold }: MarketTier) => `${getYuan(discount)}元任选${threshold}件`

const periodOffer = ({ discount }: MarketTier, config?: MarketConfig | null) =>
  config?.period === 2 ? `${getYuan(config.min_price)}元` : `${discount}折`

const announcement = (config?: MarketConfig | null) =>
  config?.trepeat_notice ? ` ${timeFilter(config.trepeat_begin, 'yyyy-MM-dd HH:mm:ss')} 开始` : ''

function getTierTitle(terms: PromotionTerms, tier: MarketTier): string {
  const { market_type, market_config: config } = terms
  const condition = between('满', quantity(tier.threshold, terms.minus_type))
  // All six are worded before one is picked, so each must cope with a tier that has no `discount`.
  // A looping discount of 8.5 from 3 pieces reads "每满3件打8.5折".
  const wordings: Record<string, string | undefined> = {
    discount: `${condition}打${tier.discount}折`,
    rebate: `${condition}减${getYuan(tier.discount)}元`,
    present: `${condition}送赠品`,
    package: packageOffer(tier),
    period_discount: periodOffer(tier, config) + (terms.hasMoreSpec ? '起' : '') + announcement(config),
    present_gap: `${condition}享优惠换购`,
  }
  return between(terms.is_loop ? '每' : '', wordings[market_type ?? ''] ?? '')
}

const ending = (terms: PromotionTerms) =>
  between('，仅限', getAudience(terms), '参与') + (terms.market_type === 'present' ? '，赠完即止' : '')

function restriction({ market_type, max_limit, is_mix }: PromotionTerms): string {
  if (market_type === 'rebate' && max_limit) return `，上限${getYuan(max_limit)}元`
  return market_type === 'package' && is_mix ? '，所选商品不可重复哦~' : ''
}

/** The whole rule, with all its tiers `arr`. */
export function getArrayReductionTitle({
  arr,
  ...terms
}: PromotionTerms & { arr?: readonly MarketTier[] }): string {
  // Without tiers, the restriction and the audience are left out too.
  if (!arr?.length) return ''
  return arr.map((tier) => getTierTitle(terms, tier)).join('，') + restriction(terms) + ending(terms)
}

/** What the cart says above a promotion's lines. */
export function getProgressTitle(terms: PromotionTerms, standing: Standing): string {
  const tier = currentTier(standing)
  if (!tier) return ''
  const { state, index, sum } = standing
  if (terms.market_type === 'package') {
    if (state === 2) return packageOffer(tier) + (terms.is_mix ? '，所选商品不可重复哦' : '')
    // An index of 0 or more with state 0 comes from `checkWorth`: enough pieces, but cheaper by
    // themselves.
    if (index >= 0) return state ? `已享${packageOffer(tier)}` : '无需参与活动更优惠'
  }
  // Without the config, a period discount is told by its rate, and no start time is added.
  const title = getTierTitle({ ...terms, market_config: null }, tier)
  // Used only in state 0, where the sum is below the first tier's threshold: 3 of 5 pieces give
  // "，还差2件".
  const gap = between('，还差', quantity(tier.threshold - sum, terms.minus_type))
  return (state ? `已满足${title}` : title + gap) + ending(terms)
}

/** What a promotion's own page says of the ticked lines. */
export function getProgressTips(terms: PromotionTerms, standing: Standing): string {
  const tier = currentTier(standing)
  if (!tier) return ''
  const { state, index, sum } = standing
  const { market_type, market_config: config } = terms
  if (market_type === 'package') {
    if (state === 2) return ''
    if (index >= 0) return state ? `已满足【${packageOffer(tier)}】` : '无需参加活动更优惠'
  }
  // With a start or a notice set, the offer and its start are told whatever the standing is.
  if (market_type === 'period_discount' && (config?.trepeat_notice || config?.trepeat_begin))
    return `${periodOffer(tier, config)}起${announcement(config)}`
  const lead = state
    ? '已满足'
    : between('再买', quantity(tier.threshold - sum, terms.minus_type), '，下单立享')
  return `${lead}【${getTierTitle(terms, tier)}】`
}
