/*
 * Checks the cart's pure rules without mounting a page: when prices change, why a line is refused,
 * and how lines are turned into checkout lines, payment groups and transformed quantities. The
 * cases build their lines with one factory and override just the fields under test, so an expected
 * value can be traced back to the few numbers given beside it.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import type { CartLine, CartType } from '@/common/api/cart'
import type { LevelRule } from '@/common/api/goods'
import type { PresentEntry } from '@/common/api/market'
import { cartFilter } from '@/common/market'
import { applyTransform, toCheckoutLines, toSettleGroups } from './checkoutLines'
import { getDisabled, ruleOf } from './lineRules'
import { nextPriceChange } from './lines'

/**
 * The spec id is ten times the line's id, so gifts 8 and 9 show up below as specs 80 and 90. With
 * one unit out of 9 in stock, a line has no quantity problem unless a case adds one.
 */
const line = (id: number, more?: Partial<CartLine>) => ({
  id,
  goods_id: id,
  shop_id: 1,
  head: [],
  num: 1,
  _check: false,
  spec: { spec_id: id * 10, price: 1000, n_available: 9 },
  ...more,
})

test('prices are asked for when a promotion or sale begins or ends, and shortly after, as the phone may be ahead', () => {
  const now = 1_800_000_000
  const common_market = {
    t_start: now,
    market_config: { trepeat_begin: now + 10, trepeat_end: now + 20 },
    t_end: now + 30,
  }
  // The third line has null for both its promotion and its sale, and must add no time.
  const lines = [
    line(1, { common_market }),
    line(2, { regular_sale: { tips: { next_begin_time: now + 40 } } }),
    line(3, { common_market: null, regular_sale: null }),
  ]
  const changes: number[] = []
  // One millisecond early, because only times strictly after the present count; starting at now
  // itself would lose the first change.
  vi.useFakeTimers({ now: now * 1000 - 1 })
  onTestFinished(() => void vi.useRealTimers())
  for (let next = nextPriceChange(lines); next; next = nextPriceChange(lines)) {
    changes.push(next / 1000 - now)
    // Moving the clock exactly onto a change rules that change out, so the loop goes on to the
    // next and ends when none is left.
    vi.setSystemTime(next)
  }
  // Each of the five times comes twice, the second time 3 seconds later.
  expect(changes).toEqual([0, 3, 10, 13, 20, 23, 30, 33, 40, 43])
})

describe("a line's problem", () => {
  const member = { companyType: 'social_mall', level: 1, userInfo: { info: { user_id: 1 } } } as const
  // The spec has no n_available, so stock falls back to num and can't speak before the level rule
  // does.
  const ruled = (num: number, rule: LevelRule): Partial<CartLine> => ({
    num,
    spec: { spec_id: 1, price: 1, spec_config: { vipLevelList: [rule] } },
  })

  // Where two problems meet, the earlier test wins: 10 pieces exceed both the stock of 9 and the
  // daily limit of 2, and stock is named. A period without a word of its own, such as permanent,
  // leaves the gap empty, and a limit of 0 is kept as a real limit.
  test.each<[Partial<CartLine>, string | null]>([
    [{ num: 9 }, null],
    [{ num: 10, limited_type: 'daily', n_limited: 2 }, '库存只剩9件'],
    [{ num: 10, buy_unit: { unit_id: 2, unit_num: 12 } }, '库存只剩108件'],
    [{ num: 3, limited_type: 'weekily', n_limited: 2 }, '限每周购2件'],
    [{ limited_type: 'permanent', n_limited: 0 }, '限购0件'],
    [{ num: 3, limited_type: 'unlimited', n_limited: 2 }, null],
    [ruled(8, { level: 1, type: 2, num: 6 }), '起购倍数:6'],
    [ruled(4, { level: 1, type: 1, num: 6 }), '最低起购量:6'],
    [ruled(7, { level: 1, limit: 6 }), '单次最多可购买6件'],
    [ruled(1, { level: 2 }), '当前等级限制购买'],
    [{ ...ruled(1, { level: 2 }), limited_buy: 1 }, '该商品不支持购买'],
    [{ spec: { spec_id: 1, price: 1, spec_config: { agentLevelList: [] } } }, null],
  ])('%j: %s', (more, msg) => {
    expect(ruleOf(line(1, more), member).msg).toBe(msg)
  })
})

test.each([
  [{ market_state: 1 }, true],
  [{ market_state: 0 }, false],
  [{ market_state: 1, level_limit: 1 }, false],
] as const)('a pre-sale of %j is barred: %s', (state, isBarred) => {
  const common_market = { market_type: 'pre_sell', ...state } as const
  // Without userInfo no level rule applies, so only the pre-sale itself can bar the line.
  const shopper = { companyType: 'social_mall', level: 1, userInfo: null } as const
  expect(getDisabled(line(1, { common_market }), shopper)).toBe(isBarred)
})

describe('the lines for the checkout', () => {
  const gift = (id: number, _check: boolean): PresentEntry => ({
    ...line(id),
    shop_id: 6,
    _specs: [],
    is_present: true,
    _check,
    _disabled: null,
  })
  const joined = { _market: { _id: 7, _type: 'present' } } as const
  const list = [gift(8, false), gift(9, true)]
  const settle = (type: CartType) =>
    toCheckoutLines(
      [line(1), line(2, joined), line(3, joined)],
      {
        states: { 7: { state: 1, times: 1, threshold: 1, present_all_num: 9, list } },
        details: new Map([[7, { market_id: 7, market_type: 'present' }]]),
      },
      type,
    )

  test("bring a promotion's ticked gift once, behind its first line", () => {
    const lines = settle('default')
    expect(lines.map(({ goods_id }) => goods_id)).toEqual([1, 2, 9, 3])
    expect(lines[2]).toMatchObject({ shop_id: 1, is_present: true, market_id: 7, market_type: 'present' })
    expect(lines[3]?._present).toEqual([80, 90])
    expect(lines.some(({ _market }) => _market)).toBe(false)
  })

  test("carry the promotion only into a dealer's purchase", () => {
    expect(settle('purchase').map(({ _market }) => _market?._id)).toEqual([undefined, 7, undefined, 7])
  })

  test.each([0, 2] as const)(
    "carry no promotion whose state is %i into a dealer's purchase",
    (market_state) => {
      // A rebate counts as rechecked in a purchase even with no gifts offered, so only its state
      // can keep it out here.
      const common_market = { market_id: 7, market_type: 'rebate', market_state, reduction: {} } as const
      const lines = cartFilter([line(1, { goods_state: 1, common_market })])
      const [settled] = toCheckoutLines(lines, { states: {}, details: new Map() }, 'purchase')
      expect(settled?._common_market).toBeUndefined()
    },
  )

  // Groups appear only when marked and unmarked lines meet. Two different marks with no unmarked
  // line between them stay together, while the mixed case gives one group per mark in order of
  // appearance, with the unmarked lines last.
  test.each<[string[], string[]]>([
    [['', 'alipay'], []],
    [['globalStock', 'tonglian'], []],
    [
      ['', 'tonglian', 'globalStock', 'tonglian', ''],
      ['tonglian 2', 'globalStock 1', '自营商品 2'],
    ],
  ])('with the marks %j are parted into %j', (marks, groups) => {
    const lines = marks.map((mark) => line(1, { payments: [mark], supplier_name: mark }))
    expect(toSettleGroups(lines).map(({ name, list }) => `${name} ${list.length}`)).toEqual(groups)
  })

  test('take the quantities of a transform, but not for a spec that lies there in two units', () => {
    const byCase = line(4, { spec: line(3).spec, num: 2, buy_unit: { unit_id: 2 } })
    const alone = line(5, { num: 2, buy_unit: { unit_id: 2, unit_num: 12 } })
    const lines = [line(1), line(2, { num: 5 }), line(3), byCase, alone]
    const specListForSettle = Object.entries({ 10: 0, 20: 1, 30: 2, 50: 24 }).map(([id, num]) => ({
      specId: Number(id),
      num,
    }))
    const settled = applyTransform(lines, { specListForSettle }, [line(1), byCase])
    expect(settled.map(({ id, num }) => `${id}×${num}`)).toEqual(['2×1', '4×2', '5×2'])
  })
})
