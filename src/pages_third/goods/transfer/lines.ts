import { enteredPieces, movedItems } from '@/areas/inventory/booking'
import type { TransferObstacle, TransferRequest, TransferType } from '@/common/api/inventory'
import { isSameId } from '@/common/method/record'
import type { SheetGoods, SheetSpec } from '../inventory/lines'

/** One spec of a picked goods. */
export interface TransferLine {
  goods: SheetGoods
  spec: SheetSpec
  /** The number that it came with. At 0, as after deleting, the line is hidden. */
  num: number
  mark?: TransferObstacle
}

export const TYPE_TEXTS: Record<TransferType, string> = { out: '调拨出库', in: '调拨入库' }

export const toLines = (picked: SheetGoods[]): TransferLine[] =>
  picked.flatMap((goods) => goods.specs.map((spec) => ({ goods, spec, num: spec._num })))

/** The goods of which anything is to go, each with the specs of all its lines. */
export function goodsOf(lines: TransferLine[]): SheetGoods[] {
  return [...new Set(lines.map(({ goods }) => goods))]
    .map((goods) => {
      const specs = lines.filter((line) => line.goods === goods).map(({ spec }) => spec)
      return { ...goods, specs, _cNum: enteredPieces({ ...goods, specs }) }
    })
    .filter(({ _cNum }) => _cNum > 0)
}

export const toItems = (goods: SheetGoods[]): TransferRequest['items'] =>
  movedItems(goods).map(({ goodsId, details }) => ({ goodsId, specs: details }))

export function mark(lines: TransferLine[], obstacles: TransferObstacle[]) {
  for (const line of lines)
    line.mark = obstacles.find(
      ({ goodsId, specId }) => isSameId(goodsId, line.goods.goodsId) && isSameId(specId, line.spec.specId),
    )
}

/** One marked line keeps its whole goods back. */
export const withoutMarked = (lines: TransferLine[]) =>
  lines.filter(({ goods }) => !lines.some((line) => line.mark && line.goods === goods))
