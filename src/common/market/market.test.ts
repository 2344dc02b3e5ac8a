/*
 * Checks the promotion rules through the folder's public functions: titles, progress, gifts, lines
 * bought at once and cart lines. The builders below make activities and lines with round amounts
 * in fen, and each test overrides just what it is about. Where a choice has to survive, a test
 * runs getCartMarketObj, edits the entries it returned, and passes that result in as the third
 * argument of the next run.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { computed, reactive, watch } from 'vue'
import type { CartLine } from '../api/cart'
import type { MarketActivity, MarketReduction, MarketType, OfferedGoods } from '../api/market'
import {
  cartFilter,
  cartGoodsFilter,
  getCartMarketObj,
  getCommonMarketDetail,
  getDisabledCartList,
  getMarketTitle,
  goodsCommonMarketFilter,
  listOffers,
} from '.'

// Several tests freeze the clock; without this the frozen time would leak into the tests after
// them.
afterEach(() => void vi.useRealTimers())

/**
 * The later spreads win: a reduction can replace the default minus_type, and `more` can replace
 * any field, its reduction as a whole.
 */
const promotion = (
  market_type: MarketType,
  reduction?: MarketReduction,
  more?: MarketActivity,
): MarketActivity => ({
  market_id: 1,
  market_type,
  market_state: 1,
  reduction: reduction && { minus_type: 'AMT_DISCOUNT', ...reduction },
  ...more,
})

/**
 * Thresholds map to the amount off: 10000: 1000 is 10 yuan off from 100 yuan. JavaScript lists
 * such integer keys in ascending order, however they are written.
 */
const rebate = (reduction?: MarketReduction, more?: MarketActivity) =>
  promotion('rebate', { off_rate_map: { 20000: 3000, 10000: 1000 }, ...reduction }, more)

/**
 * Here the keys count pieces and the values are the price of the whole package: two for 50 yuan,
 * three for 90.
 */
const pack = (is_mix: 0 | 1 = 0) =>
  promotion('package', { minus_type: 'NUM_DISCOUNT', off_rate_map: { 2: 5000, 3: 9000 }, is_mix })

/**
 * The two prices differ so that a test can tell which one an entry took: 0 for a gift, 590 for an
 * add-on.
 */
const offer = (goods_id: number, spec_id: number, n_available = 5): OfferedGoods => ({
  goods_id,
  goods_state: 1,
  spec: { spec_id, price: 2900, swap_price: 590, n_available },
})

/**
 * The two maps share the threshold as their key: one says which specs are given and how many, the
 * other holds the goods themselves.
 */
function present(offers: OfferedGoods[], more?: MarketActivity, threshold = 10000) {
  const present_map = { [threshold]: offers.map(({ spec }) => ({ spec_id: spec.spec_id, num: 1 })) }
  return promotion(
    'present',
    { is_loop: 1, present_map },
    { present_goods_map: { [threshold]: offers }, ...more },
  )
}

/**
 * Goods 8 is sold out and goods 9 has stock, so each test of add-ons also covers an entry that
 * can't be ticked.
 */
const swap = (more?: MarketActivity) =>
  promotion(
    'present_gap',
    { is_loop: 1, off_rate_map: { 10000: 0 }, swap_goods: [{ spec_id: 81 }, { spec_id: 91 }] },
    { swap_goods: [offer(8, 81, 0), offer(9, 91)], ...more },
  )

const line = (price: number, num = 1, id = 1, more?: Partial<CartLine>): CartLine => ({
  id,
  goods_id: id,
  shop_id: 1,
  head: [],
  goods_state: 1,
  num,
  spec: { spec_id: id * 10, price },
  ...more,
})

/**
 * Points copies of the lines at market 1, the id that `promotion` gives by default and under which
 * stateOf reads the result.
 */
const ticked = (lines: CartLine[]) => lines.map((one) => ({ ...one, _market: { _id: 1 } }))
const stateOf = (activity: MarketActivity, ...lines: CartLine[]) =>
  getCartMarketObj(ticked(lines), [activity])[1]

describe('the whole title', () => {
  test.each<[MarketActivity, string]>([
    [rebate({ max_limit: 5000 }), '满100元减10元，满200元减30元，上限50元'],
    [rebate({ off_rate_map: { 10000: 1000 }, is_loop: 1 }), '每满100元减10元'],
    [promotion('discount', { minus_type: 'NUM_DISCOUNT', off_rate_map: { 2: 85 } }), '满2件打8.5折'],
    [pack(1), '50元任选2件，90元任选3件，所选商品不可重复哦~'],
    [
      present([], { role_type: 'new', level_name: ['金卡', '银卡'] }),
      '每满100元送赠品，仅限新用户且是金卡/银卡参与，赠完即止',
    ],
    [swap(), '每满100元享优惠换购'],
    [promotion('period_discount', undefined, { threshold: { discount: 80 } }), '8折'],
    [promotion('pre_sell', { off_rate_map: { 1: 1 } }), ''],
    [promotion('rebate'), ''],
  ])('%#: %j', (activity, title) => expect(getMarketTitle(activity)).toBe(title))

  // trepeat_begin is in seconds, hence the division by 1000. The clock stands a day before it, and
  // the lowest price of 1990 fen is announced as 19.9元起.
  test('announces a period discount by its lowest price', () => {
    vi.useFakeTimers({ now: new Date('2025-03-08T08:00+08:00') })
    const trepeat_begin = new Date('2025-03-09T09:30+08:00').getTime() / 1000
    const market_config = { period: 2, min_price: 1990, trepeat_notice: true, trepeat_begin }
    const activity = promotion('period_discount', undefined, { market_config })
    expect(getMarketTitle(activity, true)).toBe('19.9元起 03-09 09:30:00 开始')
    expect(getCommonMarketDetail([], activity)).toMatchObject({
      state: 1,
      tips: '19.9元起 03-09 09:30:00 开始',
    })
  })
})

describe('progress', () => {
  // After the lines come the state, the cart's message and the page's tips. 6450 fen leaves 3550
  // to the first tier, hence 35.5元. Reaching a tier exactly is enough: 2 × 10000 meets 20000. A
  // box of 12 needs 3 more pieces for 15. Packages compare with the pieces' own prices: two at
  // 2500 equal the 5000 for two, while all three cost 6000, less than 9000. A box of four at 12000
  // makes 3000 a piece, so three just equal 9000.
  test.each<[string, MarketActivity, CartLine[], number, string, string]>([
    [
      'below the first tier',
      rebate(),
      [line(6450)],
      0,
      '满100元减10元，还差35.5元',
      '再买35.5元，下单立享【满100元减10元】',
    ],
    ['just at a threshold', rebate(), [line(10000, 2)], 1, '已满足满200元减30元', '已满足【满200元减30元】'],
    [
      'pieces in a unit',
      promotion('discount', { minus_type: 'NUM_DISCOUNT', off_rate_map: { 15: 90 } }),
      [line(100, 1, 1, { buy_unit: { unit_num: 12 } })],
      0,
      '满15件打9折，还差3件',
      '再买3件，下单立享【满15件打9折】',
    ],
    [
      'too few for a package',
      pack(),
      [line(4000)],
      0,
      '50元任选2件，还差1件',
      '再买1件，下单立享【50元任选2件】',
    ],
    [
      'pieces cheaper than any package',
      pack(),
      [line(2000, 3)],
      0,
      '无需参与活动更优惠',
      '无需参加活动更优惠',
    ],
    [
      'only the smaller package pays',
      pack(),
      [line(1000), line(2500, 2, 2)],
      1,
      '已享50元任选2件',
      '已满足【50元任选2件】',
    ],
    [
      'a package out of a box',
      pack(),
      [line(12000, 1, 1, { buy_unit: { unit_num: 4 } })],
      1,
      '已享90元任选3件',
      '已满足【90元任选3件】',
    ],
    ['a goods repeated', pack(1), [line(4000, 2)], 2, '50元任选2件，所选商品不可重复哦', ''],
    [
      'different goods for the smaller package',
      pack(1),
      [line(4000, 2), line(4000, 1, 2)],
      1,
      '已享50元任选2件',
      '已满足【50元任选2件】',
    ],
  ])('%s', (_, activity, lines, state, errMsg, tips) => {
    // The cart counts lines by their _market, so stateOf sets it; the page takes the same lines as
    // they are. Both must come to the same state.
    expect(stateOf(activity, ...lines)).toMatchObject({ state, errMsg })
    expect(getCommonMarketDetail(lines, activity)).toMatchObject({ state, tips })
  })

  // The same 6450 fen would otherwise promise the tier for another 35.5 yuan.
  test('promises nothing on its page to those whom it shuts out', () => {
    expect(getCommonMarketDetail([line(6450)], rebate({}, { role_limit: 1, role_type: 'new' })).tips).toBe('')
  })

  // Only full multiples count: 29999 over 10000 gives 2. A threshold of 0 can't be divided by and
  // applies once.
  test.each([
    [10000, 9000, 0],
    [10000, 19999, 1],
    [10000, 29999, 2],
    [0, 29999, 1],
  ])('a loop over %i applies to %i fen %i times', (threshold, sum, times) => {
    const state = stateOf(present([offer(8, 81)], {}, threshold), line(sum))
    expect([state?.times, state?.list?.[0]?.num ?? 0]).toEqual([times, times])
  })

  // The second case has both a join limit and a role limit, and the message about the join limit
  // wins.
  test.each<[MarketActivity, string]>([
    [present([offer(8, 81, 0)]), '赠品已送完，下次早点哦'],
    [
      present([offer(8, 81)], { join_limit: 1, role_limit: 1, role_type: 'new' }),
      '已超过参与次数，本次将不参与优惠',
    ],
    [present([offer(8, 81)], { level_limit: 1, level_name: ['金卡'] }), '此满赠活动仅限金卡参与哦'],
  ])('%#: the header says why there is no gift', (activity, errMsg) => {
    const state = stateOf(activity, line(10000))
    expect(state?.errMsg).toBe(errMsg)
    expect(state?.list?.filter(({ _check }) => _check) ?? []).toEqual([])
  })
})

describe('gifts in the cart', () => {
  // Four offers make three entries, because specs 81 and 82 belong to goods 8 and share one. Goods
  // 7 is sold out.
  const offers = [offer(7, 71, 0), offer(8, 81), offer(8, 82), offer(9, 91)]

  test.each([
    [0, [false, true, false]],
    [1, [false, true, true]],
  ] as const)('are ticked where in stock; with present_all %i', (present_all, ticks) => {
    const state = stateOf(present(offers, { present_all }), line(10000))
    expect(state?.list?.map(({ _check }) => _check)).toEqual(ticks)
    expect(state?.list?.[1]).toMatchObject({ spec: { price: 0 }, _specs: [{ spec_id: 81 }, { spec_id: 82 }] })
    // Goods 8 counts with one spec here, so 0 + 5 + 5 makes 10; a line bought at once adds up both
    // specs instead.
    expect(state?.present_all_num).toBe(10)
    // The entry's price of 0 must not be written back into the offered goods.
    expect(offers[1]?.spec.price).toBe(2900)
  })

  test('are given in their first spec that is in stock, or in the chosen one until it is sold out', () => {
    // The arguments are the stocks of specs 81, 82 and 83 of a single goods.
    const offering = (...stock: number[]) => [present(stock.map((left, at) => offer(8, 81 + at, left)))]
    const lines = ticked([line(10000)])
    const before = getCartMarketObj(lines, offering(0, 5, 5))
    expect(before[1]).toMatchObject({ present_all_num: 5, list: [{ _check: true, spec: { spec_id: 82 } }] })
    expect(before[1]?.errMsg).toBe('已满足每满100元送赠品，赠完即止')
    const entry = before[1]?.list?.[0]
    // Stands for the customer choosing spec 83; the next runs see it through `before`. It holds
    // while 83 has stock, and else the first spec in stock, 81, takes over.
    if (entry) entry.spec = { spec_id: 83, price: 0 }
    const specAfter = (...stock: number[]) =>
      getCartMarketObj(lines, offering(...stock), before)[1]?.list?.[0]?.spec.spec_id
    expect([specAfter(5, 5, 5), specAfter(5, 5, 0)]).toEqual([83, 81])
  })

  // The columns are present_all, the stock of goods 8 and 9 before and after, and the goods ticked
  // in the end. With a single gift, 9 keeps its tick when 8 comes back, and takes over when 8
  // sells out; with present_all both are ticked again.
  test.each([
    [0, [0, 5], [5, 5], [9]],
    [0, [5, 5], [0, 5], [9]],
    [1, [0, 5], [5, 5], [8, 9]],
  ] as const)('follow the stock; with present_all %i, from %j to %j', (present_all, then, now, given) => {
    const offering = (stock: readonly number[]) => [
      present([offer(8, 81, stock[0]), offer(9, 91, stock[1])], { present_all }),
    ]
    const lines = ticked([line(10000)])
    const list = getCartMarketObj(lines, offering(now), getCartMarketObj(lines, offering(then)))[1]?.list
    expect(list?.filter(({ _check }) => _check).map(({ goods_id }) => goods_id)).toEqual(given)
  })

  test('are found by ids that are texts', () => {
    const activity = present([offer(8, 81)])
    const present_map = { 10000: [{ spec_id: '81' as never, num: 1 }] }
    const state = stateOf({ ...activity, reduction: { ...activity.reduction, present_map } }, line(10000))
    expect(state?.list).toMatchObject([{ _check: true, num: 1, spec: { spec_id: 81 } }])
  })

  // Twice 10000 applies the tier two times, so the quantity rises to 2 although ticks and specs
  // are carried over. The slice skips goods 7, which is sold out.
  test('keep the chosen ticks and specs, but not their quantity', () => {
    const activity = present(offers)
    const before = getCartMarketObj(ticked([line(10000)]), [activity])
    const [, second, third] = before[1]?.list ?? []
    Object.assign(second ?? {}, { _check: false, spec: second?._specs[1] })
    Object.assign(third ?? {}, { _check: true })
    const after = getCartMarketObj(ticked([line(10000, 2)]), [activity], before)
    expect(after[1]?.list?.slice(1)).toMatchObject([
      { _check: false, spec: { spec_id: 82 }, num: 2 },
      { _check: true, num: 2 },
    ])
  })

  test.each([
    ['a new one comes before it', [6, 7, 8], [8]],
    ['it is no longer offered', [7, 9], [7]],
  ])('leave one ticked, when one was chosen and %s', (_, ids, chosen) => {
    const offering = (goods: number[]) => [present(goods.map((id) => offer(id, id * 10)))]
    const lines = ticked([line(10000)])
    const before = getCartMarketObj(lines, offering([7, 8]))
    // Moves the tick from goods 7, which the first run chose, to goods 8, so that keeping it
    // differs from choosing afresh.
    for (const entry of before[1]?.list ?? []) entry._check = entry.goods_id === 8
    const list = getCartMarketObj(lines, offering(ids), before)[1]?.list
    expect(list?.filter(({ _check }) => _check).map(({ goods_id }) => goods_id)).toEqual(chosen)
  })

  // The cart gives goods 9 its quantity of 2 even while it is unticked; goods 8 has no stock and
  // stays unticked even with auto_select.
  test.each([0, 1] as const)('add-on goods cost their swap price; auto_select %i', (auto_select) => {
    expect(stateOf(swap({ auto_select }), line(10000, 2))).toMatchObject({
      present_all_num: 2,
      list: [{ _check: false }, { _check: Boolean(auto_select), num: 2, spec: { price: 590 } }],
    })
  })
})

describe('a line bought at once', () => {
  // getPresentBlock reads _present_goods and _swap_goods, which the builders don't set, so the
  // result of listOffers is merged in first. At 5000 fen a piece, two pieces reach the threshold
  // of 10000.
  const buy = (activity: MarketActivity, num: number) =>
    goodsCommonMarketFilter({
      common_market: { ...activity, ...listOffers(activity) },
      spec: { price: 5000 },
      num,
    })

  test('brings the gifts of its tier, with the stock of all their specs', () => {
    expect(buy(present([offer(8, 81), offer(8, 82)]), 4)?._present).toMatchObject({
      present_all_num: 10,
      list: [{ market_id: 1, _check: true, num: 2, spec: { spec_id: 81, price: 0 } }],
    })
  })

  test('brings a gift whose first spec is sold out in another one', () => {
    expect(buy(present([offer(8, 81, 0), offer(8, 82)]), 2)?._present?.list).toMatchObject([
      { _check: true, spec: { spec_id: 82 } },
    ])
  })

  test('offers add-on goods', () => {
    expect(buy(swap({ auto_select: 1 }), 4)?._present).toMatchObject({
      present_all_num: 2,
      reduction_title: '已满足每满100元享优惠换购',
      list: [{ _check: false }, { _check: true, num: 2, spec: { price: 590 } }],
    })
  })

  // One piece makes 5000, below the tier; four would earn two gifts, but the join limit shuts them
  // out.
  test('brings nothing below the tier, or when it is shut out', () => {
    expect(buy(present([offer(8, 81)]), 1)).not.toHaveProperty('_present')
    expect(buy(present([offer(8, 81)], { join_limit: 1 }), 4)).not.toHaveProperty('_present')
  })

  // An activity without a type is neither tiered nor priced, so the last call gives null as well.
  test('takes a period discount along only inside its window', () => {
    const inState = (_state: 0 | 1) =>
      buy(promotion('period_discount', undefined, { market_config: { _state } }), 1)
    expect([inState(0), inState(1)?.market_id, buy({}, 1)]).toEqual([null, 1, null])
  })
})

describe('cart lines', () => {
  // The window runs from second 1000 to 2000. The tests set the clock in milliseconds, so
  // 1_500_000 lies in its middle.
  const period = (more?: MarketActivity) =>
    promotion('period_discount', undefined, {
      market_id: 2,
      market_config: { trepeat_begin: 1000, trepeat_end: 2000 },
      spec: [{ spec_id: 10, price: 800 }],
      ...more,
    })
  const under = (common_market: MarketActivity, id = 1) => line(1000, 1, id, { common_market })

  // The plain line in the middle belongs to no group and gets neither flag, while the group's
  // title and border go to its first and last lines around it.
  test('are grouped where they stand, without the invalid ones', () => {
    const invalid = { ...under(rebate(), 4), goods_state: 0 }
    const all = [under(rebate({}, { role_type: 'new' })), line(1, 1, 2), under(rebate(), 3), invalid]
    const lines = cartFilter(all)
    expect(lines.map(({ _hasTitle, _hasBorder }) => [_hasTitle, _hasBorder])).toEqual([
      [true, false],
      [undefined, undefined],
      [undefined, true],
    ])
    // One record is shared by the whole group, so identity is checked and not just equal content.
    expect(lines[2]?._market).toBe(lines[0]?._market)
    expect(lines[2]?.common_market?.reduction_title).toBe('满100元减10元，满200元减30元')
    expect(getDisabledCartList(all)).toEqual([invalid])
  })

  test.each<[string, CartLine, number, number | undefined]>([
    ['a period discount', under(period()), 800, 1],
    ['one by the box', { ...under(period()), buy_unit: { unit_num: 12 } }, 9600, 1],
    ['one without this spec', under(period(), 2), 1000, 0],
    ['one for others', under(period({ level_limit: 1 })), 1000, undefined],
    [
      'one that is past',
      under(period({ market_config: { trepeat_begin: 1, trepeat_end: 1500 } })),
      1000,
      undefined,
    ],
    ['a pre-sale', under(period({ market_type: 'pre_sell' })), 800, undefined],
    ['a rebate that is used up', under(rebate({}, { join_limit: 1 })), 1000, undefined],
  ])('are priced under %s, and go to the checkout at their own price', (_, given, price, state) => {
    vi.useFakeTimers({ now: 1_500_000 })
    // The second pass would lay a price over the promoted one if the spec's own price weren't kept
    // in _market_origin_price.
    cartFilter(cartFilter([given]))
    expect([given.spec?.price, given._market?._state, given._hasTitle]).toEqual([price, state, undefined])
    expect(cartGoodsFilter(given).spec.price).toBe(1000)
  })

  test('get their own price back once the window has closed', () => {
    vi.useFakeTimers({ now: 1_500_000 })
    const lines = cartFilter([under(period())])
    // This is exactly trepeat_end, so the end itself is already outside the window.
    vi.setSystemTime(2_000_000)
    expect(cartFilter(lines)[0]).toMatchObject({ spec: { price: 1000 }, _market: undefined })
  })

  test('filtered again, wake nobody who watches them', () => {
    vi.useFakeTimers({ now: 1_500_000 })
    const held = reactive([under(period()), under(rebate(), 2), under(rebate(), 3)])
    const shown = computed(() => cartFilter(held))
    // A computed value is lazy: reading it here runs the first pass, whose writes must be over
    // before the watcher starts.
    expect(shown.value).toHaveLength(3)
    const woken = vi.fn()
    // With a sync flush the callback would run during the write itself; the default flush would be
    // cut off by stop() and hide a needless write.
    const stop = watch(held, woken, { flush: 'sync' })
    cartFilter(held)
    stop()
    expect(woken).not.toHaveBeenCalled()

    // Removes the first line of the rebate group, so the one left must become first and last at
    // once.
    held.splice(1, 1)
    expect(shown.value[1]).toMatchObject({ _hasTitle: true, _hasBorder: true })
  })
})
