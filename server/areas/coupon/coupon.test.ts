/*
 * Tests coupons together with what they touch: orders, the lottery, points and shops that join or
 * leave. Each test opens a place, acts on it as a user through `callAs`, and reads refusals as
 * their message, with undefined for success. `passTime` moves the clock where days matter. The
 * expected figures rest on seeded goods, offers and accounts, so changing those seeds calls for
 * changes here.
 */
import { expect, test } from 'vitest'
import { readAccount, userAccount } from '../../model/accounts'
import { findActivity } from '../../model/activities'
import { categories, isWithin } from '../../model/categories'
import { DAY } from '../../model/clock'
import { allGoods } from '../../model/goods'
import { completeOrder, findOrder, ordersOfPayment, refundOrder } from '../../model/orders'
import { priceFor } from '../../model/prices'
import { findOwnShop, findShop } from '../../model/shops'
import { expectBooksInOrder, openPlace, passTime, refusalOf } from '../../model/testing'
import { digest } from '../../passwords'
import { callAs } from '../../testing'
import { copiesOf } from '.'
import { covers } from './offers'

const userOf = (userId = 1001) => ({ ...openPlace(), userId })
/**
 * A spec id is the goods id with one more digit, so 101740 belongs to goods 10174. Each item is
 * bought three times.
 */
const orderOf = (...specIds: number[]) => ({
  items: specIds.map((spec_id) => ({ goods_id: Math.floor(spec_id / 10), spec_id, num: 3 })),
  logistics_type: 'express' as const,
  addr_id: 301,
  payment: 'balance',
  payment_detail: 'balance',
  pay_password: digest('123456'),
})

test('a coupon counts only for the goods in its scope, and is used up by their order', () => {
  const user = userOf()
  // Specs of goods 10000 and 10174.
  const [inScope, outside] = [100000, 101740]
  callAs(user, 'GET /api/coupon/take', { couponId: 606 })
  const create = (...specIds: number[]) =>
    callAs(user, 'POST /api/order/create', { ...orderOf(...specIds), coupon_id: 606 })
  expect(refusalOf(() => create(outside))).toBe('优惠券不可用')

  // This works only if the refused attempt left the coupon unused. One order id comes back, and
  // its payment leads to the other order.
  const { paymentId } = findOrder(user, Number(create(inScope, outside).order_id))
  // The goods end up in two orders under one payment, and the whole 1500 comes off the order whose
  // goods are in scope.
  expect(ordersOfPayment(user, paymentId).map(({ discount }) => discount)).toEqual([1500, 0])
  expect(copiesOf(user, 606)).toMatchObject([{ state: 2 }])
})

test('a coupon for some categories reaches down to their goods, and one that excepts them does not', () => {
  const place = openPlace()
  // First-level categories are those without a parent.
  const firstLevel = categories(place).filter(({ parentId }) => !parentId)
  const answers = (couponId: number) =>
    firstLevel.slice(0, 3).map(({ id }) => {
      const goods = allGoods(place).filter(({ categoryId }) => isWithin(place, categoryId, id))
      // The set boils a category down to its distinct answers: [true] means that all its goods are
      // covered, and a mixed category would show both values.
      return [...new Set(goods.map((one) => covers(place, couponId, one)))]
    })
  // Of the first three categories, coupon 607 covers the first two and 609 only the second.
  expect(answers(607)).toEqual([[true], [true], [false]])
  expect(answers(609)).toEqual([[false], [true], [false]])
})

// The last entry is the expected message; undefined stands for an order that goes through.
test.for([
  ['江苏省', '南京市', '玄武区', undefined],
  ['西藏自治区', '拉萨市', '城关区', '优惠券不可用'],
] as const)('a freight coupon keeps to its regions: %s', ([province, city, county, refused]) => {
  const user = userOf()
  const address = { name: '周雨桐', phone: '13757100003', province, city, county, detail: '北京路1号' }
  const addr_id = Number(callAs(user, 'POST /api/user/address/create', address).addr_id)
  callAs(user, 'GET /api/coupon/take', { couponId: 604 })
  // `addr_id` comes after the spread so that the new address replaces 301.
  const create = () => callAs(user, 'POST /api/order/create', { ...orderOf(101600), addr_id, coupon_id: 604 })
  expect(refusalOf(create)).toBe(refused)
})

test('a code gives its coupon once, and no other way does', () => {
  const user = userOf()
  // Written in lower case on purpose: the endpoint turns the code into capitals before it
  // compares.
  const redeem = () => callAs(user, 'GET /api/user/coupon/redeem', { redeem_code: 'vip888' }).state
  // The coupon exists but is not in the coupon centre, so taking it is answered as if it did not.
  expect(refusalOf(() => callAs(user, 'GET /api/coupon/take', { couponId: 607 }))).toBe('优惠券不存在')
  // The array is evaluated from left to right: the first call gives a copy (10), the second gives
  // none (11), and then the copies are counted.
  expect([redeem(), redeem(), copiesOf(user, 607).length]).toEqual([10, 11, 1])
})

test('a draw costs a chance and pays its prize; a code gives one more, once', () => {
  const user = userOf()
  const balance = () => readAccount(user, userAccount(user.userId)).available
  const before = balance()
  const draw = () => callAs(user, 'POST /api/lottery/draw', { id: 801 }).id
  const scan = () =>
    callAs(user, 'POST /api/lottery/chance/add', { code: 'A12345678', type: 'antifake_code' })
  // Three chances are used up in order, the third without a prize (-1), and the fourth draw is
  // refused.
  expect([draw(), draw(), draw(), refusalOf(draw)]).toEqual([2, 4, -1, '抽奖机会已用完'])
  scan()
  // The same code does not count twice, so there is one more draw and then none.
  expect([refusalOf(scan), draw(), refusalOf(draw)]).toEqual(['该防伪码已参与过抽奖', 1, '抽奖机会已用完'])
  // Measured before the next day's draw, so 188 and the one coupon are what the four draws so far
  // have paid.
  expect([balance() - before, copiesOf(user, 608).length]).toEqual([188, 1])
  // A day later there is a chance again without a new code.
  passTime(user, DAY)
  expect(draw()).toBe(3)
  expectBooksInOrder(user)
})

test('an order earns its points when it is completed, and a refund takes them back', () => {
  const user = userOf()
  const figures = () => callAs(user, 'GET /api/user/integral/statistics', {})
  const order = findOrder(user, Number(callAs(user, 'POST /api/order/create', orderOf(101600)).order_id))
  // The 102 points of the new order are pending and not yet part of the 2680.
  expect(figures()).toMatchObject({ available: 2680, beUsed: 102 })
  completeOrder(user, order)
  refundOrder(user, order, { amount: 3200 })
  // Of the 102 points, 70 remain: the refund of 3200 takes back 32, one for each 100.
  expect(figures()).toMatchObject({ available: 2680 + 70, beUsed: 0 })
})

test('only its owner joins for a shop, and nothing that has ended', () => {
  const owner = userOf(1004)
  const shopId = findOwnShop(owner)?.shop_id ?? 0
  // Gives the message of the refusal, or undefined if the shop has joined.
  const join = (user: typeof owner, marketId: number, shop = shopId) =>
    refusalOf(() => callAs(user, 'GET /api/shop/market/enterin', { marketId, shopId: shop, state: 1 }))
  // Each refused call differs from the last one in a single point: the user, the shop or the
  // activity. The call that succeeds comes last, so the state read below is its doing.
  expect([
    join({ ...owner, userId: 1001 }, 1130),
    join(owner, 1130, shopId + 1),
    join(owner, 1133),
    join(owner, 1130),
  ]).toEqual(['您还没有店铺', '无权操作该店铺', '活动已结束', undefined])
  expect(callAs(owner, 'GET /api/market/seckill/detail', { marketId: 1130, shopId }).joinState).toBe(true)
})

test('a shop that leaves a promotion, a flash sale or a coupon sells without it, until it joins again', () => {
  const owner = userOf(1004)
  // The spread keeps the owner's place, so both users act in the same world.
  const buyer = { ...owner, userId: 1001 }
  const shopId = findOwnShop(owner)?.shop_id ?? 0
  const sale = findActivity(owner, 'seckill', 1130)
  // Gives six booleans for a shop: the flash sale in detail and price, the promotion in detail and
  // price, the coupon in the list, and the coupon accepted by an order. They are flat so that one
  // value can be ruled out for all of them.
  function offersIn(shop_id: number) {
    callAs(buyer, 'POST /api/user/in_shop', { shopId: shop_id })
    // Taken even where the shop has left, so that a refused order is due to the shop and not to a
    // missing coupon. The three rounds take three copies in all.
    callAs(buyer, 'GET /api/coupon/take', { couponId: 602 })
    const coupons = callAs(buyer, 'GET /api/coupon/goods/list', { goodsId: 10_000 })
    const detail = (goods_id: number) => callAs(buyer, 'GET /api/goods/detail', { goods_id, shop_id })
    const order = orderOf(100000)
    const items = order.items.map((item) => ({ ...item, shop_id }))
    const price = (specId: number) => priceFor(buyer, specId, { shopId: shop_id })
    return [
      [detail(sale.goodsId).seckill, price(sale.goodsId * 10).activity],
      [detail(10160).common_market, price(101600).promotion],
      coupons.some(({ coupon_id }) => coupon_id === 602),
      !refusalOf(() => callAs(buyer, 'POST /api/order/create', { ...order, items, coupon_id: 602 })),
    ]
      .flat()
      .map(Boolean)
  }
  function join(joins: boolean) {
    for (const marketId of [1130, 1160])
      callAs(owner, 'GET /api/shop/market/enterin', { marketId, shopId, state: Number(joins) })
    // Leaving is 2 here, but 0 for the activities above.
    callAs(owner, 'POST /api/shop/coupon/enterin', { couponId: 602, shopId, state: joins ? 1 : 2 })
  }
  join(false)
  expect(offersIn(shopId)).not.toContain(true)
  // Leaving concerns the owner's shop alone; the shop found without an id still has everything on
  // offer.
  expect(offersIn(findShop(owner).shop_id)).not.toContain(false)
  join(true)
  expect(offersIn(shopId)).not.toContain(false)
})

test('a coupon expires after its own days', () => {
  const user = userOf()
  for (const couponId of [602, 604]) callAs(user, 'GET /api/coupon/take', { couponId })
  passTime(user, 4 * DAY)
  const { list } = callAs(user, 'GET /api/user/coupon/list', { state: 1 })
  // After four days 602 has run out and 604 has not. 613 is there because it was seeded as
  // expired.
  expect(list.map(({ coupon_id }) => coupon_id)).toEqual([613, 602])
})
