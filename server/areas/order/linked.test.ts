// @vitest-environment node
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { OrderBodyItem } from '@/common/api/checkout'
import { readAccount, userAccount } from '../../model/accounts'
import { HOUR } from '../../model/clock'
import { findCode } from '../../model/codes'
import {
  completeOrder,
  confirmOrder,
  findOrder,
  netOf,
  type Order,
  paymentOf,
  placeOrder,
  refundOrder,
  shipOrder,
} from '../../model/orders'
import { pay } from '../../model/payments'
import { cloudStock, type Holder, localStock, postStock, stockOf } from '../../model/stock'
import { expectBooksInOrder, openPlace, passTime, refusal } from '../../model/testing'
import { digest } from '../../passwords'
import { callAs } from '../../testing'
import type { Place } from '../../world'
import { payBack } from '../afterSale/testing'
import { shipperOf, supplyOrder } from './linked'

/**
 * Plays out orders that are shipped by way of other orders, and compares states, funds and stock
 * on both sides along the way. Before every test the dealer place is opened anew and source is set
 * to one order in it; several tests then put another order there. Steps go through the API as
 * BUYER, SELLER or SUPERIOR, or straight through the model where the route is not the point. The
 * helpers read place and source when they are called, so source has to be in place before them.
 * After every test the books of the place are checked too.
 */
const [BUYER, SELLER, SUPERIOR] = [2007, 2001, 2004]
/**
 * The same 501 stands in funds and in the cloud stock holders below, so money and pieces are
 * measured in the pool that the calls name.
 */
const POOL = { 'x-policy': '501' }
const payPassword = digest('123456')
const NOT_NOW = refusal('当前订单状态不允许此操作')

let place: Place
let source: Order
beforeEach(() => {
  place = openPlace('dealer')
  source = findOrder(place, 200071)
})
afterEach(() => expectBooksInOrder(place))

const as = (userId: number) => ({ ...place, userId })
const receive = (userId: number, { id }: Order) =>
  callAs(as(userId), 'POST /api/order/receive', { order_id: id })
/**
 * Looked up anew at each call, because shipperOf passes over orders that are neither under way nor
 * completed. After a cancelled attempt this finds the next one, and with none at all the test
 * fails here instead of going on with undefined.
 */
const shipper = () => shipperOf(place, source) ?? expect.unreachable()
const states = () => [source, shipper()].map(({ state }) => state)
/**
 * Asks for up to 99 orders, so that a short page is not mistaken for an order that has left the
 * tab.
 */
const toDeliver = () =>
  callAs(as(SELLER), 'GET /api/reserve/list', { order_type: 'to_deliver', num: 99 }).some(
    ({ order_id }) => order_id === source.id,
  )

/**
 * The first call has to come first: it makes the order that shipper() looks up for the second.
 */
function transfer() {
  callAs(as(SELLER), 'POST /api/order/new/create', { orderId: source.id, type: 'transfer', payPassword })
  callAs(as(SUPERIOR), 'POST /api/reserve/confirm', { order_id: shipper().id }, POOL)
}

const funds = () => readAccount(place, userAccount(SELLER, 'pool', 501)).available

/**
 * One code for each piece, numbered from 1 within its spec: a line of two pieces of spec 7 gives
 * P7N1 and P7N2.
 */
const codesOf = ({ lines }: Order) =>
  lines.flatMap(({ specId, count }) =>
    Array.from({ length: count }, (_, at) => findCode(place, `P${specId}N${at + 1}`).id),
  )

test('an order that was handed on is brought by hand, ends, and is paid back, together with the other', () => {
  const before = funds()
  expect(toDeliver()).toBe(true)
  transfer()
  expect(toDeliver()).toBe(false)
  callAs(as(SUPERIOR), 'POST /api/order/waybill/input', {
    order_id: shipper().id,
    logistics_type: 'offlineDelivery',
    scan: 1,
    codeIds: codesOf(source),
  })
  // The waybill was entered for the shipping order alone. The source follows through the
  // orderShipped listener, which also hands it the way of delivery.
  expect([...states(), source.delivery.way]).toEqual(['shipped', 'shipped', 'offlineDelivery'])
  // The seller has placed the shipping order but does not hold the parcel. It ends when the buyer
  // receives the source, as orderCompleted then completes both.
  expect(() => receive(SELLER, shipper())).toThrow(NOT_NOW)
  receive(BUYER, source)
  expect(states()).toEqual(['completed', 'completed'])

  // A function, since both nets shrink with each refund. What the seller keeps is the buyer's
  // payment less the cost of the transfer: 300 taken and 200 paid leave 100.
  const margin = () => netOf(source) - netOf(shipper())
  const [first = expect.unreachable(), ...others] = source.lines
  payBack(as(BUYER), source, [first])
  // The listener refunds the cost in proportion to what the buyer gets back, rounded down. With a
  // worth of 300, a cost of 200 and 150 paid back, that is 100; here the line is paid back whole,
  // so its whole cost returns.
  expect(shipper().refunded).toBe((shipper().lines[0]?.price ?? 0) * first.count)
  expect(funds()).toBe(before + margin())
  payBack(as(BUYER), source, others)
  expect([margin(), funds()]).toEqual([0, before])
  expect(() => payBack(as(SELLER), shipper())).toThrow(refusal('该订单当前不支持此售后方式'))
})

// Three orders in a chain: source, next and last. SELLER sells the first and has placed the
// second, so the same user gets a different answer for each of them.
test('whoever has passed an order on is told of the next one, and anybody else of the one that it came from', () => {
  transfer()
  const next = shipper()
  callAs(as(SUPERIOR), 'POST /api/order/new/create', { orderId: next.id, type: 'transfer', payPassword })
  const last = shipperOf(place, next) ?? expect.unreachable()
  const toldTo = (userId: number, { id: order_id }: Order) => {
    const { has_transferred, relation } = callAs(as(userId), 'GET /api/order/detail', { order_id })
    return [has_transferred, relation?.orderNo]
  }
  expect(toldTo(BUYER, source)).toEqual([false, undefined])
  expect(toldTo(SELLER, source)).toEqual([true, next.no])
  expect(toldTo(SELLER, next)).toEqual([false, source.no])
  expect(toldTo(SUPERIOR, next)).toEqual([true, last.no])
})

test('the company confirms and ships what the top dealer hands on to it', () => {
  source = findOrder(place, 200061)
  callAs(as(SUPERIOR), 'POST /api/reserve/confirm', { order_id: source.id }, POOL)
  const named = { orderId: source.id, type: 'transfer', payPassword } as const
  callAs(as(SUPERIOR), 'POST /api/order/new/create', named)
  expect(states()).toEqual(['toShip', 'waiting'])
  // Two hours are past the one hour that the company waits. A single run of the timer may confirm
  // and ship, because the state is read again between the two steps.
  passTime(place, 2 * HOUR)
  expect(states()).toEqual(['shipped', 'shipped'])
})

test.each([
  ['learns the packaging and the units of a line', 0, '整箱发货', 2],
  ['learns neither of a line of which a piece has gone back', 1, '', undefined],
])('whoever packs what was handed on %s', (_, count, remark, boxes) => {
  source = findOrder(place, 200061)
  callAs(as(SUPERIOR), 'POST /api/reserve/confirm', { order_id: source.id }, POOL)
  const [{ id: lineId } = expect.unreachable()] = source.lines
  // Comes before the transfer, so there is no shipping order yet to which the refund could be
  // passed on. A count of 0 takes nothing back and lets both cases run through the same steps.
  refundOrder(place, source, { amount: 0, returned: [{ lineId, count }] })
  const named = { orderId: source.id, type: 'transfer', payPassword } as const
  callAs(as(SUPERIOR), 'POST /api/order/new/create', named)
  const { items } = callAs(as(SUPERIOR), 'GET /api/order/detail', { order_id: shipper().id })
  expect([items?.[0]?.remark, items?.[0]?.sale_unit_list?.[0]?.num]).toEqual([remark, boxes])
})

test.each([
  [501, '日化常规货款余额'],
  [503, '账户余额'],
])('an order in pool %i is handed on at the cost of: %s', (poolId, payment) => {
  source = placeOrder(place, {
    kind: 'purchase',
    buyerId: BUYER,
    poolId,
    delivery: { way: 'express' },
    lines: [{ specId: 200000, count: 1 }],
    notes: { superiorId: SELLER },
  })
  pay(place, paymentOf(place, source), { channel: 'offline' })
  const pool = { 'x-policy': String(poolId) }
  callAs(as(SELLER), 'POST /api/reserve/confirm', { order_id: source.id }, pool)
  const named = { orderId: source.id, type: 'transfer' } as const
  // The preview needs no password and names the account that will be charged, which depends on the
  // pool. The create that follows shows that this account can indeed pay.
  expect(callAs(as(SELLER), 'POST /api/order/new/preview', named)).toMatchObject({ payment, error: null })
  callAs(as(SELLER), 'POST /api/order/new/create', { ...named, payPassword })
})

test('what a member returns goes home to the superior who has shipped it', () => {
  const [line = expect.unreachable()] = source.lines
  const held = () => [line.from, localStock(SUPERIOR)].map((holder) => stockOf(place, holder, line.specId))
  transfer()
  // Puts pieces from the superior's home in place of those the order has held. That makes the home
  // the place to which a refund of the shipping order returns them.
  supplyOrder(place, shipper(), { from: localStock(SUPERIOR), reason: '订单出库' })
  shipOrder(place, shipper())
  const [onShelf = 0, atHome = 0] = held()
  payBack(as(BUYER), source, [line], { isReceived: false })
  // The shelf stays level because the refund of the source puts the pieces there and the listener
  // takes them off again. The refund of the shipping order then adds them at the superior's home.
  expect(held()).toEqual([onShelf, atHome + line.count])
})

test('a superior sends a member what lies at home, and gets the money when it has arrived', () => {
  const held = () => source.lines.map(({ specId }) => stockOf(place, localStock(SELLER), specId))
  const [money, goods] = [funds(), held()]
  callAs(as(SELLER), 'POST /api/order/waybill/input', {
    order_id: source.id,
    logistics_type: 'offlineDelivery',
    scan: 1,
    codeIds: codesOf(source),
  })
  receive(BUYER, source)
  expect(held()).toEqual(goods.map((count, at) => count - (source.lines[at]?.count ?? 0)))
  // Nobody else has shipped the order, so there is no cost to deduct and the seller gets the full
  // total.
  expect(funds()).toBe(money + source.total)
})

test.each([
  ['at once', SELLER],
  ['once it was handed on', SUPERIOR],
])('what a buyer has put in of the own cloud stock goes to the superior who ships for it %s', (_, sender) => {
  const [{ specId } = expect.unreachable()] = source.lines
  const [own, sellers, home] = [cloudStock(BUYER, 501), cloudStock(sender, 501), localStock(sender)]
  const held = () => [own, sellers, home].map((holder) => stockOf(place, holder, specId))
  // Gives the buyer a piece to put in, and has to come before the counts are taken, or the
  // expected differences would be off by one.
  postStock(place, { to: own, specId, count: 1, reason: '移仓' })
  const [inOwn = 0, inSellers = 0, atHome = 0] = held()
  source = placeOrder(place, {
    kind: 'purchase',
    buyerId: BUYER,
    poolId: 501,
    delivery: { way: 'express' },
    lines: [{ specId, count: 1, price: 0, from: own }],
    notes: { superiorId: SELLER },
  })
  pay(place, paymentOf(place, source), { channel: 'balance' })
  confirmOrder(place, source)
  if (sender === SUPERIOR) transfer()
  // The line still comes from the buyer's cloud stock, even on the handed-on order, where
  // receiverOf follows the chain back to BUYER. So supplyOrder sends the piece from home into the
  // sender's cloud stock in exchange.
  supplyOrder(place, sender === SUPERIOR ? shipper() : source, { from: home, reason: '订单出库' })
  expect(held()).toEqual([inOwn - 1, inSellers + 1, atHome - 1])
})

test('what a superior has taken by hand is given back by hand', () => {
  const order = placeOrder(place, {
    kind: 'purchase',
    buyerId: SELLER,
    poolId: 501,
    delivery: { way: 'express' },
    lines: [{ specId: 200000, count: 1 }],
  })
  pay(place, paymentOf(place, order), { channel: 'offline' })
  callAs(as(SUPERIOR), 'POST /api/reserve/confirm', { order_id: order.id }, POOL)
  // Completed through the model, without shipping, as only the refund after the end matters here.
  completeOrder(place, order)
  expect(payBack(as(SELLER), order)).toBe(order.total)
})

test("a member's order is shipped when the warehouse ships it, out of the seller's cloud stock", () => {
  const [line = expect.unreachable()] = source.lines
  const [shelf, cloud] = [line.from, cloudStock(SELLER, 501)]
  const held = (...holders: Holder[]) => holders.map((holder) => stockOf(place, holder, line.specId))
  const [onShelf = 0, inCloud = 0] = held(shelf, cloud)
  const items = source.lines.map(
    ({ goodsId, specId, count }): OrderBodyItem => ({ goods_id: goodsId, spec_id: specId, num: count }),
  )
  const ship = () =>
    callAs(
      as(SELLER),
      'POST /api/order/create',
      {
        items,
        type: 'agent',
        logistics_type: 'express',
        source_order_id: source.id,
        payment: 'balance',
        payment_detail: 'balance',
        pay_password: payPassword,
      },
      POOL,
    )
  ship()
  // While a cloud order stands, the source counts as handed on and cannot be sent from the cloud a
  // second time.
  expect(ship).toThrow(refusal('该订单不能云仓发货'))
  expect([...states(), toDeliver()]).toEqual(['toShip', 'waiting', false])
  // Cancelling clears handedOn, which brings the source back into the tab. For a cloud order the
  // listener takes no pieces off the shelf, since the order had held its own from the cloud.
  callAs(as(SELLER), 'POST /api/order/cancel', { order_id: shipper().id })
  expect([toDeliver(), ...held(shelf, cloud)]).toEqual([true, onShelf, inCloud])

  ship()
  passTime(place, HOUR)
  expect(states()).toEqual(['shipped', 'shipped'])
  // The source gives back what it had held on the shelf and is supplied from the cloud instead.
  // For two pieces, a shelf of 10 and a cloud of 50 become 12 and 48.
  expect(held(shelf, cloud)).toEqual([onShelf + line.count, inCloud - line.count])
  receive(BUYER, source)
  expect(states()).toEqual(['completed', 'completed'])
  payBack(as(BUYER), source, [line], { isReceived: false })
  // The pieces return to the cloud they came from, so 48 becomes 50 again. The refund listener
  // leaves agent orders alone, and nothing is passed on a second time.
  expect(held(shelf, cloud)).toEqual([onShelf + line.count, inCloud])
})

test('cloud stock that is paid back returns to the superior, and what has been shifted on cannot', () => {
  const order = findOrder(place, 200074)
  const { specId = 0, count = 0 } = order.lines[0] ?? {}
  const held = () => [SELLER, BUYER].map((userId) => stockOf(place, cloudStock(userId, 501), specId))
  const before = held()
  callAs(as(SELLER), 'POST /api/reserve/confirm', { order_id: order.id }, POOL)
  expect(held()).toEqual([(before[0] ?? 0) - count, (before[1] ?? 0) + count])
  const shift = { specId, count, reason: '移仓' }
  const [own, other] = [cloudStock(BUYER, 501), cloudStock(2008, 501)]
  // With the pieces gone from the buyer's cloud stock there is nothing left to give back, and the
  // refund is refused until they return.
  postStock(place, { from: own, to: other, ...shift })
  expect(() => payBack(as(BUYER), order)).toThrow(refusal('超出可售后数量'))
  postStock(place, { from: other, to: own, ...shift })
  payBack(as(BUYER), order)
  expect(held()).toEqual(before)
})
