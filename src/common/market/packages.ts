import type { MarketReduction } from '../api/market'
import { dearestFirst, type MeasuredLine, measure, priceOf, type Standing } from './tiers'
import { piecesOf, unitSize } from './units'

/** A package takes single pieces, also out of a box. */
const asPieces = (line: MeasuredLine): MeasuredLine => ({
  ...line,
  num: piecesOf(line),
  spec: { price: priceOf(line) / unitSize(line) },
  buy_unit: null,
})

/** What the `count` dearest pieces cost; with 0, all of them. */
function worthOf(lines: readonly MeasuredLine[], count: number): number {
  let left = count || Number.POSITIVE_INFINITY
  let worth = 0
  for (const line of dearestFirst(lines.map(asPieces))) {
    const taken = Math.min(line.num ?? 0, left)
    worth += taken * priceOf(line)
    left -= taken
  }
  return worth
}

/** Steps down to the highest package that costs no more than its pieces do by themselves. */
export function checkWorth(lines: readonly MeasuredLine[], standing: Standing): Standing {
  if (standing.index < 0 || standing.sum <= 0) return standing
  const index = standing.tiers
    .slice(0, standing.index + 1)
    .map(({ threshold, discount = 0 }) => worthOf(lines, threshold) >= discount)
    .lastIndexOf(true)
  return index < 0 ? { ...standing, index: 0, state: 0 } : { ...standing, index, state: 1 }
}

/** Where goods may not repeat, only the dearest piece of each counts. */
export function checkRepeats(
  lines: readonly MeasuredLine[],
  standing: Standing,
  reduction?: MarketReduction | null,
): Standing {
  if (standing.state !== 1 || !reduction?.is_mix) return standing
  const singles = dearestFirst(lines.map(asPieces))
    .filter((line, at, all) => all.findIndex(({ goods_id }) => goods_id === line.goods_id) === at)
    .map((line) => ({ ...line, num: 1 }))
  const { index, state } = checkWorth(singles, measure(singles, standing.tiers, reduction.minus_type))
  return { ...standing, index, state: state === 1 ? 1 : 2 }
}
