import type { CheckoutLine, Unsupported } from '@/common/api/cart'
import type { OrderBodyItem, OrderPreview, PreviewedLine } from '@/common/api/checkout'
import type { PresentEntry } from '@/common/api/market'
import { piecesOf } from '@/common/market'
import { sum } from '@/common/method/number'
import { isGiven, isSameId } from '@/common/method/record'

type Lines = readonly CheckoutLine[]

/** The gifts or add-on goods that a line offers, ticked or not. */
const giftsOf = (line: CheckoutLine) => line._common_market?._present?.list ?? []

export const isPresentLine = (line: CheckoutLine) => !!line.is_present && !!line.market_type

const isSupported = ({ _disabled }: CheckoutLine | PresentEntry) => !_disabled

function toItem({ shop_id, goods_id, num = 0, remark, spec, buy_unit }: CheckoutLine | PresentEntry) {
  const unit_id = buy_unit?.unit_id || undefined
  return { shop_id, goods_id, spec_id: spec.spec_id, num, remark, ...(unit_id && { unit_id }) }
}

/** Each line, and behind it its ticked gifts. */
export function toItems(lines: Lines): OrderBodyItem[] {
  return lines.flatMap((line) => {
    const market_id = line._common_market?._present?.market_id
    const gifts = giftsOf(line).filter((gift) => gift._check)
    return [
      { ...toItem(line), ...(isPresentLine(line) && { is_present: true, market_id: line.market_id }) },
      ...gifts.map((gift) => ({
        ...toItem(gift),
        shop_id: line.shop_id,
        is_present: true,
        market_id,
      })),
    ]
  })
}

/** The lines that can be ordered, and their gifts. */
export function orderable(lines: Lines) {
  const goes = (gift: PresentEntry) => gift._check && !gift._disabled && !gift.spec._disabled
  return lines.filter(isSupported).flatMap((line) => [line, ...giftsOf(line).filter(goes)])
}

export const countPieces = (lines: Lines) => sum(orderable(lines), piecesOf)

/** What the rows add up to, which is what the server calls the amount of the goods. */
export const rowsAmount = (lines: Lines) => sum(orderable(lines), ({ spec, num = 0 }) => spec.price * num)

export const withGifts = (lines: Lines) => lines.flatMap((line) => [line, ...giftsOf(line)])

/** Without a unit, what the server names is refused in all units. */
const isAbout = (line: CheckoutLine | PresentEntry, { unit_id, ...one }: Unsupported) =>
  isSameId(one.goods_id, line.goods_id) &&
  isSameId(one.spec_id, line.spec.spec_id) &&
  isSameId(one.present_market_id || 0, line.market_id || 0) &&
  (!isGiven(unit_id) || isSameId(unit_id, line.buy_unit?.unit_id ?? 0))

/** Marks what the server won't sell, and clears the marks of all else. */
export function updateGoodsDisabled(lines: Lines, unsupported: readonly Unsupported[]) {
  for (const line of withGifts(lines)) line._disabled = unsupported.find((one) => isAbout(line, one)) ?? null
}

/** What to ask the buyer while something is marked. */
export function removalQuestion(lines: Lines) {
  const marked = withGifts(lines).filter((line) => !isSupported(line))
  if (!marked.length) return undefined
  const touchesGifts = marked.some((line) => line.is_present || ('_present' in line && line._present?.length))
  return `部分商品不支持下单，是否移除商品？${touchesGifts ? '关联的赠品同时也将移除' : ''}`
}

/** Unticks the marked gifts, and gives the lines that aren't marked. */
export function removeGoods(lines: Lines) {
  for (const gift of lines.flatMap(giftsOf)) if (gift._disabled) gift._check = false
  return lines.filter(isSupported)
}

const toCardItems = (items: NonNullable<PreviewedLine['cardItems']>) =>
  items.flatMap(({ image, name, spec_list }) =>
    (spec_list ?? []).flatMap(({ name: specName, price, num }) =>
      num ? { image, name, specName, price, num } : [],
    ),
  )

/** A list as long as the items that were sent has entries for the gifts too, which are no lines. */
function entriesOf(lines: Lines, list: readonly PreviewedLine[]) {
  const isLine = lines.flatMap((line) => toItems([line]).map((_, at) => at === 0))
  return list.length === isLine.length ? list.filter((_, at) => isLine[at]) : list
}

/** Writes on the lines what a preview tells of each. */
export function applyPreview(lines: Lines, { order_item_list }: OrderPreview) {
  const entries = entriesOf(lines, order_item_list ?? [])
  for (const [at, line] of lines.entries()) {
    const { orderItemSupportRemark, isMultiple, cardItems } = entries[at] ?? {}
    line.orderItemSupportRemark = orderItemSupportRemark ? 1 : 0
    line.isMultiple = isMultiple ? 1 : 0
    line.remark = (orderItemSupportRemark && line.remark) || ''
    if (cardItems?.length) line.cardItems = toCardItems(cardItems)
  }
}

export function tagOf(line: CheckoutLine) {
  if (isPresentLine(line)) return line.market_type === 'present_gap' ? '加价购' : '赠品'
  return line._common_market?.market_type === 'pre_sell' ? '预售' : ''
}

/** When a pre-sale line is sent out. */
export function deliveryTimeOf({ _common_market: market }: CheckoutLine) {
  const { deliver_type, deliver_time, _deliver_time, deliver_days, pay_tern } = market?.market_config ?? {}
  if (market?.market_type !== 'pre_sell' || !deliver_type) return ''
  if (deliver_type === 1 && deliver_time) return `发货时间：${_deliver_time ?? ''}`
  if (!deliver_days) return '发货时间：'
  return `发货时间：付${pay_tern === 2 ? '尾' : ''}款后${deliver_days}天${deliver_type === 2 ? '内' : '后'}`
}
