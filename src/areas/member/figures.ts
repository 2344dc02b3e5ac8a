import type { AccountCell } from '@/common/api/member/settings'
import { displayFilters } from '@/common/filters'
import { getSum } from '@/common/filters/money'
import { readPath } from '@/common/method'

/** A cell with the figure that it names. */
export interface FigureCell extends Omit<AccountCell, 'value'> {
  value?: unknown
}

/** For a company that hasn't chosen its own in `accountDataTab`. */
export const ACCOUNT_CELLS: AccountCell[] = [
  { label: '收益 (元)', value: 'profit', filter: 'getYuan' },
  { label: '订单数', value: 'count', filter: 'number' },
  { label: '订单额 (元)', value: 'amt_total', filter: 'getYuan' },
]

export const fillCells = (cells: readonly AccountCell[], figures: unknown): FigureCell[] =>
  cells.map((cell) => ({ ...cell, value: readPath(figures, cell.value ?? '') }))

/** Amounts are sums here. */
const filterOf = (name: string) => (name === 'getYuan' ? getSum : displayFilters[name])

/** A figure that is missing reads 0. */
export function figureText({ value, filter = '' }: FigureCell): string {
  const figure = typeof value === 'number' || typeof value === 'string' ? value : 0
  return String(filterOf(filter)?.(figure) ?? figure)
}
