/*
 * Plays whole visits through the endpoints, to pin down how the shop a user is in steers prices,
 * stock, the cart and orders. Each test opens a place of its own, so purchases and visits don't
 * leak between tests. The calls within a test build on each other: a visit decides what the next
 * call without a shop id shows.
 */
import { expect, test } from 'vitest'
import { findOrder } from '../../model/orders'
import { shopStock, stockOf } from '../../model/stock'
import { expectBooksInOrder, openPlace, refusalOf } from '../../model/testing'
import { digest } from '../../passwords'
import { callAs } from '../../testing'

/**
 * The spec whose price the agent changes; it is the first of goods 30001.
 */
const CROISSANT = 300_010
const SHOP = 3002

// Follows one purchase from price to stock. The agent's price of 1350 against the 1280 of shop
// 3001 is what tells the two shops apart in each step.
test('a customer of an agent sees, puts into the cart and pays for what that shop sells', () => {
  const place = openPlace('agent')
  const buyer = { ...place, userId: 3001 }
  const priced = { goodsId: 30_001, type: 'modify' as const, specs: [{ specId: CROISSANT, price: 1350 }] }
  // User 3004 owns the agent's shop, so the new price applies there and not in shop 3001.
  callAs({ ...place, userId: 3004 }, 'POST /api/shop/goods/update', priced)

  // A function, because the same request is made before and after the visit and must give
  // different answers.
  const shown = () => callAs(buyer, 'GET /api/goods/detail', { goods_id: 30_001 })
  expect(shown()).toMatchObject({ shop_id: 3001, spec: [{ price: 1280 }, {}] })
  // Naming the shop once is the visit; the next call names none and must still get that shop.
  callAs(buyer, 'GET /api/shop/info', { shop_id: SHOP })
  expect(callAs(buyer, 'GET /api/shop/info', {}).shop?.shop_id).toBe(SHOP)
  // Read before the purchase, as the starting point for the check that 2 pieces have left this
  // shop's stock.
  const held = stockOf(place, shopStock(SHOP), CROISSANT)
  expect(shown()).toMatchObject({ shop_id: SHOP, spec: [{ price: 1350, n_available: held }, {}] })

  const choice = { goods_id: 30_001, spec_id: CROISSANT, num: 2 }
  callAs(buyer, 'POST /api/cart/goods/add', { ...choice, cart_type: 'default' })
  const cartIn = (shop_id: number) =>
    callAs(buyer, 'GET /api/cart/goods/list', { shop_id, cart_type: 'default' })
  const line = { spec_id: CROISSANT, shop_id: SHOP, spec: { price: 1350 } }
  expect(cartIn(SHOP)).toMatchObject([line])
  // The line belongs to one shop's cart and must not show up in the other's.
  expect(cartIn(3001)).not.toContainEqual(expect.objectContaining({ shop_id: SHOP }))

  const body = {
    items: [{ ...choice, shop_id: SHOP }],
    logistics_type: 'express' as const,
    addr_id: 301,
    payment: 'balance',
    payment_detail: 'balance',
    pay_password: digest('123456'),
  }
  const order = findOrder(place, Number(callAs(buyer, 'POST /api/order/create', body).order_id))
  // Two pieces at 1350 make 2700, so the order took the agent's price, and its line draws on the
  // agent's stock.
  expect(order).toMatchObject({ shopId: SHOP, goodsAmount: 2700, lines: [{ from: shopStock(SHOP) }] })
  expect(stockOf(place, shopStock(SHOP), CROISSANT)).toBe(held - 2)
  // The same goods from two shops in one order must be refused with a request to order separately.
  const mixed = [...body.items, { ...choice, shop_id: 3001 }]
  expect(refusalOf(() => callAs(buyer, 'POST /api/order/create', { ...body, items: mixed }))).toMatch(
    '分开下单',
  )
  expectBooksInOrder(place)
})

test('a shop that has closed keeps nobody, and a visitor is not remembered', () => {
  const place = openPlace('agent')
  const enter = (userId: number, shop_id?: number) =>
    callAs({ ...place, userId }, 'GET /api/shop/info', { shop_id }).shop?.shop_id
  // The closed shop 3003 is shown when named, but the next call falls back to 3001.
  expect([enter(3001, 3003), enter(3001)]).toEqual([3003, 3001])
  // User id 0 is a visitor: the shop is shown when named and forgotten on the next call.
  expect([enter(0, SHOP), enter(0)]).toEqual([SHOP, 3001])
  // An owner starts in their own shop, yet a visit to 3001 outlasts that default.
  expect([enter(3004), enter(3004, 3001), enter(3004)]).toEqual([SHOP, 3001, 3001])
})

test('cash taken in the store that a link has named is on record there', () => {
  const guide = { ...openPlace('admin'), userId: 5004 }
  // The visit comes first, since the records asked for below carry no shop id and depend on where
  // the guide is.
  callAs(guide, 'POST /api/user/in_shop', { shopId: 5001 })
  const items = [{ goods_id: 50_000, spec_id: 500_000, num: 1, shop_id: 5001 }]
  const sale = { type: 'shop_pos', payment: 'offline', payment_detail: 'cash', items } as const
  const { order_id } = callAs(guide, 'POST /api/order/create', { ...sale, logistics_type: 'none' })
  // The span is wide enough to hold the sale whatever the clock of the place says.
  const times = { beginTime: '2000-01-01 00:00:00', endTime: '2999-01-01 00:00:00' }
  const { collectRecords } = callAs(guide, 'POST /api/shop/pos/collection/records', times)
  expect(collectRecords?.map(({ orderId }) => orderId)).toContain(order_id)
})
