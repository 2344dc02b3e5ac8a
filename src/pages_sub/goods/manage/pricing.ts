import type { PricedSpec, PricingMode, SpecChange } from '@/common/api/shelf'
import { getFen, getYuan } from '@/common/filters/money'
import { testMoney, testNumber } from '@/common/method/tests'

/** A spec with its price in yuan and its stock, as they are typed. */
export interface PricedRow extends PricedSpec {
  _price: string
  _nStock: string
}

export const toRow = (spec: PricedSpec, mode: PricingMode): PricedRow => ({
  ...spec,
  _price: getYuan(mode === 'modify' ? spec.price : spec.suggestPrice),
  _nStock: mode === 'modify' ? String(spec.nAvailable ?? '') : '',
})

export const priceWithProfit = ({ suggestPrice }: PricedSpec, profit: string) =>
  getYuan(Math.round(Number(suggestPrice ?? 0) + Number(getFen(profit))))

type Check = [isWrong: (row: PricedRow) => boolean, message: string]

const PRICE_CHECKS: Check[] = [
  [({ _price }) => !_price, '请填写售价'],
  [({ _price }) => !testMoney(_price), '价格不正确'],
]
const STOCK_CHECKS: Check[] = [
  [({ _nStock }) => !_nStock, '请填写库存'],
  [({ _nStock }) => Number(_nStock) < 0, '库存数量不允许为负数'],
  [({ _nStock }) => !testNumber(_nStock), '库存不正确'],
]

export const findMistake = (rows: PricedRow[], hasStock: boolean) =>
  [...PRICE_CHECKS, ...(hasStock ? STOCK_CHECKS : [])].find(([isWrong]) => rows.some(isWrong))?.[1]

export function toChange({ specId, _price, _nStock, nAvailable }: PricedRow, mode: PricingMode): SpecChange {
  const nStock = Number(_nStock) - (mode === 'modify' ? (nAvailable ?? 0) : 0)
  return { specId, price: getFen(_price), ...(nStock ? { nStock } : {}) }
}
