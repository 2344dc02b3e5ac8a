import type { CheckoutLine } from '@/common/api/cart'
import type { MarketType } from '@/common/api/market'
import { getCartMarketObj, isShutOut, piecesOf, unitSize } from '@/common/market'
import { isSameId } from '@/common/method/record'
import { deductionKey } from './summary'

const LOSSES: Partial<Record<MarketType, string>> = {
  present: '赠品数量减少',
  present_gap: '加价购商品数量减少',
  rebate: '满减金额减少',
  discount: '满折金额减少',
}

/** The lines without the pieces that the cloud stock gives. It counts those by spec, the lines in their units. */
function withoutDeducted(lines: readonly CheckoutLine[], deduction: Record<string, number>) {
  const left = { ...deduction }
  return lines.map((line) => {
    const key = deductionKey(line)
    const pieces = Math.min(piecesOf(line), left[key] ?? 0)
    left[key] = (left[key] ?? 0) - pieces
    return { ...line, num: line.num - pieces / unitSize(line) }
  })
}

/**
 * Pieces that come out of the dealer's cloud stock aren't bought, so the promotions that they counted toward
 * may give less. Gives the lines with only the presents that are still earned; nothing if nothing is lost.
 */
export function removePresent(lines: readonly CheckoutLine[], deduction: Record<string, number> = {}) {
  const promoted = lines.filter(({ _common_market: market }) => market && !isShutOut(market))
  const affected = promoted
    .filter((line) => deduction[deductionKey(line)])
    .flatMap(({ _common_market }) => _common_market ?? [])
  if (!affected.length) return undefined

  const before = getCartMarketObj(promoted, affected)
  const after = getCartMarketObj(withoutDeducted(promoted, deduction), affected)
  const kinds = new Set<MarketType>()

  function keepEarned(line: CheckoutLine, marketId: number, kind: MarketType) {
    const isIt = ({ spec_id }: { spec_id: number }) => isSameId(spec_id, line.spec.spec_id)
    const earned = after[marketId]?.list?.find(({ _specs }) => _specs.some(isIt))?.num ?? 0
    if (earned >= line.num) return [line]
    kinds.add(kind)
    // A remark that says how many pieces get what fits no longer.
    return earned ? [{ ...line, num: earned, remark: '' }] : []
  }

  const left = lines.flatMap((line) => {
    const { market_id: giftOf, market_type: giftKind } = line
    if (giftOf && giftKind && after[giftOf]) return keepEarned(line, giftOf, giftKind)
    const { market_id = 0, market_type } = line._common_market ?? {}
    const hasChanged = (['state', 'times', 'threshold'] as const).some(
      (field) => before[market_id]?.[field] !== after[market_id]?.[field],
    )
    if (hasChanged && (market_type === 'rebate' || market_type === 'discount')) kinds.add(market_type)
    return [line]
  })

  const [first, second] = kinds
  if (!first) return undefined
  return {
    lines: left,
    message: `部分数量优先抵扣云仓，${(!second && LOSSES[first]) || '营销活动的优惠减少'}`,
    losesMoney: kinds.has('rebate') || kinds.has('discount'),
    losesPresents: kinds.has('present') || kinds.has('present_gap'),
  }
}
