import type { MineConfig } from '@/common/api/home'
import type { AgentStockGoods, StockItem } from '@/common/api/warehouse'
import { sum } from '@/common/method/number'

/** What bounds a pick-up of a line. */
export interface LineLimit {
  canBuy: boolean
  /** The hint under the goods' name. */
  msg: string
  /** The lower bound of the number box. */
  min: number
  /** The least quantity of a line that is picked. */
  least: number
  step: number
  limit: number
}

export interface StockLine extends AgentStockGoods {
  _limit?: LineLimit
}

export const LIST_MODE = {
  browse: 0,
  shift: 1,
  shiftOrder: 2,
  pickUp: 3,
  pickUpOrder: 4,
  purchase: 5,
  purchaseOrder: 6,
} as const

export type ListMode = (typeof LIST_MODE)[keyof typeof LIST_MODE]

export const pictureOf = ({ spec_img }: StockLine) => spec_img?.[0]?.pic_thumb ?? ''
export const unchosen = (lines: AgentStockGoods[]): StockLine[] => lines.map((line) => ({ ...line, _num: 0 }))
export const chosenOf = (lines: StockLine[]) => lines.filter(({ _num = 0 }) => _num > 0)
export const countOf = (lines: StockLine[]) => sum(lines, ({ _num = 0 }) => _num)

export const toItems = (lines: StockLine[]): StockItem[] =>
  lines.map(({ goods_id, spec_id, _num = 0 }) => ({ goods_id, spec_id, num: _num }))

/** For a new quantity. Packaging that was chosen counts the pieces of the old one; what was typed doesn't. */
export const remarkFor = ({ _num = 0, remark }: StockLine, count: number, { order }: MineConfig) =>
  order?.assemblyMethods?.arr?.length && count !== _num ? '' : remark

/** The bounds of a line's number box. `remainder`: what a purchase still lacks; none: it has no threshold. */
export function boundsOf(line: StockLine, mode: ListMode, remainder?: number) {
  const stock = line.num ?? 0
  const rule = mode === LIST_MODE.pickUp ? line._limit : undefined
  const min = line.disabled ? stock : (rule?.min ?? 0)
  if (rule) return { min, max: Math.min(rule.limit, stock), step: rule.step }
  if (mode !== LIST_MODE.purchase) return { min, max: stock, step: 1 }
  return { min, max: remainder === undefined ? null : (line._num ?? 0) + remainder, step: 1 }
}
