/*
 * Checks what the goods page derives from a goods record: its link, prices, schedule, share info
 * and buttons. Outside the link tests, `goodsOf` merges a partial record into a plain goods that
 * can be bought and passes it through `toGoodsDetail`, so that mapping is tested together with the
 * rules built on it. The schedule gets the fixed `NOW`, which keeps its deadlines exact. Amounts
 * go in as hundredths of a yuan and come out as texts in yuan.
 */
import { describe, expect, it } from 'vitest'
import { toGoodsDetail } from '@/areas/goods/toGoodsDetail'
import type { GoodsRecord } from '@/common/api/goods'
import type { MarketConfig, MarketType } from '@/common/api/market'
import { TOLERANCE_MS } from '@/common/clock'
import type { PageQuery } from '@/platform/pages'
import { freshServices } from '../../../../tests/support/services'
import { getButtons, type Offer } from './buttons'
import { readLink } from './link'
import { getPriceBlock, type PriceBlock } from './prices'
import { getSchedule } from './schedule'
import { getShareInfo } from './sharing'

type Given = Partial<GoodsRecord>

/**
 * Both instants are written with +08:00, and expected texts such as "08:01" and "21日 09:30" are
 * wall-clock times of that offset.
 */
const NOW = new Date('2030-05-20T08:00+08:00').getTime()
const TOMORROW = new Date('2030-05-21T09:30+08:00').getTime()

/**
 * Spec 2 is the cheaper one and has no profit. Without an activity the block therefore shows 90
 * and no earnings, although spec 1 stands first and earns 500.
 */
const specs = (n_available: number) => [
  { spec_id: 1, price: 10_000, profit: 500, n_available },
  { spec_id: 2, price: 9000, origin_price: 12_000, n_available },
]
const goodsOf = (given: Given) =>
  toGoodsDetail({ goods_id: 1, allow_cart: 1, allow_buy: 1, spec: specs(5), ...given })

/**
 * `t_begin` is in milliseconds. `count_down` is too, except in a share, where the schedule takes
 * it as seconds: 90_500 means 90.5 seconds in a flash sale and about 25 hours in a share.
 */
const timed = (state: 0 | 1) => ({ state, t_begin: TOMORROW, count_down: 90_500 })
/**
 * Prices spec 1 alone. Spec 2 then drops out of the comparison, except in a period discount, where
 * it still competes at its ordinary 90.
 */
const priced = [{ spec_id: 1, price: 8000, n_available: 3, profit: 0 }]
const sale = (state: 0 | 1) => ({ ...timed(state), spec: priced })
/**
 * The team price of spec 2 is 128.5, above its ordinary 90. The lowest team price is thus the 70
 * of spec 1, and `price_single` must be the 100 of that same spec, not the lowest ordinary price.
 */
const team = (state: 0 | 1) => ({
  ...timed(state),
  num: 3,
  spec: [
    { spec_id: 1, group_price: 7000 },
    { spec_id: 2, group_price: 12_850 },
  ],
})
const newUser = (state: 0 | 1) => ({ new_user_act: { ...timed(state), spec_list: priced } })
const market = (market_type: MarketType, market_config: MarketConfig): Given => ({
  common_market: { market_type, market_state: 1, market_config, spec: priced },
})
/**
 * The count of seconds decides whether buying is open; the begin time only supplies the text.
 */
const opensIn = (seconds: number): Given => ({
  regular_sale: { tips: { next_begin_time: TOMORROW / 1000, next_count_down_sec: seconds } },
})
const soldOut = { spec: specs(0) }

describe('the link', () => {
  it.each([
    [
      '{"foreignId":7,"scene":"live","offerId":5,"coupon_id":1,"address":{},"page":"/x"}',
      { foreignId: 7, scene: 'live', offerId: 5 },
    ],
    ['{"foreignId":{"a":1}}', {}],
    ['null', undefined],
    ['{', undefined],
  ])('takes only the live room from %s', (room, taken) => {
    // `toEqual` treats a key that is undefined like a missing one, so a rejected id may be either.
    expect(readLink({ room: encodeURIComponent(room) }).room).toEqual(taken)
  })

  it('reads any `disabled` as one, and an unknown shelf state as none', () => {
    expect(readLink({ disabled: '0', manage_state: '5' })).toMatchObject({
      btnDisabled: true,
      manage_state: -1,
    })
  })
})

// Fields that a row leaves out are not checked. For the secret price, "??" is compared as 99, so
// the price with fewer digits wins, and `price_single` shows that spec 1 was taken. An activity
// that prices no spec yet falls back to the ordinary prices, hence 90.
it.each<[string, Given, Partial<PriceBlock>]>([
  ['the cheapest spec', {}, { price: '90', origin: '120', earn: '', hasmore: true }],
  ['a team', { group: team(1) }, { price: '70', price_single: '100', hasmore: true }],
  ['a secret price', { over_group: team(0) }, { price: '??', price_single: '100' }],
  [
    'a flash sale of one spec, which earns nothing',
    { seckill: sale(0) },
    { price: '80', origin: '100', earn: '' },
  ],
  ['an offer that has no prices yet', newUser(0), { price: '90' }],
  ['an open discount', market('period_discount', { trepeat_begin: 1, trepeat_end: 9e9 }), { price: '80' }],
  [
    'an announced discount',
    market('period_discount', { trepeat_begin: 8e9, trepeat_end: 9e9 }),
    { price: '90' },
  ],
  [
    'units',
    {
      unit_list: [
        {
          unit_id: 1,
          spec_list: [
            { spec_id: 1, price: 950 },
            { spec_id: 2, price: 990, origin_price: 1100 },
          ],
        },
      ],
    },
    { price: '9.5', origin: '11', hasmore: true },
  ],
  ['no specs', { spec: [] }, { price: '', hasmore: false }],
])('prices %s', (_, given, block) => {
  expect(getPriceBlock(goodsOf(given))).toMatchObject(block)
})

// The third item is the start and the fourth the countdown, as tip and deadline. A start on the
// day of `NOW` has no day in front: 60_000 ms after 08:00 gives "08:01". A block that is on is
// asked before the market, and the flash sale before the share.
it.each<[string, Given, string, [tip: string, until: number]?]>([
  [
    'an announced flash sale before a share',
    { seckill: sale(0), share: sale(1) },
    '21日 09:30',
    ['距开始仅剩', NOW + 90_500],
  ],
  ['a share, in seconds', { share: sale(1) }, '', ['距结束仅剩', NOW + 90_500_000]],
  ['a start without a count', { group: { ...team(0), count_down: 0, t_begin: NOW + 60_000 } }, '08:01'],
  [
    'an announced discount',
    market('period_discount', { trepeat_notice: 1, trepeat_begin: TOMORROW / 1000 }),
    '21日 09:30',
    ['距开始仅剩', TOMORROW],
  ],
  [
    'a pre-sale',
    market('pre_sell', { full_pay_begin: 1, full_pay_end: TOMORROW / 1000 }),
    '',
    ['距结束仅剩', TOMORROW],
  ],
])('times %s', (_, given, start, countdown) => {
  const schedule = getSchedule(goodsOf(given), NOW)
  expect([schedule.start, schedule.countdown && Object.values(schedule.countdown)]).toEqual([
    start,
    countdown,
  ])
})

const lessons = (...times: number[]): Given => ({
  contents: times.map((un_lock_time, content_id) => ({ content_id, un_lock_time })),
})

// Crowd and lesson times are in milliseconds, market times in seconds, hence the divisions by
// 1000. The earliest time still ahead wins, so the lesson at `NOW` + 60_000 comes before the one
// tomorrow.
it.each<[string, Given, number?]>([
  ['a crowd funding that begins', { crowd: { state: 0, t_begin: TOMORROW, remain: 0 } }, TOMORROW],
  ['one that ends', { crowd: { state: 1, t_begin: 1, remain: 60 } }, NOW + 60_000],
  ['a pre-sale that can be paid', market('pre_sell', { full_pay_begin: TOMORROW / 1000 }), TOMORROW],
  ['an unannounced discount', market('period_discount', { trepeat_begin: TOMORROW / 1000 }), TOMORROW],
  ['gifts that begin', { common_market: { market_type: 'present', t_start: TOMORROW / 1000 } }, TOMORROW],
  ['gifts that end', { common_market: { t_start: 1, t_end: TOMORROW / 1000 } }, TOMORROW],
  ['the next lesson that opens', lessons(-1, NOW - 60_000, TOMORROW, NOW + 60_000), NOW + 60_000],
  ['nothing that has passed', { ...lessons(NOW - TOLERANCE_MS), crowd: { state: -1, remain: 0 } }],
])('asks again shortly after %s', (_, given, time) => {
  // In the last row the lesson's time plus the tolerance is exactly `NOW`. That is not later than
  // `NOW`, so nothing is left to wait for and both sides are undefined.
  expect(getSchedule(goodsOf(given), NOW).next).toBe(time && time + TOLERANCE_MS)
})

// The offer shared here has id 3. If it runs, may be shared and has pieces, its id replaces the
// one in the link; otherwise the link's id is kept. The title names the price only when the
// resulting id is the offer's own, so "2" without permission stays in the address but brings no
// price.
it.each<[string, object, string, string, link?: PageQuery]>([
  ['that runs', {}, '专属群购价 ￥80 茶', '3'],
  ['that the user may not share', { has_auth: 0 }, '茶', ''],
  ['that begins later', { state: 0 }, '茶', ''],
  ['without pieces', { spec: [{ spec_id: 1, price: 8000, n_available: 0 }] }, '茶', ''],
  ['that the page was opened with', { has_auth: 0 }, '专属群购价 ￥80 茶', '3', { gb_id: '3' }],
  ['that follows the one of the link', {}, '专属群购价 ￥80 茶', '3', { gb_id: '2' }],
  ['that follows it, but not for this user', { has_auth: 0 }, '茶', '2', { gb_id: '2' }],
])('shares the group price of an offer %s', (_, given, title, gb_id, query = {}) => {
  const { services } = freshServices()
  const share = { ...sale(1), gb_id: 3, has_auth: 1, ...given } as GoodsRecord['share']
  const info = getShareInfo(services, goodsOf({ goods_name: '茶', share }), readLink(query))
  // The address of the goods page travels encoded in the `url` parameter of the outer one, so the
  // query has to be parsed twice to reach `gb_id`.
  const inner = new URLSearchParams(info.path?.split('?')[1]).get('url') ?? ''
  expect([info.title, new URLSearchParams(inner.split('?')[1]).get('gb_id') ?? '']).toEqual([title, gb_id])
})

// Three days are 3 × 24 × 3600 = 259_200 seconds. That count still gives a deadline; one second
// more gives none.
it('counts down to a regular sale from three days before it', () => {
  const until = (seconds: number) => getSchedule(goodsOf(opensIn(seconds)), NOW).regularSale.until
  expect([until(259_200), until(259_201)]).toEqual([NOW + 259_200_000, undefined])
})

// The optional third item overrides the flags of the offer, which otherwise stands for a buyer who
// is no dealer and has no policy.
it.each<[Given, string, Partial<Offer>?]>([
  [{ seckill: sale(1) }, '加入购物车>cart 立即购买>buy 分享'],
  [{}, '加入购物车>cart', { isDealer: true, hasPolicy: true }],
  [market('pre_sell', {}), '立即购买>buy', { isDealer: true, hasPolicy: true }],
  [{ allow_cart: 0 }, '立即购买>buy', { isDealer: true, hasPolicy: true }],
  [{ allow_cart: 0, allow_buy: 0 }, '', { isDealer: true, hasPolicy: true }],
  [{ ...soldOut, goods_type: 'free' }, '[商品已领完]'],
  [{ ...soldOut, ...opensIn(9e5) }, '加入购物车>cart 分享'],
  [{ allow_cart: 0, allow_buy: 0, buy_limit_msg: '仅展示' }, '敬请期待>buy 分享 [仅展示]'],
  [{ limited_buy: 1, allow_cart: 0, group: team(1) }, '分享'],
  [{ limited_buy: 1, allow_cart: 0 }, '[该商品不支持购买]', { isDealer: true }],
  [{ crowd: { state: -1 } }, '[众筹已结束]'],
  [{ crowd: { state: 0, t_begin: TOMORROW } }, '原价购买>buy 21日 09:30开始'],
  [{ group: team(1) }, '100单独购>single 703人团>buy'],
  [{ ...soldOut, group: team(1) }, '[已售罄]'],
  [{ over_group: team(0) }, '[拼团未开始]'],
  [{ over_group: { ...team(1), permit_purchased_separately: 1 } }, '100单独购>single 70一键拼团>buy'],
  [{ ...soldOut, seckill: sale(0) }, '21日 09:30开抢'],
  [newUser(0), '原价购买>buy 21日 09:30开抢'],
  [newUser(1), '立即购买>buy 分享'],
  [market('pre_sell', {}), '立即购买>buy 分享'],
  [{ share: sale(1) }, '原价购买>buy 分享群购价'],
  [{ share: { ...sale(1), group: { group_id: 1 } } }, '立即抢购>buy 分享群购价'],
  [{ share: { ...sale(1), spec: [] } }, '原价购买>buy [商品已售罄]'],
])('offers %#: $1', (given, expected, more) => {
  const goods = goodsOf(given)
  // Prices and schedule come from the same goods, so a row fails as well when one of those rules
  // changes.
  const buttons = getButtons({
    goods,
    prices: getPriceBlock(goods),
    schedule: getSchedule(goods, NOW),
    isDealer: false,
    isMiniProgram: false,
    hasPolicy: false,
    hideEarnBtn: false,
    ...more,
  })
  // Words a button as price, text and `>` with the kind of purchase; a dead one is put in
  // brackets. "703人团>buy" is therefore the price 70 followed by "3人团", not a price of 703.
  const worded = buttons.map(({ look, price = '', text, purchase }) =>
    look === 'dead' ? `[${text}]` : `${price}${text}${purchase ? `>${purchase}` : ''}`,
  )
  expect(worded.join(' ')).toBe(expected)
})
