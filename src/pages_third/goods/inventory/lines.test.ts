/*
 * Checks the numbers of a stock sheet from entry to request, in each of the four modes. A goods is
 * built by `entered`, which runs it through `toLine` and then puts the given numbers over the
 * starting ones. The cases then follow it through its figure and obstacle, a refresh with the
 * shop's stock, and the items that are booked or transferred.
 */
import { expect, test } from 'vitest'
import { countedItems, movedItems } from '@/areas/inventory/booking'
import type { ShopGoods } from '@/common/api/shelf'
import { goodsOf, mark, toItems, toLines, withoutMarked } from '../transfer/lines'
import { confirmed, figureText, obstacleOf, toLine, withStock } from './lines'
import { MODES, type SheetMode } from './modes'

/** Each of its specs has 9 pieces, 5 of them available. */
function entered(mode: SheetMode, numbers: number[], goodsId = 1) {
  const specs = numbers.map((_, at) => ({ specId: goodsId * 10 + at, totalStockNum: 9, nAvailable: 5 }))
  const line = toLine(mode, { goodsId, specs } as ShopGoods)
  return { ...line, specs: line.specs.map((spec, at) => ({ ...spec, _num: numbers[at] ?? 0 })) }
}

// Counts are measured against a stock of 9: 11 and 6 differ by 2 and 3, which makes 5, and the
// mark is that of the first spec, a gain. With 9 and 6 the first spec has no difference, so the
// plain word stands before the 3.
test.each([
  ['count', [9, 9], '盘点：0', undefined],
  ['count', [11, 6], '盘盈：5', undefined],
  ['count', [9, 6], '盘点：3', undefined],
  ['count', [0], '盘亏：9', undefined],
  ['in', [99, 1], '入库：100', undefined],
  ['in', [-1, 2], '入库：1', '入库数量不能为负数'],
  ['out', [5, 6], '出库：11', '超出可出库数量'],
  ['stockTransfer', [5, 0], '调拨：-5', undefined],
] as const)('%s of %j shows %s', (action, numbers, figure, obstacle) => {
  const mode = MODES[action]
  const goods = entered(mode, [...numbers])
  expect([figureText(mode, confirmed(mode, goods)), obstacleOf(mode, goods)]).toEqual([figure, obstacle])
})

test.each([
  [[10], [10]],
  // A server may list its goods without specs.
  [[], [10, 11]],
])('of two counted specs, while the shop has %j, %j are booked', (listed, booked) => {
  const now = { goodsId: 1, specs: listed.map((specId) => ({ specId, totalStockNum: 9 })) } as ShopGoods
  // The entered specs are 10 and 11. A list with only 10 drops 11, while an empty list drops
  // neither.
  const { specs } = withStock(MODES.count, entered(MODES.count, [7, 8]), now)
  expect(specs.map(({ specId }) => specId)).toEqual(booked)
})

test('a count sends the specs at 0, a batch leaves them out', () => {
  // The specs are 10, 11 and 20, and only 11 has a number other than 0.
  const list = [entered(MODES.in, [0, 2]), entered(MODES.in, [0], 2)]
  expect(countedItems(list).flatMap(({ details }) => details)).toHaveLength(3)
  expect(movedItems(list)).toEqual([{ goodsId: 1, details: [{ specId: 11, num: 2 }] }])
})

test('one marked line keeps its whole goods out of a transfer', () => {
  const lines = toLines([entered(MODES.stockTransfer, [1, 2]), entered(MODES.stockTransfer, [0, 3], 2)])
  // The ids are strings here and numbers in the lines, and must still match. The mark on spec 11
  // takes spec 10 along, as both belong to goods 1.
  mark(lines, [{ goodsId: '1', specId: '11', code: 1, msg: '门店无此商品' }])
  expect(toItems(goodsOf(withoutMarked(lines)))).toEqual([{ goodsId: 2, specs: [{ specId: 21, num: 3 }] }])
})
