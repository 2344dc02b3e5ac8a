// @vitest-environment node
import { afterEach, expect, test } from 'vitest'
import { readAccount, shopAccount } from '../../model/accounts'
import { DAY } from '../../model/clock'
import { findOrder, orders, ordersOfPayment } from '../../model/orders'
import { cloudStock, stockOf } from '../../model/stock'
import { expectBooksInOrder, openPlace, passTime, refusal } from '../../model/testing'
import { digest } from '../../passwords'
import { findPerson } from '../../people'
import { tenants } from '../../tenants'
import { callAs } from '../../testing'
import type { Place } from '../../world'
import { toOrderRecord } from './record'

let place: Place
afterEach(() => expectBooksInOrder(place))

function open(company = 'mall') {
  place = openPlace(company)
  const as = (digit: number) => ({ ...place, userId: place.tenant.companyId + digit })
  return { buyer: as(1), seller: as(4), stranger: as(5) }
}

const stateOf = (orderId: number) => findOrder(place, orderId).state
const NOT_NOW = refusal('当前订单状态不允许此操作')

test.each(tenants.map(({ code }) => code.replace('velmora-', '')))(
  '%s has orders in every state',
  (company) => {
    const { buyer } = open(company)
    const states = new Set(orders(place).map((order) => toOrderRecord(buyer, order).order_state))
    expect([...states]).toEqual(expect.arrayContaining([0, 1, 2, 3, 4]))
  },
)

test('an order is told to its buyer, its seller and the leader of its buyer only', () => {
  const { buyer, seller, stranger } = open()
  const unknown = refusal('订单不存在')
  expect(callAs(seller, 'GET /api/order/detail', { order_id: 100_050 }).user?.is_seller).toBe(true)
  expect(() => callAs(stranger, 'GET /api/order/detail', { order_id: 100_050 })).toThrow(unknown)
  const members = { order_id: 100_050, member_user_id: 1007 }
  expect(callAs(buyer, 'GET /api/vip/vip_team/member_order_detail', members).cancelable).toBe(false)
  expect(() => callAs(stranger, 'GET /api/vip/vip_team/member_order_detail', members)).toThrow(unknown)
})

test('a pick-up is written off once, by its seller, with the code that only its buyer is told', () => {
  const { buyer, seller } = open()
  const orderId = 100_020
  const {
    self_take,
    order_no: orderNo = '',
    amt_total = 0,
  } = callAs(buyer, 'GET /api/order/detail', { order_id: orderId })
  const code = self_take?.consumption_code ?? ''
  const till = () => readAccount(place, shopAccount(1002)).available
  const before = till()
  expect(JSON.stringify(callAs(seller, 'GET /api/order/detail', { order_id: orderId }))).not.toContain(code)

  const writeOff = (user: typeof buyer, code: string) => () =>
    callAs(user, 'POST /api/order/writeOff', { orderId, orderNo, code })
  expect(writeOff(buyer, code)).toThrow(refusal('没有权限'))
  expect(writeOff(seller, '12345678')).toThrow(refusal('自提码不正确'))
  writeOff(seller, code)()
  expect(writeOff(seller, code)).toThrow(NOT_NOW)
  expect(till()).toBe(before + amt_total)
})

test('cancelling refunds the order and those of its promotion, but not once it has left', () => {
  const { buyer } = open()
  expect(callAs(buyer, 'GET /api/order/cancel_tips', { orderId: 100_011 }).hasRelatedOrder).toBe(true)
  callAs(buyer, 'POST /api/order/cancel', { order_id: 100_011 })
  expect(callAs(buyer, 'GET /api/order/detail', { order_id: 100_012 })).toMatchObject({
    order_state: 0,
    pay_state: 4,
  })
  for (const order_id of [100_003, 100_011, 100_030])
    expect(() => callAs(buyer, 'POST /api/order/cancel', { order_id })).toThrow(NOT_NOW)
})

test('an order stays while the company ships one of its promotion', () => {
  const { buyer, seller } = open()
  const body = { orderId: 100_012, type: 'consignment', payPassword: digest('123456') } as const
  callAs(seller, 'POST /api/order/new/create', body)
  expect(callAs(buyer, 'GET /api/order/cancel_tips', { orderId: 100_011 }).hasRelatedDeliveredOrder).toBe(
    true,
  )
  const cancel = () => callAs(buyer, 'POST /api/order/cancel', { order_id: 100_011 })
  expect(cancel).toThrow(refusal('关联的订单已发货，不能取消'))
})

test("a course is its buyer's once it is paid, and is not taken back after that", () => {
  const { buyer } = open()
  const order_id = Number(
    callAs(buyer, 'POST /api/order/create', {
      items: [101_130, 101_080].map((spec_id) => ({ goods_id: spec_id / 10, spec_id, num: 1 })),
      logistics_type: 'none',
      virtual: { phone: '13800138001' },
      payment: 'balance',
      payment_detail: 'balance',
      pay_password: digest('123456'),
    }).order_id,
  )
  const placed = ordersOfPayment(place, findOrder(place, order_id).paymentId)
  expect(placed.map(({ state }) => state)).toEqual(['completed', 'toShip'])
  expect(() => callAs(buyer, 'POST /api/order/cancel', { order_id })).toThrow(NOT_NOW)
})

test('only the seller gives a discount, and no more than the total', () => {
  const { buyer, seller } = open()
  const { total } = findOrder(place, 100_001)
  const discount = (user: typeof buyer, discount: number) => () =>
    callAs(user, 'POST /api/order/discount', { orderId: 100_001, discount })
  expect(discount(buyer, 100)).toThrow(refusal('没有权限'))
  expect(discount(seller, total + 1)).toThrow(refusal('优惠金额不能超过订单总额'))
  discount(seller, 100)()
  expect(findOrder(place, 100_001).total).toBe(total - 100)
})

test('a delivery in the city is confirmed, given to a courier, called off, and made by another', () => {
  const { seller } = open()
  const orderId = 100_022
  const assign = (uId: number) =>
    callAs(seller, 'POST /api/order/assign/courier', { orderId, uId, type: 'worker' })
  expect(() => assign(71)).toThrow(NOT_NOW)
  callAs(seller, 'POST /api/order/courier/confirm_delivery', { orderId })
  assign(71)
  callAs(seller, 'POST /api/order/cancel_delivery', { orderId, cancelReasonId: 0 })
  expect(stateOf(orderId)).toBe('toShip')
  assign(72)
  callAs(seller, 'POST /api/order/courier/confirm_delivered', { orderId })
  expect(stateOf(orderId)).toBe('completed')
})

test('a drawn order is offered once, and is shipped when nobody has bought it in time', () => {
  const { buyer } = open()
  const resell = () => callAs(buyer, 'POST /api/order/resale', { orderId: 100_034 })
  resell()
  expect(resell).toThrow(NOT_NOW)
  passTime(place, 4 * DAY)
  expect([100_031, 100_034, 100_036].map(stateOf)).toEqual(['toShip', 'toShip', 'failed'])
})

test("a dealer's orders stay with the superior who had them when the dealer rises", () => {
  const place = openPlace('dealer')
  const read = () => callAs({ ...place, userId: 2004 }, 'GET /api/order/detail', { order_id: 200_061 })
  const before = read()
  const dealer = findPerson(place, 2001)
  if (dealer) dealer.tie = { joinedTime: 0 }
  expect(read()).toEqual(before)
})

test('a superior shifts cloud stock by confirming, and hears what is short', () => {
  const { buyer: superior } = open('dealer')
  const confirm = (order_id: number) =>
    callAs(superior, 'POST /api/reserve/confirm', { order_id }, { 'x-policy': '501' })
  expect(confirm(200_075)).toHaveLength(2)
  expect(stateOf(200_075)).toBe('waiting')

  const specId = findOrder(place, 200_074).lines[0]?.specId ?? 0
  const held = () => [2001, 2007].map((userId) => stockOf(place, cloudStock(userId, 501), specId))
  const [own = 0] = held()
  expect(confirm(200_074)).toEqual([])
  expect(held()).toEqual([own - 1, 1])
  expect(() => confirm(200_061)).toThrow(refusal('没有权限'))
})

test("the company's warehouse confirms and ships a pick-up of cloud stock, which its dealer then receives", () => {
  const { buyer } = open('dealer')
  expect(stateOf(200_068)).toBe('waiting')
  passTime(place, DAY)
  callAs(buyer, 'POST /api/order/receive', { order_id: 200_068 })
  expect(stateOf(200_068)).toBe('completed')
})
