/*
 * Checks how a goods is asked for and how the answer becomes prices, labels and a chosen spec. The
 * tests of getGoodsDetail go through services with canned answers and look at the request sent or
 * the goods returned; those on prices call toGoodsDetail directly through the detail helper. The
 * base spec costs 10000 fen, shown as '100', and the activities use other amounts, so each
 * expected price tells which source won.
 */
import { describe, expect, test } from 'vitest'
import type { CrowdActivity } from '@/common/api/activity'
import type { GoodsRecord } from '@/common/api/goods'
import type { MarketConfig, MarketType } from '@/common/api/market'
import { freshServices, malformed } from '../../../tests/support/services'
import { runningDiscount } from '../../../tests/support/shopping'
import { getGoodsDetail } from './getGoodsDetail'
import { toGoodsDetail } from './toGoodsDetail'

describe('the request', () => {
  // Both paths give the same answer, so a test can tell them apart only by what was sent.
  function server(data: GoodsRecord | null = { goods_id: 5 }) {
    return freshServices({ answers: { '/api/goods/detail': { data }, '/api/goods/resale/detail': { data } } })
  }

  test('carries only what has a value and is meant for the server', async () => {
    const { services, sent } = server()
    // Empty text, null and 0 all count as no value, while `action` and `activityData` are for the
    // app alone.
    const query = {
      goods_id: 5,
      crowd_id: '',
      group_id: null,
      gb_id: 0,
      action: 'common',
      activityData: { a: 1 },
    }
    await getGoodsDetail({ ...query, loading: true }, services).promise()
    // A resale has its own path, and three of its ids change their names on the way; `og_id` does
    // not. Values go out as texts.
    await getGoodsDetail(
      { goods_id: 5, shop_id: 7, market_id: 9, og_id: 3, action: 'resale' },
      services,
    ).promise()
    expect(sent.map(({ path, params }) => [path, params])).toEqual([
      ['/api/goods/detail', { goods_id: '5' }],
      ['/api/goods/resale/detail', { goodsId: '5', shopId: '7', marketId: '9', og_id: '3' }],
    ])
  })

  test.each([
    ['dealer', '501'],
    ['agent', undefined],
  ] as const)('names the pool in a %s company: %s', async (purpose, header) => {
    const { services, sent } = server()
    services.store.homeConfig = { app: { purpose } }
    // Set in both companies, so the missing header for the agent comes from the company's type and
    // not from a missing pool.
    services.warehouse.setPolicy({ policyId: 501 })
    await getGoodsDetail({ goods_id: 5 }, services).promise()
    expect(sent[0]?.headers['x-policy']).toBe(header)
  })

  test.each(['cloud', 'local'] as const)(
    'gives the stock and the price of the place in which the goods is sold: %s',
    async (stock) => {
      const { services } = freshServices({
        token: 'token',
        answers: {
          '/api/policy/bank/allaccount': {
            data: { policyList: [501, 502].map((policyId) => ({ policyId, policyEnable: 1 })) },
          },
          '/api/goods/detail': ({ headers, params }) => {
            // The low price and the stock come only if the request names both pool 502 and the
            // right stock type. A request without a stock type counts as local.
            const isThere = headers['x-policy'] === '502' && (params.stock_type ?? 'local') === stock
            const spec = [{ spec_id: 1, price: isThere ? 800 : 1000, n_available: isThere ? 9 : 0 }]
            // Pool and stock type are named in every answer, also in one asked of the wrong place,
            // so the right place can be learned from it.
            return { data: { goods_id: 5, policy_id: 502, stock_type: stock, spec } }
          },
        },
      })
      services.store.homeConfig = {
        app: { purpose: 'dealer' },
        mine: { warehouse: { hasPolicy: 1, showBtn: 1 } },
      }
      await services.warehouse.getPolicy()
      // 1000 fen and a stock of 0 would mean that the answer of the wrong place was kept.
      expect(await getGoodsDetail({ goods_id: 5 }, services).promise()).toMatchObject({
        n_available: 9,
        spec: [{ price: 800 }],
      })
    },
  )

  test('names the shop that a visitor sees, in companies of every type', async () => {
    const { services, sent } = server()
    services.store.shop = { shop_id: 9 }
    await getGoodsDetail({ goods_id: 5 }, services).promise()
    // No shop was asked for, so the 9 can only come from the store.
    expect(sent[0]?.params).toEqual({ goods_id: '5', shop_id: '9' })
  })

  test('fails for an answer without a goods', async () => {
    await expect(getGoodsDetail({ goods_id: 5 }, server(null).services).promise()).rejects.toEqual({
      msg: '商品不存在',
    })
  })
})

// The limits arrive in a second answer, apart from the goods. Whoever they leave out must pay the
// full 100 again, although the goods came with a running promotion at 70.
test.each([
  ['period_discount', { levelLimit: 1 }, '100'],
  ['period_discount', { joinLimit: 1 }, '100'],
  ['period_discount', {}, '70'],
  ['pre_sell', { levelLimit: 1 }, '100'],
  ['pre_sell', {}, '70'],
] as const)('whom a running %s leaves out with %j pays %s', async (market_type, limits, price) => {
  // The type is written after the spread, so it replaces the one of the ready-made discount.
  const common_market = { ...runningDiscount(1, 7000), market_type }
  const { services } = freshServices({
    answers: {
      '/api/goods/detail': { data: { goods_id: 5, spec: [SPEC], common_market } },
      '/api/goods/market/detail': { data: limits },
    },
  })
  const { spec, _poster_price } = await getGoodsDetail({ goods_id: 5 }, services).promise()
  // The poster's price may be a number or a text, so it is made a text before comparing.
  expect([spec[0]?._price, String(_poster_price)]).toEqual([price, price])
})

// A poster is seen by others. If they start from the same 10000 fen, the discount holds for them
// too; if their price is 12000, the poster shows that, while the user still pays 70.
test.each([
  ['everybody pays', 10000, '70'],
  ['only the user pays', 12000, 120],
])(
  'with a discount from what %s, and %s fen for others, the poster says %s',
  (_, poster_price, posterPrice) => {
    const spec = [{ ...SPEC, poster_price }]
    expect(detail({ spec, common_market: runningDiscount(1, 7000) })).toMatchObject({
      _poster_price: posterPrice,
      spec: [{ _price: '70' }],
    })
  },
)

// The server allows the cart in every row, so a 0 is decided here. In a 'social_mall' the selling
// shop has to be the shown one, and asking for another shop rules the cart out; a dealer may use
// it regardless of the shop.
test.each([
  ['what the shown shop sells', 'social_mall', {}, 9, 1],
  ['what only another shop sells', 'social_mall', {}, 4, 0],
  ['what is asked for in another shop, as for an old order', 'social_mall', { shop_id: 4 }, 9, 0],
  ["what an agent's shop sells as its own", 'agent', {}, 4, 1],
  ['what a live sells for another agent', 'agent', { shop_id: 4 }, 4, 0],
  ['what a dealer buys', 'dealer', { shop_id: 4 }, 4, 1],
] as const)(
  'whether %s goes into the cart of a company of the type %s',
  async (_, purpose, asked, shop_id, allow_cart) => {
    const { services } = freshServices({
      token: 'token',
      answers: { '/api/goods/detail': { data: { goods_id: 5, shop_id, allow_cart: 1 } } },
    })
    Object.assign(services.store, { homeConfig: { app: { purpose } }, shop: { shop_id: 9 } })
    expect(await getGoodsDetail({ goods_id: 5, ...asked }, services).promise()).toMatchObject({ allow_cart })
  },
)

/**
 * The profit of 500 fen is the '5' in `_earn` below, apart from the 300 of the activities.
 */
const SPEC = { spec_id: 1, price: 10000, profit: 500, n_available: 9 }
const detail = (more: Partial<GoodsRecord>) => toGoodsDetail({ goods_id: 5, spec: [SPEC], ...more })

describe('the prices of a spec', () => {
  // In seconds, like the windows of the promotions. They reach ten minutes to either side, far
  // more than the tests take.
  const now = Math.floor(Date.now() / 1000)
  const spec = [{ spec_id: 1, price: 8000, n_available: 2, profit: 300 }]
  // 12850 fen lies above the base price, so taking the lower of the two would not pass for the
  // group price.
  const teamSpec = [{ spec_id: 1, group_price: 12850 }]
  const market = (market_type: MarketType, market_config: MarketConfig): Partial<GoodsRecord> => ({
    common_market: { market_type, market_state: 1, market_config, spec: [{ spec_id: 1, price: 7000 }] },
  })
  const open = { trepeat_begin: now - 600, trepeat_end: now + 600 }

  // Each row names the activity, the fields to look at and the poster's price. A running flash
  // sale and a pre-sale replace `price` itself, while a period discount leaves it at 10000 and
  // changes only the shown text. A group that has not begun hides its price as '???'. Where a
  // discount and a flash sale run together, the discount wins and the sale leaves no trace.
  test.each<[string, Partial<GoodsRecord>, object, number | string]>([
    [
      'a running flash sale',
      { seckill: { state: 1, spec } },
      {
        price: 8000,
        _price: '80',
        _seckill_price: '80',
        _origin_price: '100',
        n_available: 2,
        _earn: '5',
        _earn_act: '3',
      },
      80,
    ],
    [
      'one that has not begun',
      { seckill: { state: 0, spec } },
      { _price: '100', _seckill_price: '80', n_available: 9 },
      100,
    ],
    [
      'one that is over',
      { seckill: { state: 2, spec } },
      { _price: '100', _seckill_price: undefined, _origin_price: undefined },
      100,
    ],
    [
      'a crowd funding',
      { crowd: { state: 1, spec: [{ spec_id: 1, crowd_price: 6000 }] } },
      { _price: '60', _earn_act: '0', _origin_price: undefined },
      60,
    ],
    ['a group that is over', { group: { state: 2, spec: teamSpec } }, { _group_price: undefined }, 100],
    [
      'an over-group',
      { over_group: { state: 1, spec: teamSpec } },
      { _price: '100', _group_price: '128.5' },
      '128.5',
    ],
    ['one that has not begun', { over_group: { state: 0, spec: teamSpec } }, { _group_price: '???' }, '???'],
    [
      'a share-group without its group',
      { share: { state: 1, spec } },
      { _price: '100', _share_price: '80', _n_available: 2, n_available: 9 },
      100,
    ],
    [
      'one with it',
      { share: { state: 1, spec, group: { group_id: 1 } } },
      { _price: '80', n_available: 2 },
      80,
    ],
    [
      'an offer for new users',
      { new_user_act: { state: 1, spec_list: spec } },
      { _price: '100', _new_price: '80' },
      '80',
    ],
    [
      'one that has not begun',
      { new_user_act: { state: 0, spec_list: spec } },
      { _new_price: undefined },
      100,
    ],
    [
      'a period discount, before a flash sale',
      { ...market('period_discount', open), seckill: { state: 1, spec } },
      { price: 10000, _price: '70', _market_origin_price: 10000, _seckill_price: undefined },
      '70',
    ],
    [
      'one outside its window',
      market('period_discount', { ...open, trepeat_begin: now + 300 }),
      { _price: '100', _market_price: '70' },
      100,
    ],
    ['a pre-sale', market('pre_sell', {}), { price: 7000, _price: '70' }, 70],
    [
      'one that has not begun',
      { common_market: { ...market('pre_sell', {}).common_market, market_state: 0 } },
      { price: 10000, _price: '100' },
      100,
    ],
    ['one whose balance lies ahead', market('pre_sell', { balance_end: now + 600 }), { price: 10000 }, 100],
  ])('%#: under %s', (_, blocks, wanted, posterPrice) => {
    const goods = detail(blocks)
    // Picks only the fields named in the row. One expected as undefined passes when it is missing
    // and fails when it holds a value.
    const fields = Object.keys(wanted).map((key) => [key, Reflect.get(goods.spec[0] ?? {}, key)])
    expect(Object.fromEntries(fields)).toEqual(wanted)
    // Strict about the type: the rows tell the number 80 from the text '80'.
    expect(goods._poster_price).toBe(posterPrice)
  })
})

// A label needs an activity that runs and has prices: a group with an empty spec list gets none,
// nor does a flash sale that has not begun.
test.each<[Partial<GoodsRecord>, string | undefined]>([
  [{ seckill: { state: 1, spec: [{ spec_id: 1, price: 8000 }] } }, '秒杀价'],
  [{ seckill: { state: 0, spec: [{ spec_id: 1, price: 8000 }] } }, undefined],
  [{ group: { state: 1, spec: [{ spec_id: 1, group_price: 8000 }] } }, '拼团价'],
  [{ group: { state: 1, spec: [] } }, undefined],
  [{ new_user_act: { state: 0, spec_list: [{ spec_id: 1, price: 8000 }] } }, undefined],
  [{ crowd: { state: 2, spec: [{ spec_id: 1, crowd_price: 8000 }] } }, undefined],
])("%j labels the poster's price: %s", (blocks, label) => {
  expect(detail(blocks)._poster_label).toBe(label)
})

// 4500 of 10000 is 45 percent. The shown percentage stops at 87.89, so 90 and 95 look the same,
// and a target of 0 gives 0 instead of a division by zero. Exactly 24 hours are still told in
// hours and 48 as 2 days; one hour is told as ending soon.
test.each<[Partial<CrowdActivity>, number, number, string]>([
  [{ crowd_amount: 4500, remain: 25 * 3600 }, 45, 45, '1天1小时'],
  [{ crowd_amount: 9500, remain: 24 * 3600 }, 95, 87.89, '24小时'],
  [{ crowd_amount: 4500, percent: 5000, remain: 48 * 3600 }, 90, 87.89, '2天'],
  [{ crowd_amount: 4500, min_amount: 0, remain: 3600 }, 0, 0, '即将结束'],
  [{ state: 0 }, 0, 0, '待开始'],
  [{ state: 2, remain: 9000 }, 0, 0, '已结束'],
])('a crowd funding of %o', (crowd, _percent, _show_percent, _remain) => {
  // `crowd` is spread last, so a row can replace the state and the target of 10000.
  const goods = detail({ crowd: { state: 1, min_amount: 10000, ...crowd } })
  expect(goods.crowd).toMatchObject({ _percent, _show_percent, _remain })
})

describe('a goods', () => {
  // The second spec has no stock figure, its own small picture and a list price, so it shows what
  // is filled in and what is kept.
  const two = [SPEC, { spec_id: 2, price: 900, origin_price: 1250, img: [{ pic_thumb: 'own' }] }]

  // Without an earlier goods, a single spec in stock is chosen by itself. With one, the earlier
  // spec is looked up by its id: in the reversed list spec 2 is found at 0, and null is the result
  // where it is gone, even if just one spec is left.
  test.each<[GoodsRecord['spec'], number | undefined, number | null]>([
    [[SPEC], undefined, 0],
    [[{ ...SPEC, n_available: 0 }], undefined, null],
    [two, 1, 1],
    [two, 0, null],
    [two, 2, null],
    [undefined, 1, null],
    [two.toReversed(), 1, 0],
    [[SPEC, { ...SPEC, spec_id: 3 }], 1, null],
    [[SPEC], 1, null],
  ])('%#: keeps the chosen spec where it can', async (spec, activeIndex, chosen) => {
    const { services } = freshServices({ answers: { '/api/goods/detail': { data: { goods_id: 5, spec } } } })
    // `known` is the goods as it was before the reload, with the index counted in its own list
    // `two`.
    const known = activeIndex === undefined ? undefined : { ...detail({ spec: two }), activeIndex }
    const goods = await getGoodsDetail({ goods_id: 5 }, services, known).promise()
    expect(goods.activeIndex).toBe(chosen)
  })

  test('sums its specs up, and lends them its picture', () => {
    const none = '/static/image/no-img.jpg'
    // The missing stock adds nothing to the 9, and the lowest price is the 900 fen of the second
    // spec. The second spec keeps its own small picture and borrows only the large one.
    expect(detail({ spec: two, logistics_fee: 1250 })).toMatchObject({
      n_available: 9,
      _low_price: 9,
      _poster_price: 9,
      _poster_origin_price: 12.5,
      _logistics_fee: '运费：12.5 元起',
      spec: [{ img: [{ pic_thumb: none }] }, { img: [{ pic_thumb: 'own', pic_origin: none }] }],
    })
  })
})

test.each(['pre_sell', 'period_discount'] as const)(
  'a spec keeps its price where the %s has null for it, in a goods without pictures',
  (market_type) => {
    // The types do not allow null here, but an answer may still hold it.
    const none = malformed(null)
    const { spec } = toGoodsDetail({
      goods_id: 5,
      head: none,
      spec: [{ spec_id: 1, price: 900 }],
      common_market: {
        ...runningDiscount(1, none),
        market_type,
      },
    })
    // Counted as a number, null would make the price 0, so the spec's own 900 fen have to stay for
    // both kinds of promotion.
    expect(spec).toMatchObject([{ price: 900, _price: '9' }])
  },
)
