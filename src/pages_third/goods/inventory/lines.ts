import { enteredPieces } from '@/areas/inventory/booking'
import { isTooMuch, mostOf } from '@/areas/inventory/stockNow'
import type { SpecNumber } from '@/common/api/inventory'
import type { ShopGoods, ShopGoodsSpec } from '@/common/api/shelf'
import { numberFilter } from '@/common/filters/count'
import { sum } from '@/common/method/number'
import { isSameId } from '@/common/method/record'
import type { SheetMode } from './modes'

export interface SheetSpec extends ShopGoodsSpec {
  /** What was counted; in the other modes, what is to be moved. */
  _num: number
  _max?: number
}

/** The direction of a count's difference: a gain, a loss or none. */
type CountMark = 'in' | 'out' | ''

export interface SheetGoods extends ShopGoods {
  specs: SheetSpec[]
  /** These two are set when it is confirmed: its figure, and in a count its mark. */
  _cNum?: number
  _type?: CountMark
}

const MARKS = { in: '盘盈', out: '盘亏' }

export const toLine = (mode: SheetMode, goods: ShopGoods): SheetGoods => ({
  ...goods,
  specs: (goods.specs ?? []).map((spec) => ({
    ...spec,
    _num: mode.kind === 'count' ? Number(spec.totalStockNum) || 0 : 0,
    _max: mode.leaving ? mostOf(spec) : undefined,
  })),
})

export const isOutOfStock = (mode: SheetMode, goods: ShopGoods) => !!mode.leaving && !(goods.nAvailable > 0)

export const withScanned = (goods: SheetGoods, scanned?: SpecNumber | null): SheetGoods => ({
  ...goods,
  specs: goods.specs.map((spec) =>
    isSameId(spec.specId, scanned?.specId)
      ? { ...spec, _num: spec._num + (Number(scanned?.num) || 0) }
      : spec,
  ),
})

/**
 * What was counted stays. A spec that nobody has changed follows what was sold or came in meanwhile, and one that
 * was deleted goes.
 */
export function withStock(mode: SheetMode, goods: SheetGoods, now?: ShopGoods): SheetGoods {
  const specs = goods.specs.flatMap((spec) => {
    const today = now?.specs?.find(({ specId }) => isSameId(specId, spec.specId))
    if (!today) return now?.specs?.length ? [] : spec
    const _num = differenceOf(spec)._cNum ? spec._num : Number(today.totalStockNum) || 0
    return { ...spec, ...today, _num }
  })
  return confirmed(mode, { ...goods, ...now, specs })
}

/** Whether each spec differs from its stock by as much in both. */
export const isSameCount = (one: SheetGoods, other?: SheetGoods) =>
  JSON.stringify(one.specs.map(differenceOf)) === JSON.stringify(other?.specs.map(differenceOf))

export function differenceOf({ _num, totalStockNum }: SheetSpec): { _type: CountMark; _cNum: number } {
  const difference = _num - (totalStockNum ?? 0)
  return { _type: difference > 0 ? 'in' : difference < 0 ? 'out' : '', _cNum: Math.abs(difference) }
}

/** Why the numbers can't be confirmed. */
export function obstacleOf({ quantity }: SheetMode, goods: SheetGoods): string | undefined {
  if (isTooMuch(goods)) return `超出可${quantity}`
  if (quantity && goods.specs.some(({ _num }) => _num < 0)) return `${quantity}不能为负数`
}

/** A count adds up gains and losses alike, and takes the mark of the first spec. */
export function confirmed(mode: SheetMode, goods: SheetGoods): SheetGoods {
  if (mode.kind !== 'count') return { ...goods, _cNum: enteredPieces(goods) }
  const differences = goods.specs.map(differenceOf)
  return { ...goods, _cNum: sum(differences, ({ _cNum }) => _cNum), _type: differences[0]?._type ?? '' }
}

/** "盘盈：3", of a chosen goods or of a spec's difference. */
export function figureText(mode: SheetMode, { _type, _cNum }: Pick<SheetGoods, '_type' | '_cNum'>) {
  const figure = numberFilter(_cNum)
  return mode.kind === 'transfer' ? `调拨：-${figure}` : `${_type ? MARKS[_type] : mode.word}：${figure}`
}

/** What the chosen tab lists: those among the search's results, in their order, and of these categories. */
export function narrow(chosen: SheetGoods[], found?: SheetGoods[], catIds?: number[]): SheetGoods[] {
  const listed = found?.flatMap(({ goodsId }) => chosen.find((one) => isSameId(one.goodsId, goodsId)) ?? [])
  return (listed ?? chosen).filter(({ catId }) => !catIds || catIds.some((id) => isSameId(id, catId)))
}
