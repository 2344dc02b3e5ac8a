/*
 * Checks ordering from preview to payment and on to cancelling, refunding and shipping. A helper
 * opens a fresh place and gives a user who can preview and create orders paid from the balance.
 * The tests compare the previewed price with that of the stored order, and compare money, points,
 * stock and coupons before and after. Several end by checking that the books are still in order,
 * and the later ones cover a dealer's cloud stock and teams that run out of time.
 */
import { expect, test } from 'vitest'
import type { OrderBody, OrderBodyItem } from '@/common/api/checkout'
import { readAccount, userAccount } from '../../model/accounts'
import { sum } from '../../model/amounts'
import { addToCart, cartItems } from '../../model/carts'
import { DAY } from '../../model/clock'
import {
  cancelOrder,
  findOrder,
  type Order,
  orders,
  ordersOfPayment,
  refundOrder,
  shipOrder,
} from '../../model/orders'
import { cloudStock, shopStock, stockOf } from '../../model/stock'
import { expectBooksInOrder, openPlace, passTime, refusalOf } from '../../model/testing'
import { digest } from '../../passwords'
import { callAs } from '../../testing'
import type { Place } from '../../world'
import { payBack } from '../afterSale/testing'
import { isSeller } from '../order/roles'

/**
 * The goods id is the spec id without its last digit, so spec 101600 belongs to goods 10160.
 */
const item = (spec_id: number, num = 1, more?: Partial<OrderBodyItem>): OrderBodyItem => ({
  goods_id: Math.floor(spec_id / 10),
  spec_id,
  num,
  ...more,
})
/**
 * A line claimed through a promotion, which has to name the one it comes from.
 */
const present = (spec_id: number, market_id: number, num = 1) =>
  item(spec_id, num, { is_present: true, market_id })

/**
 * The headers go with the preview and create calls. The dealer tests use them to name the policy.
 */
function shopAt(company = 'mall', headers: Record<string, string> = {}) {
  const place = openPlace(company)
  const user = { ...place, userId: place.tenant.companyId + 1 }
  const toBody = (items: OrderBodyItem[], more?: Partial<OrderBody>): OrderBody => ({
    items,
    logistics_type: 'express',
    addr_id: 301,
    ...more,
  })
  const byBalance = { payment: 'balance', payment_detail: 'balance' }
  return {
    user,
    preview: (items: OrderBodyItem[], more?: Partial<OrderBody>) =>
      callAs(user, 'POST /api/order/preview', toBody(items, more), headers),
    // Answers with the order as it is stored, found by the id in the response, so tests see more
    // than the request returns. A wrong password can be passed to make the payment fail.
    create(items: OrderBodyItem[], more?: Partial<OrderBody>, password = '123456') {
      const body = {
        ...toBody(items, more),
        ...byBalance,
        pay_password: digest(password),
      }
      return findOrder(user, Number(callAs(user, 'POST /api/order/create', body, headers).order_id))
    },
  }
}

// Totals are written as sums to show their parts. Three pieces at 3200 make 9600 and carry 600 of
// freight, while four make 12,800, lose the rebate of 1000 and carry no freight.
test.each<[string, OrderBodyItem[], number, Partial<OrderBody>?]>([
  ['a rebate below its tier, with freight', [item(101600, 3)], 9600 + 600],
  ['freight to another city', [item(101600)], 3200 + 1000, { addr_id: 302 }],
  ['a rebate', [item(101600, 4)], 12_800 - 1000],
  ['a repeating rebate, up to its cap', [item(101620, 10)], 45_000 - 4500],
  ['a discount by pieces', [item(101630, 8)], 17_600 * 0.75],
  ['a package and one more', [item(101700, 4)], 2990 + 1200 + 600],
  ['no package of the same goods, where they must differ', [item(101670, 2)], 3380 + 600],
  ['a deposit, which counts for more than it is', [item(101750)], 29_800 - (5000 - 3000)],
  ['a flash sale', [item(101300)], 8960],
  ['a box of twelve', [item(101010, 2, { unit_id: 101012 })], 24 * 585],
  ['an add-on goods', [item(101710), present(101180, 1171)], 7600 + 590 + 600],
  ['a group', [item(101350)], 3150, { type: 'group', group: { group_id: 1135, og_id: '' } }],
  [
    'a part of a crowd funding',
    [item(101410)],
    100,
    { type: 'crowd', crowd: { crowd_id: 1141, support_type: 'part' } },
  ],
])('%s is priced, and ordered at that price', (_, items, total, more) => {
  const { preview, create } = shopAt()
  const { bill, amt_total, unsupported } = preview(items, more)
  expect([amt_total, unsupported]).toEqual([total, []])
  // Where the preview has a bill, its rows must add up to the total.
  if (bill?.length) expect(sum(bill, ({ amount }) => amount)).toBe(total)
  expect(create(items, more).total).toBe(total)
})

// The first column is a part of the expected message and also names the test. Each case starts
// from a newly opened shop.
test.each<[string, OrderBodyItem[], Partial<OrderBody>?]>([
  ['已售罄', [item(101040)]],
  ['活动库存不足', [item(101340)]],
  ['购买数量倍数为6', [item(101020, 7)]],
  ['仅限新用户购买', [item(101490)]],
  ['每周限购2件', [item(101030, 3)]],
  ['未满足活动条件', [item(101660), present(101180, 1166)]],
  ['超过可选数量', [item(101660, 2), present(101180, 1166), present(101181, 1166)]],
  ['只能选择一种', [item(101650, 2), present(101180, 1165), present(101190, 1165)]],
  ['用户不存在', [item(100000)], { belong_user_id: 9 }],
  ['实名信息', [item(101120)]],
  ['收货地址已失效', [item(100000)], { addr_id: 303 }],
  ['不支持此配送方式', [item(100000)], { logistics_type: 'store' }],
  ['优惠券不可用', [item(101600)], { coupon_id: 612 }],
  ['抵扣已变化', [item(101600)], { point_num: 3000 }],
  ['数量不正确', [item(100000, 1.5)]],
])('an order is refused: %s', (why, items, more) => {
  const msg = expect.stringContaining(why)
  expect(() => shopAt().create(items, more)).toThrow(expect.objectContaining({ msg }))
})

/**
 * Gives back the full total and the full count of each line.
 */
const payBackWhole = (place: Place, order: Order) =>
  refundOrder(place, order, {
    amount: order.total,
    returned: order.lines.map(({ id, count }) => ({ lineId: id, count })),
  })

// Both ways of ending an order run through the same steps and must restore the same things.
test.each([
  ['cancelling', cancelOrder],
  ['paying it back whole', payBackWhole],
])('a split order uses up its coupon, points and cart lines, and %s gives them back', (_, end) => {
  const { user, preview, create } = shopAt()
  const cart = { userId: user.userId, type: 'default' } as const
  // Copied before the test adds its own lines, as the cart must come back to exactly this list
  // once they are ordered.
  const others = [...cartItems(user, cart)]
  const items = [item(101600, 4), item(101740)]
  for (const { spec_id, num } of items)
    addToCart(user, cart, { shopId: 1001, specId: Number(spec_id), count: num })
  // A snapshot of what an order uses up. The coupon has no count to read, so the test looks for it
  // among those the preview offers.
  const holdings = () => ({
    money: readAccount(user, userAccount(user.userId)).available,
    points: readAccount(user, userAccount(user.userId, 'points')).available,
    stock: stockOf(user, shopStock(1001), 101600),
    hasCoupon: preview(items).coupon_list?.some(({ coupon_id }) => coupon_id === 612),
  })
  const before = holdings()
  const priced = preview(items, { coupon_id: 612, point_num: 2680 })
  // This comes to 12,580: the first goods less their rebate, plus the second, less 2000 for the
  // coupon and 2680 for as many points.
  const total = 12_800 - 1000 + 5460 - 2000 - 2680
  expect(priced).toMatchObject({ amt_total: total, n_split_order: 2, integral_info: { score: 2680 } })

  const body = { coupon_id: 612, point_num: 2680, source: 'cart' }
  const count = orders(user).length
  // The wrong password must leave money, points, stock and coupon as they were, create no order,
  // and keep both lines in the cart.
  expect(() => create(items, body, '654321')).toThrow()
  expect([holdings(), orders(user).length, cartItems(user, cart).length]).toEqual([
    before,
    count,
    others.length + 2,
  ])

  // One payment covers the two orders that the split makes.
  const placed = ordersOfPayment(user, create(items, body).paymentId)
  // The points end at 0 because the 2680 used were the whole balance.
  expect(holdings()).toEqual({
    money: before.money - total,
    points: 0,
    stock: before.stock - 4,
    hasCoupon: false,
  })
  expect(cartItems(user, cart)).toEqual(others)
  // The same items can't be ordered from the cart a second time.
  expect(refusalOf(() => create(items, { source: 'cart' }))).toMatch('已经下单')

  // The coupon served both orders, so it returns when the second one has ended, not after the
  // first.
  const couponsAfterEach = placed.map((order) => {
    end(user, order)
    return holdings().hasCoupon
  })
  expect(couponsAfterEach).toEqual([false, true])
  // With both orders ended, the snapshot must match the first one in full.
  expect(holdings()).toEqual(before)
  expectBooksInOrder(user)
})

// The order has two lines, the bought goods and a gift, and just the first is sent back. The
// points must return all the same, without waiting for the gift.
test('an order whose money came back gives its points back, though its gift stays', () => {
  const { user, create } = shopAt()
  const points = () => readAccount(user, userAccount(user.userId, 'points')).available
  const before = points()
  const order = create([item(101660, 2), present(101180, 1166)], { point_num: 2360 })
  expect(points()).toBe(before - 2360)
  shipOrder(user, order)
  payBack(user, order, order.lines.slice(0, 1))
  expect(points()).toBe(before)
})

test("a dealer's cloud stock is taken first where the pool says so, and earns no gifts", () => {
  const { user, preview, create } = shopAt('dealer', { 'x-policy': '502' })
  const type = 'replenish'
  // Two of the four pieces come out of cloud stock, which leaves 2 × 1560 = 3120 to pay. The gift
  // is reported as unsupported instead of making the preview fail.
  expect(preview([item(201660, 4), present(201180, 2166, 2)], { type })).toMatchObject({
    amt_total: 2 * 1560,
    cloud_deduction: [{ spec_id: 201660, num: 2 }],
    unsupported: [{ spec_id: 201180, present_market_id: 2166 }],
  })
  create([item(201660, 4), present(201180, 2166)], { type })
  // The order has used up the two pieces in cloud stock, so an order of type agent, previewed
  // next, finds nothing left to ship.
  expect(stockOf(user, cloudStock(user.userId, 502), 201660)).toBe(0)
  expect(preview([item(201660)], { type: 'agent' }).unsupported).toMatchObject([{ msg: '云仓库存不足' }])
})

test('a dealer orders into cloud stock without an address, and ships an order of a member out of it', () => {
  const header = { 'x-policy': '501' }
  const { user, create } = shopAt('dealer', header)
  const paying = { payment: 'balance', pay_password: digest('123456') }
  const body = { items: [item(200000, 3)], logistics_type: 'express', addr_id: null, ...paying } as const
  // The items are spread into a new array because "as const" makes the original readonly.
  const answer = callAs(user, 'POST /api/reserve/commit', { ...body, items: [...body.items] }, header)
  expect(findOrder(user, Number(answer.order_id))).toMatchObject({
    kind: 'reserve',
    state: 'waiting',
    poolId: 501,
  })

  // Looks for an order that this user sells, that still has to be shipped, belongs to a pool and
  // hasn't been handed on.
  const source = orders(user).find(
    (order) => isSeller(user, order) && order.state === 'toShip' && order.poolId && !order.notes.handedOn,
  )
  const all = source?.lines.map(({ specId, count }) => item(specId, count)) ?? []
  // Called without arguments it ships the whole source order under policy 501. The refused cases
  // replace one argument at a time.
  const ship = (items = all, from = create) =>
    from(items, { type: 'agent', source_order_id: source?.id, addr_id: null })
  // Leaving out a line is refused, since the source order has to be shipped whole.
  expect(refusalOf(() => ship(all.slice(1)))).toMatch('全部商品')
  expect(refusalOf(() => ship(all, shopAt('dealer', { 'x-policy': '502' }).create))).toBe('订单不属于该政策')
  // Nothing is paid, and the address is taken from the source order because the request has none.
  expect(ship()).toMatchObject({ total: 0, to: null, delivery: { address: source?.delivery.address } })
  // The shipment above has dealt with the source order, so a second one is refused.
  expect(refusalOf(ship)).toBe('该订单不能云仓发货')
})

// With one join allowed, the order fails along with its first team. With 2 or -1 it goes on
// waiting after that team is gone.
test.each([
  [1, 'failed'],
  [2, 'waiting'],
  [-1, 'waiting'],
])('an over-group order that may join %i times is %s when its first team has run out', (join_num, state) => {
  const { user, create } = shopAt()
  const over_group = { market_id: 1138, og_id: '', join_num }
  const { id } = create([item(101380)], { type: 'over_group', over_group })
  // A day is enough for the first team to run out of time.
  passTime(user, DAY)
  expect(findOrder(user, id).state).toBe(state)
  expectBooksInOrder(user)
})
