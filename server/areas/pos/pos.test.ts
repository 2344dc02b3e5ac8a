/*
 * Makes sales at the till in a newly opened place and checks orders, stock, the store's account
 * and the collection records. The helpers are functions because `place` is replaced before each
 * test, so they have to read the present one. `sell` creates an order from `body` and returns its
 * id, and `collected` returns the ids found among the collections. Where stock or money matters, a
 * test notes it before the sale and compares afterwards.
 */
import { beforeEach, expect, test } from 'vitest'
import type { OrderBody } from '@/common/api/checkout'
import type { PayParams } from '@/common/api/pay'
import { readAccount, shopAccount } from '../../model/accounts'
import { DAY, now, timeText } from '../../model/clock'
import { findGoods } from '../../model/goods'
import { findOrder } from '../../model/orders'
import { shopStock, stockOf } from '../../model/stock'
import { expectBooksInOrder, openPlace, passTime, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'
import type { Place } from '../../world'

const SHOP = 5002
const CASH = { payment: 'offline', payment_detail: 'cash' }
const CREDIT = { payment: 'none', payment_detail: 'none' }

let place: Place
beforeEach(() => {
  place = openPlace('admin')
})

/**
 * User 5004 acts unless a test names another.
 */
const user = (userId = 5004) => ({ ...place, userId })
/**
 * `unreachable` throws, so a missing spec fails the test at once instead of handing on undefined.
 */
const spec = () => findGoods(place, 50_000).specs[0] ?? expect.unreachable()
const items = (num = 2) => [{ shop_id: SHOP, goods_id: 50_000, spec_id: spec().id, num }]
const body = (more?: Partial<OrderBody> & PayParams) =>
  ({ type: 'shop_pos', logistics_type: 'none', items: items(), ...more }) as const
const sell = (more: Parameters<typeof body>[0], cashierId?: number) =>
  Number(callAs(user(cashierId), 'POST /api/order/create', body(more)).order_id)
const stock = () => stockOf(place, shopStock(SHOP), spec().id)
const funds = () => readAccount(place, shopAccount(SHOP)).total

function collected(filter: object) {
  // The end of the range is exclusive, so it reaches a day ahead to take in a sale made this very
  // moment.
  const range = { beginTime: timeText(now(place) - DAY), endTime: timeText(now(place) + DAY) }
  const { collectRecords } = callAs(user(), 'POST /api/shop/pos/collection/records', { ...range, ...filter })
  return collectRecords?.map(({ orderId }) => orderId)
}

test("a clerk's cash sale lowers the stock and is listed, and the store's account gets nothing", () => {
  const before = { stock: stock(), funds: funds() }
  const id = sell({ ...CASH, small_change_discount: 50 }, 5001)

  // A discount of 50 is below the limit of 100 in `quoteSale`, so it comes off the price of the
  // two pieces.
  expect(findOrder(place, id)).toMatchObject({ state: 'completed', total: spec().price * 2 - 50 })
  expect({ stock: stock(), funds: funds() }).toEqual({ ...before, stock: before.stock - 2 })
  // 5004 didn't make this sale and still has to find it in the list.
  for (const sellerId of [5001, 5004])
    expect(callAs(user(sellerId), 'GET /api/agent/order/list', { type: 'shop_pos' })[0]?.order_id).toBe(id)
  expect(collected({ collectUserId: 5001, offlinePaymentType: 'cash' })).toContain(id)
  expect(collected({ offlinePaymentType: 'selfWxPay' })).not.toContain(id)
  expect(collected({ collectUserId: 5004 })).not.toContain(id)
  expectBooksInOrder(place)
})

test('a customer who was entered by hand is known at the till, and their purchase to the cashier', () => {
  const phone = '13712345678'
  const extFields = Object.entries({ nickname: '许姐', phone }).map(([fieldName, fieldValue]) => ({
    frontFieldName: '',
    fieldName,
    fieldValue,
  }))
  callAs(user(5001), 'POST /api/shop/user/create', { pageName: 'create_customer', extFields })
  const [member] = callAs(user(5001), 'GET /api/vip/list', { phone })
  // If the member weren't found, `vip_user_id` would be undefined and the sale would go to a
  // walk-in buyer, so the customer's list of orders would miss it.
  const id = sell({ ...CASH, vip_user_id: member?.userId }, 5001)
  const [customer] = callAs(user(5001), 'GET /api/customer/list', { name: phone }) ?? []
  const customer_id = customer?.customer_id ?? 0
  expect(member?.vipName).toBe('许姐')
  expect(callAs(user(5001), 'GET /api/customer/order/list', { customer_id })).toMatchObject([
    { order_id: id },
  ])
})

test("a payer's code brings the store the money once the bank has answered", () => {
  const before = funds()
  const way = { payment: 'zhongjin', payment_detail: 'zjReverseScanWxPay' }
  const id = sell({ ...way, reverse_scan_code: '134567890123456789' })
  // Creating the order brings no money yet; the account may change only once `passTime` has run.
  expect(funds()).toBe(before)
  passTime(place, 1000)
  expect(funds()).toBe(before + spec().price * 2)
  expect(collected({})).not.toContain(id)
  expectBooksInOrder(place)
})

test('a sale whose code nobody scans is cancelled, and its goods are sold again', () => {
  const before = stock()
  const order_id = sell({ payment: 'zhongjin', payment_detail: 'zjScanWxPay' })
  callAs(user(), 'POST /api/order/pay/cancel', { order_id })
  callAs(user(), 'POST /api/order/cancel', { order_id })
  expect(stock()).toBe(before)
  expect(callAs(user(), 'GET /api/order/detail', { order_id })).toMatchObject({
    order_state: 0,
    pay_state_text: '已取消',
  })
  // A second sale has to go through after the cancelled one, or the call throws and fails the
  // test.
  sell(CASH)
  expectBooksInOrder(place)
})

test('the records are those of the store in which the app sells', () => {
  const shopNow = () => callAs(user(), 'GET /api/home/conf', {}).shop?.shop_id
  const id = sell(CASH)
  expect([shopNow(), collected({})?.includes(id)]).toEqual([SHOP, true])
  // The records follow the switch: the sale made in 5002 is no longer listed.
  callAs(user(), 'POST /api/shop/switch', { shopId: 5001 })
  expect([shopNow(), collected({})?.includes(id)]).toEqual([5001, false])
})

test("a store's guides see one another's sales, and nobody else does", () => {
  const order_id = sell(CASH, 5001)
  const open = (userId: number) => callAs(user(userId), 'GET /api/order/detail', { order_id })
  // 5006 didn't make the sale but counts as a seller of it, while 5008 is told that there is no
  // such order.
  expect(open(5006).user?.is_seller).toBe(true)
  expect(refusalOf(() => open(5008))).toBe('订单不存在')
})

test("a credit sale that is settled offline is among the collections, and not in the store's account", () => {
  const before = funds()
  const order_id = sell({ ...CREDIT, vip_user_id: 5008 })
  // A credit sale has collected nothing yet, so it is listed only after it is settled, under the
  // mark it was settled with.
  expect(collected({})).not.toContain(order_id)
  callAs(user(), 'POST /api/order/pay/new', { order_id, payment: 'offline', payment_detail: 'selfWxPay' })
  expect(collected({ offlinePaymentType: 'selfWxPay' })).toContain(order_id)
  expect(funds()).toBe(before)
  expectBooksInOrder(place)
})

// The first three rows meet the checks in `createSale`: credit without a member, a discount of
// 100, which is the first amount too large, and a guide who isn't among the store's. 'balance'
// isn't stopped by those checks, so there the unchanged stock matters most.
test.each([
  [CREDIT, 5004, '请选择会员'],
  [{ ...CASH, small_change_discount: 100 }, 5004, '抹零金额不正确'],
  [{ ...CASH, guider_ids: [5008] }, 5004, '导购不存在'],
  [{ payment: 'balance' }, 5004, '不支持该支付方式'],
  [CASH, 5008, '您不是该门店的员工'],
])('refuses %o by %i', (more, cashierId, msg) => {
  const before = stock()
  expect(refusalOf(() => sell(more, cashierId))).toBe(msg)
  expect(stock()).toBe(before)
})

test('the preview marks a line beyond the stock and leaves it out of the sum', () => {
  // One piece more than the stock gives the line an obstacle, so it adds 0 to the sum, though the
  // preview itself doesn't fail.
  expect(callAs(user(), 'POST /api/order/preview', body({ items: items(stock() + 1) }))).toMatchObject({
    amt_total: 0,
    unsupported: [{ spec_id: spec().id }],
  })
})
