/*
 * Checks the display filters: money, counts, times, order states and the fields of goods cards.
 * Most cases are tables of input and expected text, while the card cases vary one shared goods
 * record through getPrice. The clock stands still at NOW during each test, because short dates,
 * ranges and period discounts depend on the current time. The last test goes through the whole
 * filter table that layouts look names up in.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { GoodsRecord } from '../api/goods'
import {
  displayFilters,
  formatMoney,
  getAmp,
  getFen,
  getMarketIdentityLimit,
  getNarrow,
  getNum,
  getOrderStateDesc,
  getPrice,
  getSum,
  getYuan,
  mobileFilter,
  numberFilter,
  numberFilterEn,
  numberFilterEn2,
  timeFilter,
  timeInRange,
} from '.'

/**
 * Noon in UTC+8, so cases earlier on the same date are still today.
 */
const NOW = new Date('2024-05-20T12:00+08:00')

beforeEach(() => void vi.useFakeTimers({ now: NOW }))
afterEach(() => void vi.useRealTimers())

describe('money', () => {
  // These calls run while the tests are collected, before the fake clock is set, so a filter that
  // reads the time doesn't belong in this table. The cases also fix differences that are easy to
  // lose: getYuan cuts 1999.7 to 19.99, while formatMoney without decimals rounds 1234.56 to
  // 1,235; and formatMoney divides the number 123456 by 100 but takes the string as it is.
  it.each([
    [getYuan(1990), '19.9'],
    [getYuan('1990', true), '19.90'],
    [getYuan(1999.7), '19.99'],
    [getYuan(-1990), '-19.9'],
    [getYuan('soon'), '0'],
    [getYuan(0, true), '0.00'],
    [getNarrow(1999, { times: 1000, mLen: 3 }), '1.999'],
    [getNarrow(1999, { times: 1000, mLen: 2 }), '2'],
    [getFen(19.9), 1990],
    [getFen('1.1'), 110],
    [getFen(0), '0'],
    [getAmp('0.07', 100), 7],
    [getNum(19.9), ['19', '.9']],
    [getNum(20, 1), ''],
    [getNum(20, 1, { remainZero: true }), '.00'],
    [formatMoney(123456), '1,234.56'],
    [formatMoney(123400), '1,234.00'],
    [formatMoney(123456, 100, 0), '1,235'],
    [formatMoney('123456'), '123,456.00'],
    [formatMoney(1234.5678, 1, null), '1,234.5678'],
    [formatMoney(1234, 1, null, ',', null), '1234'],
    [formatMoney(-123456), '-1,234.56'],
    [formatMoney(12345678.12345678, 1, 8), '12,345,678.12345678'],
    [formatMoney(0), 0],
    [getSum('1396920'), '13,969.20'],
    [getSum(0), '0.00'],
    [getSum(undefined), '--'],
  ])('%# writes %j', (written, expected) => {
    expect(written).toEqual(expected)
  })

  it('refuses to write less than one decimal', () => {
    // The error is returned, not thrown, so it is compared as a value.
    expect(getNum(1, 0, { mLen: 0 })).toEqual(new Error('mLen必须大于0'))
  })
})

it('counts are cut, not rounded', () => {
  // One below 1e8 must stay 9999.9万; rounding would make it 10000万.
  expect([9999, 1e4, 15990, 1e8 - 1, 2e8, -5, undefined].map((count) => numberFilter(count))).toEqual([
    '9999',
    '1万',
    '1.5万',
    '9999.9万',
    '2亿',
    '-5',
    '0',
  ])
  expect([numberFilterEn(15990), numberFilterEn2(1e4), numberFilterEn2(9)]).toEqual(['1.5w', '1w+', 9])
})

it('groups only mainland mobile numbers', () => {
  // The second number has eleven digits but starts with 2, so it comes back unchanged.
  expect(['13812345678', '23812345678', null].map(mobileFilter)).toEqual(['138 1234 5678', '23812345678', ''])
})

describe('time', () => {
  // Lower-case yyyy drops the current year, and for today the whole date if the format has a time;
  // upper-case YYYY keeps both. Numbers may be seconds or milliseconds, and a value that fits no
  // known form gives an empty string.
  it.each([
    ['2023-05-20 09:08:07', 'yyyy-MM-dd HH:mm:ss', '2023-05-20 09:08:07'],
    ['2024-05-19 09:08:07', 'yyyy-MM-dd HH:mm:ss', '05-19 09:08:07'],
    ['2024-05-20 09:08:07', 'yyyy年MM月dd日 HH:mm', '09:08'],
    ['2024-05-20 09:08:07', 'yyyy-MM-dd', '05-20'],
    ['2024-05-20 09:08:07', 'YYYY-MM-dd HH:mm', '2024-05-20 09:08'],
    ['2024-5-20 09:08:07', 'YYYY-MM-dd', ''],
    [new Date('2023-01-02T03:04:05+08:00').getTime(), 'yyyy/MM/dd HH:mm:ss', '2023/01/02 03:04:05'],
    [new Date('2023-01-02T03:04:05+08:00').getTime() / 1000, 'yyyy/MM/dd HH:mm:ss', '2023/01/02 03:04:05'],
    [170000000000, 'yyyy', ''],
    [null, 'yyyy', ''],
  ])('%s as %s is "%s"', (value, format, expected) => {
    expect(timeFilter(value, format)).toBe(expected)
  })

  it('a range includes its begin, not its end', () => {
    const now = NOW.getTime()
    // A missing end leaves the range open, but a missing begin never matches.
    const ranges: Parameters<typeof timeInRange>[0][] = [
      [now, now + 1],
      ['2024-05-20 11:00:00'],
      [now - 1, now],
      [now + 1],
      [null, now + 1],
    ]
    expect(ranges.map(timeInRange)).toEqual([true, true, false, false, false])
  })
})

it('tells who may take part in a promotion', () => {
  expect(getMarketIdentityLimit('new', ['金', '银'])).toBe('新用户且是金/银')
  expect(getMarketIdentityLimit('all', [])).toBe('')
})

// The order state must be a number, as the last case shows, whereas a pay state may also be a
// string. A refund shows over a finished order only with switch 2.
it.each([
  [undefined, ''],
  [{ order_state: -1, order_type: 'over_group', fail_type: '2' }, '没拼中'],
  [{ order_state: -1, order_type: 'over_group' }, '拼团失败'],
  [{ order_state: 1, pay_state: 0 }, '待发货'],
  [{ order_state: 1, pay_state: 0, logistics_type: 'selfTake' }, '待提货'],
  [{ order_state: 1, pay_state: 1, order_type: 'transfer' }, '待确认'],
  [{ order_state: 1, pay_state: '3', order_type: 'agent' }, '待确认'],
  [{ order_state: 1, pay_state: 3, order_type: 'over_group', resale_state: 0 }, '待成团'],
  [{ order_state: 1, pay_state: 3, order_type: 'over_group', resale_state: null }, ''],
  [{ order_state: 1, pay_state: 3 }, '已支付'],
  [{ order_state: 4, post_sale: { switch: 1, state: 'refunding' } }, '已完成'],
  [{ order_state: 4, post_sale: { switch: 2, state: 'refunding' } }, '退款中'],
  [{ order_state: '1' as unknown as number }, '未定义'],
])('the order %j is "%s"', (order, expected) => {
  expect(getOrderStateDesc(order)).toBe(expected)
})

describe('goods cards', () => {
  const goods: GoodsRecord = {
    goods_id: 1,
    total_sales: 30,
    spec: [
      { spec_id: 1, price: 20000, n_available: 5, origin_price: 30000 },
      { spec_id: 2, price: 12990, n_available: 5, profit: 100 },
    ],
  }
  // The merge is shallow: a spec list passed here replaces the shared one entirely.
  const card = (more: Partial<GoodsRecord>) => getPrice([{ ...goods, ...more }])[0]

  it('show the cheapest spec', () => {
    const shown = card({})
    // Spec 2 wins with 12990 and has no origin price, so that key is left out altogether. The
    // stock is still the sum over both specs, 5 + 5.
    expect(shown).toMatchObject({ _price: '129.9', _price_int: '129', _price_dec: '.9', _earn: '1' })
    expect(shown).toMatchObject({ n_available: 10 })
    expect(shown).not.toHaveProperty('_origin_price')
    expect(shown).not.toHaveProperty('_seckill_pec')
  })

  it("show the first open activity's price over the spec it belongs to", () => {
    // The seckill's spec 1 takes its origin price from the goods' own spec 1, but never its
    // profit, hence the earnings of 0. The percentage is 30 sold out of 30 + 10.
    const seckill = { state: 1 as const, spec: [{ spec_id: 1, price: 9900, n_available: 10 }] }
    const group = { state: 0 as const, spec: [{ spec_id: 2, group_price: 8000 }] }
    expect(card({ seckill, group })).toMatchObject({
      _price: '99',
      _origin_price: '300',
      _earn: '0',
      _n_hasbuy: 30,
      _seckill_pec: 75,
      n_available: 10,
    })
    // State 2 is over, so the group is next; state 0 counts as open although it hasn't started.
    // Stock comes from the goods' specs again.
    expect(card({ seckill: { ...seckill, state: 2 }, group })).toMatchObject({
      _price: '80',
      n_available: 10,
    })
    // An open activity without specs falls back to the cheapest ordinary spec.
    expect(card({ seckill: { state: 0, spec: [] } })).toMatchObject({ _price: '129.9' })
  })

  // These numbers break if the division comes first: 29 / 100 * 100 is slightly under 29 and would
  // be cut to 28.
  it.each([29, 57, 58])('show %i sold of a hundred as that percentage', (total_sales) => {
    const seckill = { state: 1 as const, spec: [{ spec_id: 1, price: 1, n_available: 100 - total_sales }] }
    expect(card({ seckill, total_sales })?._seckill_pec).toBe(total_sales)
  })

  it('hide the price of a group with resale until it starts', () => {
    const over_group = { state: 0 as const, spec: [{ spec_id: 2, group_price: 12990 }] }
    // Each digit of 129 becomes a question mark, so the length of the price still shows.
    expect(card({ over_group })).toMatchObject({ _price_int: '???', _price_dec: '' })
  })

  it('have no prices without specs', () => {
    expect(card({ spec: [] })).toEqual({ ...goods, spec: [] })
    expect(getPrice(null)).toEqual([])
    // Parsing gives an untyped value, which lets a null entry past the type check; such entries
    // are dropped.
    expect(getPrice(JSON.parse('[null]'))).toEqual([])
  })

  it('name a promotion only while it runs, and leave the goods as they were', () => {
    // Both offsets are in seconds from NOW, as the market's times are in seconds.
    const hours = (begin: number, end: number) => ({
      common_market: {
        market_id: 1,
        market_type: 'period_discount' as const,
        market_state: 1 as const,
        market_config: {
          trepeat_begin: NOW.getTime() / 1000 + begin,
          trepeat_end: NOW.getTime() / 1000 + end,
        },
      },
    })
    const running = hours(0, 60)
    expect(card(running)).toMatchObject({
      _show_market_tag: true,
      common_market: { market_config: { _state: 1 } },
    })
    // The state is worked out on a copy; writing it into the input would show here.
    expect(running).toEqual(hours(0, 60))
    // The end is exclusive, so a period that ends exactly now is already off.
    expect(card(hours(-60, 0))).not.toHaveProperty('_show_market_tag')
    // Other market types have no hours; their market_state alone decides whether they run.
    expect(card({ common_market: { market_type: 'rebate', market_state: 1 } })).toHaveProperty(
      '_show_market_tag',
    )
  })
})

it('a layout finds display filters and nothing else, and no value breaks one', () => {
  // On an ordinary object the first three names would find inherited members, and a layout could
  // then call them as filters.
  for (const name of ['__proto__', 'constructor', 'toString', 'round']) {
    expect(displayFilters[name]).toBeUndefined()
  }
  // Layout values aren't checked by type, so each filter must cope with every kind, given without
  // options.
  for (const filter of Object.values(displayFilters)) {
    for (const value of [undefined, null, '', 'text', 5, true, {}, []]) {
      expect(() => filter?.(value)).not.toThrow()
    }
  }
})
