/*
 * Checks freight from the outside, by calling endpoints as different users and comparing amounts
 * in fen or the text of a refusal. Most tests start from bind, which ties one goods to a template
 * of shop 1002 and hands back an owner, a buyer and a maker of order bodies. The expected amounts
 * follow from the seeded templates, so a change to those seeds shows up here.
 */
import { expect, test } from 'vitest'
import type { OrderBody } from '@/common/api/checkout'
import { DAY, dayText, now } from '../../model/clock'
import { setCarriage } from '../../model/freight'
import { findGoods, findSpec } from '../../model/goods'
import { findShop } from '../../model/shops'
import { openPlace, refusalOf } from '../../model/testing'
import { digest } from '../../passwords'
import { regionTree } from '../../regions'
import { callAs } from '../../testing'

const [GOODS, SPEC] = [10160, 101600]
/**
 * Template ids are the shop id times 100 plus a number, so both of these belong to shop 1002.
 */
const [BY_COUNT, BY_WEIGHT] = [100201, 100202]
const BY_BALANCE = { payment: 'balance', payment_detail: 'balance', pay_password: digest('123456') }
const zhejiang = regionTree.find(({ l }) => l === '浙江省')

function bind(tpl_id: number) {
  const place = openPlace()
  const owner = { ...place, userId: 1004 }
  const buyer = { ...place, userId: 1001 }
  // At 700 grams a piece, one piece fits in the first 1000 grams of the template by weight and two
  // don't.
  findSpec(place, SPEC).spec.weight = 700
  callAs(owner, 'POST /api/express/template/goods/add', { tpl_id, goods_ids: [GOODS] })
  const body = (num: number, shop_id = 1002): OrderBody => ({
    items: [{ goods_id: GOODS, spec_id: SPEC, num, shop_id }],
    logistics_type: 'express',
    addr_id: 301,
  })
  return { owner, buyer, body }
}

// The near rule applies: 600 for the first step and 200 for each further one. Four pieces cost 600
// + 3 * 200 = 1200. Three pieces weigh 2100 grams, which is 1100 over the first step; that counts
// as two more steps, so 600 + 2 * 200 = 1000.
test.for([
  [BY_COUNT, 1, 600],
  [BY_COUNT, 4, 1200],
  [BY_WEIGHT, 1, 600],
  [BY_WEIGHT, 3, 1000],
] as const)('under template %i, %i pieces travel for %i fen', ([tplId, num, freight]) => {
  const { buyer, body } = bind(tplId)
  expect(callAs(buyer, 'POST /api/order/preview', body(num)).amt_logistics).toBe(freight)
})

test('no order goes where its template does not deliver, and no city has two rules', () => {
  const { owner, buyer, body } = bind(BY_COUNT)
  const terms = { tpl_id: BY_COUNT, name: '外省', logistics_type: 'EXPRESS', type: 'piece' } as const
  // The type in terms has to stay piece, as the update refuses a change of type before it looks at
  // the regions.
  const closed = { ...terms, calculate_type: 'upward', non_deliver: [zhejiang?.d ?? 0], special: [] }
  callAs(owner, 'POST /api/express/template/update', closed)
  const paid = { ...body(1), ...BY_BALANCE }
  expect(refusalOf(() => callAs(buyer, 'POST /api/order/create', paid))).toMatch('不支持配送到该地区')

  // The rule names a city while non_deliver names its whole province. They clash because
  // checkRegions breaks a province down into its cities before it looks for duplicates.
  const rule = { region_id: [zhejiang?.c?.[0]?.d ?? 0], num: 1, carriage: 0, num_added: 1, carriage_added: 0 }
  const overlapping = { ...closed, special: [rule] }
  expect(refusalOf(() => callAs(owner, 'POST /api/express/template/update', overlapping))).toBe(
    '配送区域不能重复',
  )
})

test("a template in use stays, and another shop's can't be bound", () => {
  const { owner } = bind(BY_COUNT)
  const remove = () => callAs(owner, 'POST /api/express/template/delete', { tpl_id: BY_COUNT })
  expect(refusalOf(remove)).toBe('有关联商品，无法删除')
  // Template 100101 is shop 1001's. The goods themselves are in the owner's shop, so the refusal
  // comes from the check on the template.
  const foreign = { tpl_id: 100101, goods_ids: [GOODS] }
  expect(refusalOf(() => callAs(owner, 'POST /api/express/template/goods/add', foreign))).toBe(
    '无权操作该运费模板',
  )
})

test("a shop's delivery settings hold in that shop alone, and the company's where it has none", () => {
  const { owner, buyer, body } = bind(BY_WEIGHT)
  const freights = () =>
    [1001, 1002].map((shopId) => callAs(buyer, 'POST /api/order/preview', body(4, shopId)).amt_logistics)
  // Shop 1001 has no template for these goods yet, so it charges nothing. In shop 1002 four pieces
  // weigh 2800 grams: 600 + 2 * 200 = 1000.
  expect(freights()).toEqual([0, 1000])
  const company = { ...owner, userId: 1000 }
  callAs(company, 'POST /api/express/template/goods/add', { tpl_id: 100101, goods_ids: [GOODS] })
  // The company's template counts pieces, so four cost 600 + 3 * 200 = 1200. Shop 1002 keeps its
  // own choice by weight until that is removed below, and then falls back to this one.
  expect(freights()).toEqual([1200, 1000])
  callAs(owner, 'POST /api/express/template/goods/remove', { tpl_id: BY_WEIGHT, goods_ids: [GOODS] })
  expect(freights()).toEqual([1200, 1200])

  const pickUpOnly = { logisticsExpress: 0, logisticsStore: 0, logisticsSelfTake: 1 } as const
  const noTemplates = { expressTplId: '', shopTplId: '' } as const
  callAs(owner, 'POST /api/shop/goods/updateLogistics', { goodsId: GOODS, ...pickUpOnly, ...noTemplates })
  const buyIn = (shopId: number) =>
    refusalOf(() => callAs(buyer, 'POST /api/order/create', { ...body(1, shopId), ...BY_BALANCE }))
  // refusalOf gives undefined when the call goes through, so shop 1001 still sends by express.
  expect([buyIn(1001), buyIn(1002)]).toEqual([undefined, expect.stringMatching('不支持此配送方式')])
  // A preview doesn't refuse as an order does: it lists the goods as unsupported and leaves them
  // out of the total.
  expect(callAs(buyer, 'POST /api/order/preview', body(1))).toMatchObject({
    amt_total: 0,
    unsupported: [{ spec_id: SPEC, msg: '不支持此配送方式' }],
  })
})

test("a shop's own price is what its buyers see and pay, until it takes the goods off", () => {
  const { owner, buyer, body } = bind(BY_COUNT)
  const specs = [{ specId: SPEC, price: 4150 }]
  callAs(owner, 'POST /api/shop/goods/update', { type: 'modify', goodsId: GOODS, specs })
  const priceIn = (shop_id: number) =>
    callAs(buyer, 'GET /api/goods/detail', { goods_id: GOODS, shop_id }).price
  expect([priceIn(1002), priceIn(1001)]).toEqual([4150, 3200])
  const total = () => callAs(buyer, 'POST /api/order/preview', body(1)).amt_total
  expect(total()).toBe(4150 + 600)
  callAs(owner, 'POST /api/shop/goods/update_shelves', { type: 'off', goodsIds: [GOODS] })
  expect(total()).toBe(0)
})

// A degree of latitude is about 111 km, so the stores are roughly 1.1, 5.6 and 22 km away. The
// base is 400; beyond 3 km adds 300 and above 5000 grams adds 200. Exactly 5000 grams adds
// nothing, and values past the last band still pay that band's fee: 400 + 300 + 200 = 900.
test.for([
  { north: 0.01, grams: 5000, freight: 400 },
  { north: 0.05, grams: 5000, freight: 700 },
  { north: 0.01, grams: 5001, freight: 600 },
  { north: 0.2, grams: 30_000, freight: 900 },
])('a store $north degrees away brings $grams grams for $freight fen', ({ north, grams, freight }) => {
  const place = openPlace('agent')
  const [spec] = findGoods(place, 30000).specs
  Object.assign(spec ?? {}, { weight: grams })
  setCarriage(place, 3001, findGoods(place, 30000), { storeTplId: 300103 })
  const shop = findShop(place)
  Object.assign(shop, {
    address: { ...shop.address, longitude: '120.126', latitude: String(30.276 + north) },
  })
  // Tomorrow's slot lies ahead whatever the hour at which the test runs.
  const day = dayText(now(place) + DAY)
  const preview = callAs({ ...place, userId: 3001 }, 'POST /api/order/preview', {
    items: [{ goods_id: 30000, spec_id: spec?.id ?? 0, num: 1 }],
    logistics_type: 'store',
    addr_id: 301,
    intra_city: { deliver_start_time: `${day} 10:00`, deliver_end_time: `${day} 11:00` },
  })
  expect(preview.amt_logistics).toBe(freight)
})

test("a day's fee is settled once, and for the confirming shop alone", () => {
  const place = openPlace('agent')
  const days = (userId: number) =>
    callAs({ ...place, userId }, 'GET /api/logistics_fee/verification/list', {})
  const confirm = (userId: number, date: string) =>
    refusalOf(() => callAs({ ...place, userId }, 'POST /api/logistics_fee/verification/confirm', { date }))
  const [own, others] = [days(3004), days(3000)]
  for (const { date } of own) {
    expect([confirm(3001, date), confirm(3004, date), confirm(3004, date)]).toEqual([
      '您还没有店铺',
      undefined,
      '当日运费已核对',
    ])
  }
  // Also proves that the list wasn't empty, in which case the loop above would have checked
  // nothing.
  expect(new Set(own.map(({ state }) => state))).toContain('TO_PAY')
  // Cutting the three characters of TO_ turns TO_PAY into PAY_COMPLETED.
  expect(days(3004).map(({ state }) => state)).toEqual(own.map(({ state }) => `${state.slice(3)}_COMPLETED`))
  expect(days(3000)).toEqual(others)
})
