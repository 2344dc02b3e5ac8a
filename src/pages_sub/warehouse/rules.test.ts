/*
 * Runs tables of worked cases through the pure rules of the warehouse pages: pick-up limits,
 * rounded totals, time ranges, conversion drafts and order links. Nothing is mounted and no server
 * is faked.
 */
import { expect, test } from 'vitest'
import type { LevelRule } from '@/common/api/goods'
import { type DraftGoods, toDraft } from './conversion'
import { findFault, limitOf } from './pickUp'
import { shownTotal } from './purchase'
import { rangeOf, toTimes } from './recordFilter'
import { orderAddress } from './records'

const line = { goods_id: 1, spec_id: 1, goods_name: '精华', spec_name: '30ml', num: 40 }
const sixes = { level: 2, type: 2, num: 6, limit: 30 }

// Each row holds the rule, its hint, the quantity and the fault expected, if any. 41 breaks the
// stock of 40, the limit and the step at once, and the stock must win. A bare number is a level
// without further terms: 2 admits this buyer, 3 refuses.
test.for<[LevelRule | number, string, number, string?]>([
  [sixes, '起购倍数:6 上限:30', 12],
  [sixes, '起购倍数:6 上限:30', 8, '购买数量倍数为6'],
  [sixes, '起购倍数:6 上限:30', 36, '单次最多可购买30件'],
  [sixes, '起购倍数:6 上限:30', 41, '库存不足'],
  [{ level: 2, type: 1, num: 5 }, '最低起购量:5', 3, '最低起购量：5'],
  [{ level: 2, type: 1, num: 1, limit: 10 }, '单次最多可购买10件', 10],
  [2, '', 7],
  [3, '当前等级限制购买', 1, '当前等级限制购买'],
])('a pick-up under %j', ([rule, hint, _num, fault]) => {
  const _limit = limitOf(
    { ...line, spec_config: { agentLevelList: [rule] } },
    { companyType: 'dealer', level: 2 },
  )
  expect(_limit.msg).toBe(hint)
  expect(findFault([{ ...line, _num, _limit }])).toBe(fault && `【精华】：【30ml】${fault}`)
})

// The pairs sit at the edges of the units: 499 is kept, 549 and 550 part ways, and above 100000
// the total goes in steps of 1000.
test.for([
  [499, 499],
  [549, 500],
  [550, 600],
  [100_001, 100_000],
  [100_500, 101_000],
])('%i fen are shown as %i', ([price, shown]) => {
  expect(shownTotal([{ ...line, price, _num: 1 }])).toBe(shown)
})

test.for([
  [30, '2025-02-03', '2025-03-05'],
  [-800, '2025-01-01', '2025-03-05'],
  [-801, '2024-01-01', '2024-12-31'],
  [-999, '2025-03-05', '2025-03-05'],
] as const)('the time value %i', ([value, first, last]) => {
  // Midnight at +08:00 is still 4 March in UTC, so a day taken from UTC would fail here.
  const times = toTimes(rangeOf(value, 'date', new Date('2025-03-05T00:00+08:00')), 'date')
  expect(times).toEqual({ startTime: `${first} 00:00:00`, endTime: `${last} 23:59:59` })
})

test.each([
  [
    [5, 4],
    [6, 4],
  ],
  [
    [6, 5],
    [6, 5],
  ],
])(
  '6 that were typed over 8 stay while the stock becomes %j, which the other spec follows',
  (stock, drafted) => {
    // Spec ids follow the position, which lets the second listing be matched with the draft held
    // from the first.
    const listed = (nums: number[]) => [
      { goodsId: 1, specs: [{ total: 11, items: nums.map((num, at) => ({ specId: at + 1, num })) }] },
    ]
    const items = (draft: DraftGoods[]) => draft[0]?.specs[0]?.items ?? []
    const held = toDraft(listed([8, 3]))
    Object.assign(items(held)[0] ?? {}, { _num: 6 })
    // The typed 6 stays even where the stock falls to 5; the second spec, never typed over, moves
    // from 3 to the new stock.
    expect(items(toDraft(listed(stock), held)).map(({ _num }) => _num)).toEqual(drafted)
  },
)

test('a record opens its order, never its after-sale', () => {
  expect(orderAddress({ changeType: 'move_out', changeForeignKey: 7 })).toMatch(/id=7&whose=next$/)
  expect(orderAddress({ changeType: 'after_sale_in', changeForeignKey: 7, orderId: 8 })).toMatch(
    /id=8&whose=me$/,
  )
  // Without an order id the link is left out, as the key 7 would open the wrong thing.
  expect(orderAddress({ changeType: 'after_sale_in', changeForeignKey: 7 })).toBeUndefined()
})
