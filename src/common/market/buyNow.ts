/*
 * Decides what a promotion adds when one line goes straight to the checkout.
 * goodsCommonMarketFilter sends a tiered activity that isn't shut out through getPresentBlock,
 * which measures the line alone and, with a tier reached, lists gifts or add-on goods. The result
 * is a shallow copy of the activity, or null when no promotion goes along.
 */
import type { CheckoutLine } from '../api/cart'
import type { MarketActivity, PresentBlock } from '../api/market'
import { giveFromStock, matchGifts, offerAt, stockOf, tickAvailable, toEntries } from './presents'
import { getTimes, isShutOut, isTiered, type MeasuredLine, measure, tiersOf } from './tiers'
import { getProgressTitle } from './wording'

function getPresentBlock(line: MeasuredLine, activity: MarketActivity): PresentBlock | undefined {
  const { market_id, market_type, present_all, reduction } = activity
  const standing = measure([line], tiersOf(activity), reduction?.minus_type)
  const tier = standing.tiers[standing.index]
  if (!tier || standing.sum <= 0) return
  const times = getTimes(tier, standing.sum, reduction)

  if (market_type === 'present') {
    const gifts = matchGifts(activity._present_goods, tier.list ?? [], times, () => 0)
    const list = toEntries(gifts, { market_id })
    giveFromStock(list)
    tickAvailable(list, Boolean(present_all))
    // present_all_num carries the stock of the gifts here, but the number of times the tier
    // applies in the block for add-on goods.
    return { market_id, present_all, present_all_num: stockOf(gifts), list }
  }
  if (market_type === 'present_gap') {
    const swaps = (activity._swap_goods ?? []).map((goods) => offerAt(goods, goods.spec.swap_price))
    const list = toEntries(swaps, { market_id })
    if (activity.auto_select) tickAvailable(list, false)
    // This has to follow the ticking, since only ticked entries get the quantity.
    for (const entry of list) if (entry._check) entry.num = times
    const reduction_title = getProgressTitle({ ...reduction, market_type }, standing)
    return { market_id, present_all, present_all_num: times, list, reduction_title }
  }
}

/** The promotion that a line bought at once takes into the checkout, with the gifts that it earns. */
export function goodsCommonMarketFilter(
  line: MeasuredLine & { common_market?: MarketActivity | null },
): NonNullable<CheckoutLine['_common_market']> | null {
  const { common_market: activity } = line
  if (!activity) return null
  if (isTiered(activity)) {
    const _present = isShutOut(activity) ? undefined : getPresentBlock(line, activity)
    // Spreading undefined adds no key, so without a block the copy has no _present at all, rather
    // than one set to undefined.
    return { ...activity, ...(_present && { _present }) }
  }
  const { market_type, market_config } = activity
  const applies =
    market_type === 'pre_sell' || (market_type === 'period_discount' && market_config?._state === 1)
  return applies ? { ...activity } : null
}
