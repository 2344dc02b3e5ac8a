/*
 * Converts a spec's commission between its stored value and two text fields, one for a percentage
 * and one for an amount, and checks what was typed. Stored values are in hundredths, so 12.5
 * percent is 1250. `profitType` decides which field counts.
 */
import type { SpecRow } from '@/common/api/shelf/own'
import type { Check } from '@/common/method/checks'
import { testMoney } from '@/common/method/tests'
import { copyRow, hundredfold, yuanText } from './specRows'

export interface CommissionRow extends SpecRow {
  /** The ratio as typed, in percent. */
  profitValue0: string
  /** The amount as typed, in yuan. */
  profitValue1: string
}

/** By `profitType`. */
export const MODES = [
  { value: 0, name: '按比例', key: 'profitValue0', prompt: '请输入比例', unit: '%', maxlength: 5 },
  { value: 1, name: '按金额', key: 'profitValue1', prompt: '请输入金额', unit: '元', maxlength: 10 },
] as const

/**
 * Only the field of the current mode is filled; the other starts empty.
 */
export const toCommissionRow = (row: SpecRow): CommissionRow => ({
  ...copyRow(row),
  _price: yuanText(row.price),
  profitValue0: row.profitType === 0 ? yuanText(row.profitValue) : '',
  profitValue1: row.profitType === 1 ? yuanText(row.profitValue) : '',
})

/**
 * The text of the mode not in use is dropped here.
 */
export const toSpecRow = ({ profitValue0, profitValue1, ...row }: CommissionRow): SpecRow => ({
  ...row,
  profitValue: hundredfold(row.profitType === 0 ? profitValue0 : profitValue1),
})

export function commissionChecks(row: CommissionRow): Check[] {
  // Checked in hundredths, so 10,000 is 100 percent. The negated comparisons let NaN through,
  // which leaves it to the later format checks.
  const value = Number(toSpecRow(row).profitValue)
  if (row.profitType === 0)
    return [
      [row.profitValue0, '请填写分佣比例'],
      [!(value < 0), '佣金比例不能小于0'],
      [!(value > 10_000), '佣金比例不能大于100'],
      [Number.isInteger(value), '佣金比例最多两位小数'],
    ]
  return [
    [row.profitType === 1, '请选择分佣模式'],
    [row.profitValue1, '请填写分佣金额'],
    [!(value < 0), '佣金不能小于0'],
    [!(value > Number(row.price)), '佣金不能大于商品出售金额'],
    [testMoney(row.profitValue1), '佣金最多两位小数'],
  ]
}
