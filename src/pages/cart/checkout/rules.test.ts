/*
 * Calls the checkout's rules directly on small hand-made lines, with neither a page nor a server.
 * The rules come in two kinds: `updateGoodsDisabled` and `applyPreview` write their marks into the
 * lines they are given, so the tests read the same lines afterwards, while `removeGoods` and
 * `removePresent` hand back the lines that result. Refusals, deductions and entries of a preview
 * are matched to lines by goods, spec, unit, promotion or place in the list, and many cases here
 * put two candidates side by side to show that the right one is hit. Amounts are in fen.
 */
import { describe, expect, test } from 'vitest'
import type { CartType, CheckoutLine } from '@/common/api/cart'
import type { PreviewedLine } from '@/common/api/checkout'
import type { MarketActivity, PresentEntry } from '@/common/api/market'
import { removePresent } from './cloudStock'
import { deliveryOf, isOnOffer, slotDays } from './delivery'
import { orderTypeOf, transTypeOf } from './kind'
import {
  applyPreview,
  countPieces,
  removalQuestion,
  removeGoods,
  toItems,
  updateGoodsDisabled,
} from './lines'
import { noSummary, splitNotice, toRuns } from './summary'

const line = (id: number, more: Partial<CheckoutLine> = {}): CheckoutLine => ({
  goods_id: id,
  num: 1,
  spec: { spec_id: id * 10, price: 5000 },
  ...more,
})

// The two kinds can differ, and either can be missing: a shared order has no payment kind, a
// reserve order no order kind. An order for a `sourceOrderId` is `agent` on both carts, but the
// purchase cart pays for it as `replenish`.
test.each<[Partial<CheckoutLine>, CartType, string | undefined, string | undefined]>([
  [{}, 'default', undefined, undefined],
  [{}, 'reserve', undefined, 'reserve'],
  [{ _group: {}, _shareObj: {} }, 'default', 'share', undefined],
  [{ _group: {} }, 'purchase', 'replenish', 'replenish'],
  [{ is_combined: 1 }, 'purchase', 'purchase', 'purchase'],
  [{ _specilObj: { sourceOrderId: 7 } }, 'purchase', 'agent', 'replenish'],
  [{ _specilObj: { sourceOrderId: 7 } }, 'default', 'agent', 'agent'],
  [{ _specilObj: { order_type: 'agent' } }, 'purchase', 'agent', 'agent'],
  [{ _specilObj: { order_type: 'unknown' } }, 'purchase', undefined, undefined],
])('%j on the %s cart is ordered as %s and paid as %s', (more, cartType, type, transType) => {
  // The marked line comes second, so a rule that looked at the first line alone would fail here.
  const purchase = { lines: [line(1), line(2, more)], cartType, typeMap: { purchase: 'replenish' } }
  expect([orderTypeOf(purchase), transTypeOf(purchase)]).toEqual([type, transType])
})

// The last two columns are the way of delivery and whether an address must be chosen. The same
// switch can lead to different ways: with `logistics_store`, tab 0 gives `store` and tab 1
// `selfTake`, and virtual goods go by neither. An agent without a switch gets no way at all for
// practical goods, which is `undefined` and not `none`.
test.each([
  ['social_mall', {}, 'practical', 0, 'express', true],
  ['social_mall', { logistics_store: 1 }, 'practical', 0, 'store', true],
  ['social_mall', { logistics_store: 1 }, 'practical', 1, 'selfTake', false],
  ['social_mall', { logistics_store: 1 }, 'virtual', 0, 'express', false],
  ['agent', {}, 'virtual', 0, 'none', false],
  ['agent', {}, 'practical', 0, undefined, false],
  ['agent', { logistics_self_take: 1 }, 'practical', 0, 'selfTake', false],
  ['agent', { logistics_self_take: 1, logistics_store: 1 }, 'practical', 0, 'store', true],
  ['dealer', {}, 'practical', 0, 'express', false],
] as const)(
  '%s with %j sends %s goods on tab %i as %s',
  (companyType, switches, feature, selftype, way, asks) => {
    const purchase = { lines: [line(1, { feature })], cartType: 'reserve' } as const
    expect(deliveryOf(purchase, { companyType, switches }, { selftype, peisongIndex: 0 })).toMatchObject({
      logistics_type: way,
      needChooseAddress: asks,
    })
  },
)

// A slot is offered while it runs and goes at the minute it ends: 8:00~11:00 is still first at
// 10:59, but not at 11:00. At 19:00 nothing is left of the day, so the list starts with the next
// one, here across the end of a year.
test.each([
  ['10:59', '12-31(今天) 8:00~11:00', '2025-12-31 8:00:00'],
  ['11:00', '12-31(今天) 11:00~14:00', '2025-12-31 11:00:00'],
  ['19:00', '01-01(明天) 8:00~11:00', '2026-01-01 8:00:00'],
])('at %s the first slot is %s', (time, value, start) => {
  // The offset fixes the instant, whatever time zone the machine is set to.
  expect(slotDays(new Date(`2025-12-31T${time}+08:00`))[0]?.list[0]).toMatchObject({ value, start })
})

// The slot picked at 19:00 is the next morning's, 8:00 to 11:00. It holds on the evening before
// and at 10:00 on its day, and is over at 11:00 sharp, so the end doesn't belong to it.
test('a time slot is on offer until it ends, also past midnight', () => {
  const at = (time: string) => new Date(`2025-12-31T${time}+08:00`)
  const slot = slotDays(at('19:00'))[0]?.list[0]
  const day = 24 * 3_600_000
  expect(
    [at('19:00'), new Date(+at('10:00') + day), new Date(+at('11:00') + day)].map((now) =>
      isOnOffer(slot, now),
    ),
  ).toEqual([true, true, false])
})

test('what the server refuses is marked, not counted and removed; the same goods as a gift is another thing', () => {
  // Each gift carries shop 1, which differs from the selling shop 5, so that the items show which
  // of the two wins. `_check` says whether the gift is taken: gift 3 isn't, and never becomes an
  // item.
  const gift = (id: number, _check: boolean): PresentEntry => ({
    ...line(id, { shop_id: 1 }),
    _specs: [],
    is_present: true,
    _check,
    _disabled: null,
    market_id: 9,
  })
  const list = [gift(1, true), gift(3, false)]
  const lines = [
    line(1, { shop_id: 5, _common_market: { _present: { market_id: 9, present_all_num: 5, list } } }),
    line(2),
  ]
  // The shop that sells a line gives its gifts.
  expect(toItems(lines).map(({ goods_id, shop_id, market_id }) => [goods_id, shop_id, market_id])).toEqual([
    [1, 5, undefined],
    [1, 5, 9],
    [2, undefined, undefined],
  ])

  // Goods 1 with spec 10 is in the order twice, bought and as a gift. `present_market_id` aims the
  // first refusal at the gift, and the bought line must stay unmarked.
  updateGoodsDisabled(lines, [
    { goods_id: 1, spec_id: 10, present_market_id: 9 },
    { goods_id: 2, spec_id: 20 },
  ])
  expect(countPieces(lines)).toBe(1)
  expect(removalQuestion(lines)).toBe('部分商品不支持下单，是否移除商品？关联的赠品同时也将移除')
  expect(toItems(removeGoods(lines))).toEqual([{ shop_id: 5, goods_id: 1, spec_id: 10, num: 1 }])

  // Each answer replaces the one before: with an empty list, no mark may linger and nothing is
  // left to ask.
  updateGoodsDisabled(lines, [])
  expect(removalQuestion(lines)).toBeUndefined()
})

// Unit 0 means the loose pieces, while a refusal without a unit hits the spec in whatever unit it
// is bought. Treating 0 like `undefined` would mark the box as well.
test.each([
  [5, [true, false]],
  [0, [false, true]],
  [undefined, [true, true]],
])('a refusal of the unit %s marks %j of a box and the loose pieces of its spec', (unit_id, marks) => {
  const lines = [line(1, { buy_unit: { unit_id: 5, unit_num: 12 } }), line(1)]
  updateGoodsDisabled(lines, [{ goods_id: 1, spec_id: 10, unit_id }])
  expect(lines.map(({ _disabled }) => !!_disabled)).toEqual(marks)
})

// The notice compares count and wording with the summary before. A first count of 1 is no split,
// and 2 after 2 with the same prompt is old news, but a new wording is told even if the count
// stays. Without a prompt, the rise from 2 to 12 is put into a sentence of its own.
test('a split is told once, and again when it changes', () => {
  const summary = (n_split_order: number, split_prompt?: string) => ({
    ...noSummary(),
    n_split_order,
    split_prompt,
  })
  expect(splitNotice(summary(1), noSummary())).toBeUndefined()
  expect(splitNotice(summary(2, '分2单'), summary(2, '分2单'))).toBeUndefined()
  expect(splitNotice(summary(2, '分两单'), summary(2, '分2单'))).toBe('分两单')
  const told = splitNotice(summary(12), summary(2)) ?? ''
  // Both digits of 12 stay in one run, between two runs of text.
  expect(toRuns(told).map(({ text, isNumber }) => isNumber && text)).toEqual([false, '12', false])
})

describe('pieces out of cloud stock', () => {
  // Two pieces earn one gift, and `is_loop` repeats that: 6 pieces earn 3.
  const present: MarketActivity = {
    market_id: 8,
    market_type: 'present',
    reduction: { minus_type: 'NUM_DISCOUNT', is_loop: 1, present_map: { 2: [{ spec_id: 30, num: 1 }] } },
    present_goods_map: { 2: [{ ...line(3), goods_state: 1 }] },
  }
  const rebate: MarketActivity = {
    market_id: 9,
    market_type: 'rebate',
    reduction: { minus_type: 'AMT_DISCOUNT', off_rate_map: { 10000: 1000 } },
  }
  // Hangs the promotion on the line together with a `_market` of the same id. Lines built with the
  // same promotion count towards its tiers together.
  const under = (id: number, num: number, market: MarketActivity) =>
    line(id, { num, _common_market: market, _market: { _id: market.market_id } })
  // Six pieces with their 3 gifts, and 3 pieces worth 15000 that reach the rebate's tier of 10000.
  // The cases share these lines, so a result must not change them.
  const lines = [
    under(1, 6, present),
    line(3, { num: 3, is_present: true, market_type: 'present', market_id: 8 }),
    under(2, 3, rebate),
  ]

  // Taking 2 of 6 pieces leaves 4, which earn 2 gifts; taking 5 leaves 1, and the gift line goes
  // altogether. Taking 2 of the rebate's 3 leaves 5000, below its tier, and no count changes.
  // Bought lines keep their full number throughout, and a loss of both kinds gets the general
  // wording.
  test.each([
    [{ '1-10': 2 }, '赠品数量减少', [6, 2, 3]],
    [{ '1-10': 5 }, '赠品数量减少', [6, 3]],
    [{ '2-20': 2 }, '满减金额减少', [6, 3, 3]],
    [{ '1-10': 1, '2-20': 2 }, '营销活动的优惠减少', [6, 2, 3]],
  ])('%j: %s', (deduction, loss, counts) => {
    const outcome = removePresent(lines, deduction)
    expect(outcome?.message).toBe(`部分数量优先抵扣云仓，${loss}`)
    expect(outcome?.lines.map(({ num }) => num)).toEqual(counts)
  })

  // Three boxes of 2 and 2 loose pieces make 8, which earned 4 gifts. The deduction counts pieces
  // and is shared by both lines of the key: 8 - 2 = 6 earns 3. Taken from each line it would leave
  // 2 gifts, and with boxes counted as pieces only 1.
  test('are one box of three, and not its number of boxes', () => {
    const boxes = { num: 3, buy_unit: { unit_id: 5, unit_num: 2 } }
    const loose = under(1, 2, present)
    const gifts = line(3, { num: 4, is_present: true, market_type: 'present', market_id: 8 })
    const outcome = removePresent([{ ...under(1, 3, present), ...boxes }, loose, gifts], { '1-10': 2 })
    expect(outcome?.lines.map(({ num }) => num)).toEqual([3, 2, 3])
  })

  test('change nothing while the tier is still reached', () => {
    // Two pieces remain, worth exactly 10000: reaching a tier includes its limit.
    expect(removePresent(lines, { '2-20': 1 })).toBeUndefined()
  })

  test('cost nothing of a promotion that the buyer has used up', () => {
    // The same deduction costs the rebate in the cases above; here `join_limit` means there is no
    // rebate to lose.
    expect(removePresent([under(2, 3, { ...rebate, join_limit: 1 })], { '2-20': 2 })).toBeUndefined()
  })
})

test.each<[string, PreviewedLine[]]>([
  ['item', [{}, {}, { orderItemSupportRemark: 1 }]],
  ['line', [{}, { orderItemSupportRemark: 1 }]],
])('a line behind gifts gets its own entry of a preview that has one for each %s', (_, order_item_list) => {
  const gift = { ...line(9), _check: true } as PresentEntry
  const lines = [line(1, { _common_market: { _present: { list: [gift] } } as MarketActivity }), line(2)]
  applyPreview(lines, { order_item_list })
  // An entry without the flag sets 0 on its line.
  expect(lines.map(({ orderItemSupportRemark }) => orderItemSupportRemark)).toEqual([0, 1])
})
