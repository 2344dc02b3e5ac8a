import { settledCount } from '@/areas/cart/settlement'
import type { CartLine, CartType, CheckoutLine, SpecTransform } from '@/common/api/cart'
import type { MarketActivity } from '@/common/api/market'
import { type CartMarketStates, cartGoodsFilter, unitSize } from '@/common/market'
import { isSameId } from '@/common/method/record'

export interface Promotions {
  states: CartMarketStates
  details: ReadonlyMap<number, MarketActivity>
}

/** Lines that can be paid together. */
export interface SettleGroup {
  name: string
  list: CartLine[]
}

/** The lines as the checkout takes them, a promotion's ticked gifts behind its first line. */
export function toCheckoutLines(lines: readonly CartLine[], { states, details }: Promotions, type: CartType) {
  return lines.flatMap((line, at): CheckoutLine[] => {
    const { _id: market_id, _type: market_type, _state } = line._market ?? {}
    const hasEnded = line.common_market?.market_state === 2
    if (_state === 0 || hasEnded) return [cartGoodsFilter(line)]
    const detail = market_id === undefined ? undefined : details.get(market_id)
    const offered = (market_id !== undefined && states[market_id]?.list) || []
    const common_market = detail ? { ...detail } : line.common_market
    // The checkout of a dealer's purchase works these out again, once cloud stock has been deducted.
    const isRechecked =
      offered.length > 0 || ['rebate', 'discount'].includes(common_market?.market_type ?? '')
    const own = cartGoodsFilter({ ...line, common_market }, type === 'purchase' && isRechecked)
    if (!offered.length) return [own]

    const isFirst = lines.findIndex(({ _market }) => _market?._id === market_id) === at
    const gifts = offered
      .filter(({ _check }) => isFirst && _check)
      .map((entry) => ({
        ...cartGoodsFilter(entry),
        // Given by the shop that sells the line, whose ever the goods is.
        shop_id: own.shop_id,
        is_present: true,
        market_type,
        market_id,
      }))
    return [{ ...own, _present: offered.map(({ spec }) => spec.spec_id) }, ...gifts]
  })
}

const markOf = ({ payments }: CartLine) => payments?.find((way) => ['globalStock', 'tonglian'].includes(way))

/** None where all lines may go on together. Their gifts go with them, however those are sold. */
export function toSettleGroups(lines: readonly CartLine[]): SettleGroup[] {
  const withMark = (mark?: string) => lines.filter((line) => markOf(line) === mark)
  const own = withMark(undefined)
  if (!own.length || own.length === lines.length) return []
  const suppliers = [...new Set(lines.flatMap((line) => markOf(line) ?? []))].map(withMark)
  return [
    ...suppliers.map((list) => ({ name: list[0]?.supplier_name ?? '', list })),
    { name: '自营商品', list: own },
  ]
}

/**
 * Ticks the lines that a transform names, and gives them in its quantities. It counts the pieces of a spec, so
 * where that lies in the cart in several units, those lines go as they were `chosen`.
 */
export function applyTransform<Line extends CartLine & { _check: boolean }>(
  lines: readonly Line[],
  transform: SpecTransform,
  chosen: readonly CartLine[],
): Line[] {
  return lines.flatMap((line) => {
    const specId = line.spec?.spec_id
    const isNamed = !!transform.specListForSettle?.some((entry) => isSameId(entry.specId, specId))
    const hasTwin = lines.some((other) => other !== line && other.spec?.spec_id === specId)
    line._check = isNamed && (!hasTwin || chosen.some(({ id }) => id === line.id))
    const num = hasTwin ? line.num : Math.floor(settledCount(transform, specId) / unitSize(line))
    return line._check && num > 0 ? { ...line, num } : []
  })
}
