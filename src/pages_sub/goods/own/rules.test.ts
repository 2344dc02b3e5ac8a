/*
 * Checks the rules for editing a shop's goods: which fault a form, a typed spec or a commission is
 * told first, how typed rows are merged with those that the server holds, and what a save sends.
 * The form cases each override a few fields of one common form, so that the expected message can
 * be traced to them.
 */
import { expect, it } from 'vitest'
import type { GoodsDraft, SpecRow } from '@/common/api/shelf/own'
import { firstFault } from '@/common/method/checks'
import { type CommissionRow, commissionChecks, toCommissionRow, toSpecRow } from './commission'
import { bodyOf, draftOf, findFault, formOf } from './form'
import { emptyRow, settleRows, typedChecks, withHeldStock, withTypedRows } from './specRows'

/**
 * `_num` is the pending change that `stockAfter` adds to `num`; left out, it counts as 0.
 */
const stock = (num: number | string, _num?: number) => ({
  stockList: [{ stockType: 'local' as const, num, _num }],
})
const row = (change?: Partial<SpecRow>): SpecRow => ({
  ...emptyRow(),
  specName: '大份',
  _price: '19.9',
  _weight: '1.5',
  ...stock('0'),
  ...change,
})
/**
 * A change replaces whole fields: a case that gives `specList` or `detailImage` drops the default
 * row or picture instead of adding to it.
 */
const form = (change?: GoodsDraft, name = '桂花糕') =>
  formOf(
    {
      ...draftOf({ catId: 3, headImage: [{ img: 'a', type: 'HEAD' }], logisticsSelfTake: 1 }),
      specList: [row()],
      ...change,
    },
    name,
  )
const byExpress = { logisticsExpress: 1, expressTplId: 5 } as const

// `Number` would read '0x10' as 16, but the decimal pattern in `scaled` makes it NaN, whose text
// fails the digits-only check of the price. A pending -11 on a held stock of 10 leaves -1, which
// gives the message for negative stock.
it.each<[GoodsDraft, string | undefined]>([
  [{ feature: 'virtual', logisticsSelfTake: 0 }, undefined],
  [{ detailImage: [{ img: 'a', type: 'DETAIL' }] }, '请上传商品图片'],
  [{ catId: '' }, '请选择商品分类'],
  [{ specList: [] }, '请添加规格'],
  [{ specList: [row({ _price: '' })] }, '请输入价格'],
  [{ specList: [row({ _price: '九块' })] }, '价格不正确'],
  [{ specList: [row({ _price: '0x10' })] }, '价格不正确'],
  [{ specList: [row({ _price: '1.234' })] }, '价格不正确'],
  [{ specList: [row(stock(''))] }, '请输入库存'],
  [{ specList: [row(stock('1.5'))] }, '库存不正确'],
  [{ specList: [row({ specId: 1, ...stock(10, -11) })] }, '库存数量不允许为负数'],
  [{ logisticsSelfTake: 0 }, '请设置配送方式'],
  [{ logisticsExpress: 1 }, '请选择运费模板'],
  [byExpress, undefined],
  [{ ...byExpress, specList: settleRows([row({ _weight: '' })]) }, '请输入商品规格的重量信息'],
  [{ feature: 'virtual', logisticsExpress: 1, specList: [row({ _weight: '' })] }, undefined],
  [{ logisticsStore: 1 }, '请选择门店模板'],
])('judges the form with %j: %s', (change, fault) => {
  expect(findFault(form(change))).toBe(fault)
})

it('takes the stock that the server holds, and the specs that it has saved, into what is typed', () => {
  const typed = [row({ specId: 1, _price: '25', ...stock(10, 5) }), row({ specName: '小份', ...stock('4') })]
  const held = [row({ specId: 1, ...stock(15) }), row({ specId: 2, specName: '小份', ...stock(4) })]
  // With only the first held row in `before`, spec 2 counts as saved since then, so the typed row
  // without an id takes its id by the name 小份. The first row is found by its id: it keeps the
  // typed price of 25, but its stock of 10 with a change of 5 gives way to the held 15 with a
  // change of 0.
  expect(withHeldStock(typed, held, held.slice(0, 1))).toMatchObject([
    { specId: 1, _price: '25', ...stock(15, 0) },
    { specId: 2, ...stock(4, 0) },
  ])
  // It has the name that another one has just given up.
  expect(withHeldStock(typed, held, held)[1]).toEqual(typed[1])
})

it.each([
  ['renamed', [row({ specId: 1 }), row({ specName: '中份' })]],
  ['taken out', [row({ specId: 1 })]],
])(
  'a new spec that was %s after its answer was lost stays away, unlike one that a colleague has added',
  (_, mine) => {
    const before = [row({ specId: 1 }), row({ specName: '小份' })]
    const theirs = row({ specId: 3, specName: '特大份' })
    const held = [row({ specId: 1 }), row({ specId: 2, specName: '小份' }), theirs]
    // Spec 2 is left out because its name is that of a row in `before` that had no id yet. Spec 3
    // matches neither an id nor such a name, so it is added behind the typed rows.
    const names = withTypedRows(held, mine, before).map(({ specName }) => specName)
    expect(names).toEqual([...mine, theirs].map(({ specName }) => specName))
  },
)

it("sends a saved spec's stock as a change, the same on every try", () => {
  const held = form({
    specList: [row({ specId: 1, ...stock(10, -3) }), row({ specName: '小份', ...stock('4') })],
    specProperty: [{ name: '份量', tag: '1', options: [] }],
  })
  // If the first body were written back into the form, `_num` would be 7 there, and the second try
  // would send 7 instead of -3.
  bodyOf(held)
  // For a saved spec `num` carries the change of -3 and `_num` the resulting 7; a new spec sends
  // the typed '4' as the number 4. The price of 19.9 goes out as 1990 fen and the weight of 1.5 as
  // 1500 grams.
  expect(bodyOf(held)).toMatchObject({
    specList: [
      { price: 1990, weight: 1500, propertyTagList: ['1.1'], ...stock(-3, 7) },
      { propertyTagList: ['1.2'], ...stock(4, 4) },
    ],
    specProperty: [
      {
        name: '份量',
        options: [
          { option: '大份', tag: '1.1' },
          { option: '小份', tag: '1.2' },
        ],
      },
    ],
  })
})

// `draftOf` turns fen and grams into texts, and `settleRows` computes both anew from those texts,
// so any rounding on the way would change a goods that nobody has edited.
it('saves a loaded goods with the price and weight that it came with', () => {
  const { specList = [] } = draftOf({ specList: [row({ price: 123_405, weight: 1999 })] })
  expect(settleRows(specList)).toMatchObject([{ price: 123_405, weight: 1999 }])
})

// An empty weight passes here because only a typed one is tested; the form demands it when express
// delivery is on.
it.each<[Partial<SpecRow>, string | undefined]>([
  [{ _price: '0.5', _weight: '' }, undefined],
  [{ _price: '012' }, '价格不正确'],
  [{ _weight: '1.2345' }, '重量限制3位小数'],
])('judges a typed spec with %j: %s', (change, fault) => {
  expect(firstFault(typedChecks(row(change)))).toBe(fault)
})

it.each<[Partial<CommissionRow>, string | number]>([
  [{ profitType: null }, '请选择分佣模式'],
  [{}, '请填写分佣比例'],
  [{ profitValue0: '12.5', profitValue1: '3' }, 1250],
  [{ profitValue0: '100.01' }, '佣金比例不能大于100'],
  [{ profitValue0: '1.234' }, '佣金比例最多两位小数'],
  [{ profitValue0: '一成' }, '佣金比例最多两位小数'],
  [{ profitType: 1, profitValue1: '20' }, '佣金不能大于商品出售金额'],
  [{ profitType: 1, profitValue1: '19.9' }, 1990],
  [{ profitType: 1, profitValue1: '0' }, 0],
])('makes of the commission %j: %s', (change, outcome) => {
  // The price of 1990 fen is the limit for a commission given as an amount: 20 yuan is too much,
  // 19.9 is just allowed.
  const typed = { ...toCommissionRow(row({ price: 1990 })), ...change }
  // The outcome is the first fault or, without one, the value to save. 12.5 per cent becomes 1250,
  // and the 3 in the field of the other mode is ignored.
  expect(firstFault(commissionChecks(typed)) ?? toSpecRow(typed).profitValue).toBe(outcome)
})
