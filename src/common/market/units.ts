import type { Id } from '../api'
import type { BuyUnit } from '../api/cart'

// A line counts in the unit that it is bought in: "num" boxes of so many pieces. Stock, limits and thresholds
// count pieces, and a promotion's price is that of one.
//
// What a piece is called stands in `convert_unit` of a goods' `goods_packages` and of an order line's
// `sale_unit_list`, and in `specNumName` of a scanned code. `unit` and `unit_name` beside them name the box.

export interface CountedLine {
  num?: number
  /** None: single pieces. */
  buy_unit?: BuyUnit | null
}

export const unitSize = ({ buy_unit }: CountedLine) => buy_unit?.unit_num || 1

/** The single pieces of a line. */
export const piecesOf = (line: CountedLine) => (line.num ?? 0) * unitSize(line)

/** Tells a line from the others of its cart: the same spec may lie there loose and by the box. */
export const choiceKey = (specId: Id | undefined, unit?: { unit_id?: Id } | null) =>
  unit?.unit_id ? `${specId}/${unit.unit_id}` : String(specId)
