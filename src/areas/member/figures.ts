import type { AccountCell } from '@/common/api/member/settings'
import { displayFilters } from '@/common/filters'
import { getSum } from '@/common/filters/money'
import { readPath } from '@/common/method'

/** A cell with the figure that it names, as it is read. */
export type FigureCell = AccountCell

/** For a company that hasn't chosen its own in `accountDataTab`. */
export const ACCOUNT_CELLS: AccountCell[] = [
  { label: '收益 (元)', value: 'profit', filter: 'getYuan' },
  { label: '订单数', value: 'count', filter: 'number' },
  { label: '订单额 (元)', value: 'amt_total', filter: 'getYuan' },
]

/** Amounts are sums here. */
const filterOf = (name: string) => (name === 'getYuan' ? getSum : displayFilters[name])

function figureText(figures: object, { value, filter = '' }: AccountCell): string {
  const held = readPath(figures, value ?? '')
  const figure = typeof held === 'number' || typeof held === 'string' ? held : 0
  return String(filterOf(filter)?.(figure) ?? figure)
}

/** A figure that is missing reads 0. Where none have come, dashes stand for them all. */
export const fillCells = (cells: readonly AccountCell[], figures?: object | null): FigureCell[] =>
  cells.map((cell) => ({ ...cell, value: figures ? figureText(figures, cell) : '--' }))
