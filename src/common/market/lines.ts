import type { CartLine, CheckoutLine, LineSpec } from '../api/cart'
import type { LineMarket, MarketActivity } from '../api/market'
import { isSameId } from '../method/record'
import { exclusionOf, isInWindow, isShutOut, isTiered, tiersOf } from './tiers'
import { unitSize } from './units'
import { getArrayReductionTitle, promotionTerms } from './wording'

const isValid = ({ goods_state }: Pick<CartLine, 'goods_state'>) => goods_state === 1

export const getDisabledCartList = <T extends CartLine>(lines: readonly T[]) =>
  lines.filter((line) => !isValid(line))

/** Writes only what differs, so that who watches the record is not woken for nothing. */
function update<T extends object>(record: T, fields: Partial<T>) {
  for (const key in fields) if (record[key] !== fields[key]) Object.assign(record, { [key]: fields[key] })
}

/** The line's own record where that says the same already. */
function keptMarket({ _market: held }: CartLine, wanted: LineMarket): LineMarket {
  return held && JSON.stringify(held) === JSON.stringify(wanted) ? held : wanted
}

/** Lays a promotion's price over the spec's own, or without one takes it off again. */
function overlay(spec: LineSpec | undefined, price?: number) {
  if (!spec) return
  const own = spec._market_origin_price ?? spec.price
  update(spec, { price: price ?? own, _market_origin_price: price === undefined ? undefined : own })
}

function isGrouped(activity: MarketActivity): boolean {
  const { market_state } = activity
  return (
    isTiered(activity) && (market_state === 0 || market_state === 1) && exclusionOf(activity) !== 'usedUp'
  )
}

function markGroup(lines: CartLine[]) {
  const [first] = lines
  if (!first?.common_market) return
  const activity = first.common_market
  const title = getArrayReductionTitle({ ...promotionTerms(activity), is_mix: 0, arr: tiersOf(activity) })
  const wanted: LineMarket = { _id: activity.market_id, _type: activity.market_type, _reduction_title: title }
  // It is announced, but counts for nothing yet.
  if (activity.market_state === 0) wanted._state = 0
  const _market = activity.reduction ? keptMarket(first, wanted) : undefined
  for (const line of lines) {
    const isFirst = line === first
    update(line, { _hasTitle: isFirst || undefined, _hasBorder: line === lines.at(-1), _market })
    update(line.common_market ?? {}, { reduction_title: isFirst ? title : _market?._reduction_title })
  }
}

/** Which promotion's price list holds for a line now, if any. */
function pricedBy(activity: MarketActivity): 'period_discount' | 'pre_sell' | undefined {
  const { market_id, market_state, market_type, market_config: config } = activity
  if (!market_id || market_state !== 1 || isShutOut(activity)) return
  if (market_type === 'pre_sell') return market_type
  const isOpen = !config?.trepeat_notice && isInWindow(config)
  return market_type === 'period_discount' && isOpen ? market_type : undefined
}

/** What one of the line's unit costs in a promotion with a price list. That gives the prices of single pieces. */
export function promotedPrice(
  activity: MarketActivity | null | undefined,
  line: Pick<CartLine, 'buy_unit'> & { spec?: Pick<LineSpec, 'spec_id'> },
): number | undefined {
  if (!activity || !pricedBy(activity)) return
  const price =
    activity.spec?.find(({ spec_id }) => isSameId(spec_id, line.spec?.spec_id))?.price ?? undefined
  return price && price * unitSize(line)
}

function markSingle(line: CartLine, activity: MarketActivity) {
  const type = pricedBy(activity)
  const price = promotedPrice(activity, line)
  overlay(line.spec, price)
  const wanted = { _id: activity.market_id, _type: type, _state: price === undefined ? 0 : 1 } as const
  const _market = type === 'period_discount' ? keptMarket(line, wanted) : undefined
  update(line, { _market, _hasTitle: undefined, _hasBorder: undefined })
}

/**
 * The valid lines, grouped and priced by their promotions. It writes onto the lines themselves, and a second run
 * over the same lines changes nothing.
 */
export function cartFilter<T extends CartLine>(allLines: readonly T[]): T[] {
  const lines = allLines.filter(isValid)
  const groups = new Map<number | undefined, CartLine[]>()
  for (const line of lines) {
    const { common_market: activity } = line
    if (!activity) continue
    if (isGrouped(activity)) groups.set(activity.market_id, [...(groups.get(activity.market_id) ?? []), line])
    else markSingle(line, activity)
  }
  for (const group of groups.values()) markGroup(group)
  return lines
}

/** A cart line or a gift as a line of the checkout, at its own price. */
export function cartGoodsFilter(
  line: Partial<CartLine> & Pick<CartLine, 'goods_id' | 'num'>,
  withMarket = false,
): CheckoutLine {
  const { buy_unit, common_market: activity } = line
  const spec = line.spec ?? { spec_id: line.spec_id ?? 0, price: 0 }
  return {
    shop_id: line.shop_id,
    goods_id: line.goods_id,
    spec_id: spec.spec_id,
    num: line.num,
    goods_name: line.goods_name,
    goods_state: line.goods_state,
    id_required: line.id_required,
    is_combined: line.is_combined,
    payments: line.payments,
    supplier_name: line.supplier_name,
    spec: { ...spec, price: spec._market_origin_price ?? spec.price },
    ...(buy_unit && { buy_unit }),
    ...(withMarket && activity ? { _common_market: activity, _market: { _id: activity.market_id } } : {}),
  }
}
