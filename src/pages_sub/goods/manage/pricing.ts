/*
 * Converts specs into editable text rows and back into the changes for the server. `toRow` fills
 * the fields, `findFault` checks them, and `toChange` builds the request from them; `typedIn`
 * picks out what the user changed. Typed prices are in yuan, those of specs in fen.
 */
import type { PricedSpec, PricingMode, SpecChange } from '@/common/api/shelf'
import { getFen, getYuan } from '@/common/filters/money'
import { type Check, firstFault } from '@/common/method/checks'
import { testMoney, testNumber } from '@/common/method/tests'

/** A spec with its price in yuan and its stock, as they are typed. */
export interface PricedRow extends PricedSpec {
  _price: string
  _nStock: string
}

export type TypedRow = Pick<PricedRow, 'specId'> & Partial<Pick<PricedRow, '_price' | '_nStock'>>

/**
 * Only `modify` starts from the current price and stock; otherwise the suggested price is filled
 * in and the stock is left empty.
 */
export const toRow = (spec: PricedSpec, mode: PricingMode): PricedRow => ({
  ...spec,
  _price: getYuan(mode === 'modify' ? spec.price : spec.suggestPrice),
  _nStock: mode === 'modify' ? String(spec.nAvailable ?? '') : '',
})

/** Only what is typed over the loaded price and stock, as these may change meanwhile, or was put back since `sent`. */
export function typedIn(row: PricedRow, mode: PricingMode, sent?: TypedRow): TypedRow {
  const loaded = toRow(row, mode)
  // A field counts as typed if it differs from the loaded text or from the sent one. With "10"
  // loaded and "12" sent, a "10" put back is kept, as the server may already hold 12.
  const typed = (key: '_price' | '_nStock') =>
    [loaded, sent ?? loaded].every((before) => before[key] === row[key]) ? undefined : row[key]
  return { specId: row.specId, _price: typed('_price'), _nStock: typed('_nStock') }
}

export const priceWithProfit = ({ suggestPrice }: PricedSpec, profit: string) =>
  getYuan(Math.round(Number(suggestPrice ?? 0) + Number(getFen(profit))))

const priceChecks = (prices: string[]): Check[] => [
  [prices.every(Boolean), '请填写售价'],
  [prices.every(testMoney), '价格不正确'],
]
/**
 * The sign is checked before the format, so "-2" gets its own message.
 */
const stockChecks = (stocks: string[]): Check[] => [
  [stocks.every(Boolean), '请填写库存'],
  [!stocks.some((stock) => Number(stock) < 0), '库存数量不允许为负数'],
  [stocks.every(testNumber), '库存不正确'],
]

export const findFault = (rows: PricedRow[], hasStock: boolean) =>
  firstFault([
    ...priceChecks(rows.map(({ _price }) => _price)),
    ...(hasStock ? stockChecks(rows.map(({ _nStock }) => _nStock)) : []),
  ])

export function toChange({ specId, _price, _nStock, nAvailable }: PricedRow, mode: PricingMode): SpecChange {
  // When modifying, the stock is sent as a difference: 7 typed over 10 gives -3. An unchanged
  // stock gives 0 and is left out.
  const nStock = Number(_nStock) - (mode === 'modify' ? (nAvailable ?? 0) : 0)
  return { specId, price: getFen(_price), ...(nStock ? { nStock } : {}) }
}
