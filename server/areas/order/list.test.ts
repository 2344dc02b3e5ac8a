// @vitest-environment node
import { afterEach, expect, test } from 'vitest'
import { readAccount, userAccount } from '../../model/accounts'
import { HOUR } from '../../model/clock'
import { findOrder } from '../../model/orders'
import { cloudStock, postStock, stockOf } from '../../model/stock'
import { expectBooksInOrder, openPlace, passTime, refusal } from '../../model/testing'
import { digest } from '../../passwords'
import { callAs } from '../../testing'
import type { Place } from '../../world'
import { parcelsOf } from './parcels'

/**
 * Checks what lists, details and previews tell to the different people around an order, and what
 * they keep from them. Each test opens its own place, a mall or a dealer one, and has to do so
 * before anything else, because the helpers and the check of the books afterwards read the shared
 * variable. Users act through the API, while the orders they are asked about are read, and
 * sometimes altered, directly in the model. Where an answer hides something, the same question is
 * also put to somebody who may know it.
 */
let place: Place
afterEach(() => expectBooksInOrder(place))

/**
 * Copies the place as it stands at the moment of the call, with another user, and leaves the user
 * of the shared one as it was.
 */
const as = (userId: number) => ({ ...place, userId })
const payPassword = digest('123456')

test('the badges count what their tabs list', () => {
  place = openPlace('mall')
  const own = callAs(as(1001), 'GET /api/user/profile', {}).order
  const sold = callAs(as(1004), 'GET /api/seller/profile', {}).order
  for (const order_type of ['to_pay', 'to_deliver', 'delivered'] as const) {
    // A badge counts all orders of its tab, so the list is asked for a page long enough to hold
    // them.
    const params = { order_type, num: 99 }
    expect(own).toHaveProperty(order_type, callAs(as(1001), 'GET /api/order/list', params).length)
    expect(sold).toHaveProperty(order_type, callAs(as(1004), 'GET /api/agent/order/list', params).length)
  }
})

test.each([
  ['a stranger', 1008],
  ["the buyer's inviter", 1001],
])("%s finds neither an order to ship nor its parcels, not even by a waybill's number", (_, userId) => {
  place = openPlace('mall')
  const order_id = 100051
  const track = (userId: number, asked: object) =>
    callAs(as(userId), 'GET /api/order/logistics/list', asked).length
  const records = (userId: number) =>
    callAs(as(userId), 'GET /api/multiple/delivery/record', { orderId: order_id })
  // The seller's record supplies the waybill number. The parties then find one parcel by it, which
  // proves that the number is good before the others find nothing.
  const [{ no } = {}] = records(1004)
  for (const party of [1003, 1004])
    expect([track(party, { order_id }), track(party, { no }), records(party).length]).toEqual([1, 1, 1])
  // Searching by number gives an empty list, whereas naming the order outright is refused as if it
  // did not exist. Neither answer confirms that there is such a parcel.
  expect(track(userId, { no })).toBe(0)
  expect(callAs(as(userId), 'GET /api/agent/order/list', {})).toEqual([])
  for (const ask of [() => track(userId, { order_id }), () => records(userId)])
    expect(ask).toThrow(refusal('订单不存在'))
})

test('an inviter reads what a member has bought, but neither where it goes nor what the shop was told', () => {
  place = openPlace('mall')
  const [shipped, picked, brought] = [100051, 100020, 100023].map((orderId) => findOrder(place, orderId))
  if (!shipped || !picked || !brought) throw new Error('The seeds are missing')
  const { buyerId } = shipped
  const slot = { start: '2027-01-05 10:00', end: '12:00前' }
  // All three orders are given to the same member, so that the inviter may read each of them. The
  // two slots end at different hours, and each can be told apart in the answers.
  Object.assign(picked, { buyerId, delivery: { ...picked.delivery, slot } })
  Object.assign(brought, { buyerId, delivery: { ...brought.delivery, slot: { ...slot, end: '14:00前' } } })
  Object.assign(shipped, { remark: '放门口' })
  Object.assign(shipped.lines[0] ?? {}, { remark: '要熟的' })
  Object.assign(shipped.notes, {
    vouchers: ['https://velmora.example/receipt.png'],
    profile: { card: '生日快乐' },
  })
  const [waybill] = parcelsOf(shipped)
  const secrets = [
    shipped.delivery.address?.detail,
    shipped.delivery.address?.phone,
    picked.delivery.phone,
    waybill?.no,
    brought.notes.courier?.phone,
    '12:00前',
    '14:00前',
    '放门口',
    '要熟的',
    'receipt',
    '生日快乐',
  ]
  // The inviter has a route of their own, which also names the member; the parties use the
  // ordinary detail.
  const read = (userId: number, order_id: number) =>
    userId === 1001
      ? callAs(as(userId), 'GET /api/vip/vip_team/member_order_detail', { order_id, member_user_id: buyerId })
      : callAs(as(userId), 'GET /api/order/detail', { order_id })
  const toldTo = (userId: number) => {
    const told = JSON.stringify([shipped, picked, brought].map(({ id }) => read(userId, id)))
    // Looks through the whole answer as text, so a secret is found in whatever field it turns up.
    return secrets.filter((secret) => told.includes(String(secret)))
  }
  // The parties must be told every secret. This also guards the inviter's empty result: a secret
  // that the orders lacked would be missing here and fail the test, instead of passing as well
  // hidden.
  expect(toldTo(1004)).toEqual(secrets)
  expect(toldTo(buyerId)).toEqual(secrets)
  expect(toldTo(1001)).toEqual([])
  const search = (query_str = '') => callAs(as(1001), 'GET /api/vip/team/orders', { query_str }).length
  // The order number finds the order but the phone number does not, since a hit would confirm a
  // phone number that the detail withholds.
  expect([search(shipped.no), search(shipped.delivery.address?.phone)]).toEqual([1, 0])
})

test('a buyer who hides their orders keeps the goods from the inviter, and from no party', () => {
  place = openPlace('mall')
  const order = findOrder(place, 100051)
  const [{ goodsName = '' } = {}] = order.lines
  const member_user_id = order.buyerId
  // Searches by the name of the goods as well as reading the detail. A hit in the search would
  // give the goods away even if the detail did not name them.
  const toldToInviter = () => {
    const inviter = as(1001)
    const found = callAs(inviter, 'GET /api/vip/team/orders', { query_str: goodsName, num: 99 })
    const named = { order_id: order.id, member_user_id }
    return [
      found.some(({ order_id }) => order_id === order.id),
      JSON.stringify(callAs(inviter, 'GET /api/vip/vip_team/member_order_detail', named)).includes(goodsName),
    ]
  }
  expect(toldToInviter()).toEqual([true, true])
  callAs(as(member_user_id), 'POST /api/user/privacy/update', { id: 3, type: 'orderInfo', state: 1 })
  expect(toldToInviter()).toEqual([false, false])
  // Hiding is aimed at the inviter alone; seller and buyer still read the real name.
  for (const party of [1004, member_user_id])
    expect(callAs(as(party), 'GET /api/order/detail', { order_id: order.id }).items?.[0]?.goods_name).toBe(
      goodsName,
    )
})

test('the preview of a transfer tells of a contract that is not signed', () => {
  place = openPlace('dealer')
  const { error } = callAs(as(2004), 'POST /api/order/new/preview', { orderId: 200084, type: 'transfer' })
  // The preview returns the obstacle as part of its answer and does not throw, unlike the refusals
  // of the create route.
  expect(error).toEqual({ code: -30, msg: '您还未签署《直播分销协议》' })
})

test('a transfer is paid once, takes no more stock, and is undone by cancelling it', () => {
  place = openPlace('dealer')
  const named = { orderId: 200071, type: 'transfer' }
  const source = findOrder(place, named.orderId)
  const funds = () => readAccount(place, userAccount(2001, 'pool', 501)).available
  const stock = () => source.lines.map(({ from, specId }) => stockOf(place, from, specId))
  // Takes the password as a parameter so that a wrong one can be tried first, which must leave
  // funds and stock untouched.
  const create = (given: string) =>
    callAs(as(2001), 'POST /api/order/new/create', { ...named, payPassword: given })
  const before = { funds: funds(), stock: stock() }
  const { amtTotal = 0 } = callAs(as(2001), 'POST /api/order/new/preview', named)

  expect(() => create(digest('000000'))).toThrow(refusal('支付密码错误'))
  create(payPassword)
  expect(() => create(payPassword)).toThrow(refusal('当前订单状态不允许此操作'))
  // Adding the total back once must give the first balance. With 1000 and a total of 300, one
  // payment leaves 700 and the sum fits; a second would leave 400 and end at 700. The stock is
  // unchanged because the source holds the pieces already.
  expect({ funds: funds() + amtTotal, stock: stock() }).toEqual(before)

  const [made] = callAs(as(2001), 'GET /api/policy/order/transfer/list', {})
  expect(made?.relation?.orderNo).toBe(source.no)
  callAs(as(2004), 'POST /api/order/cancel', { order_id: made?.order_id ?? 0 })
  // The listener has to take the cancelled order's pieces off the stock again, as the source goes
  // on holding its own. Without that the stock would end higher than before.
  expect({ funds: funds(), stock: stock() }).toEqual(before)
  expect(source.notes.handedOn).toBeUndefined()
})

test('the company ships what is consigned to it', () => {
  place = openPlace('mall')
  callAs(as(1004), 'POST /api/order/new/create', { orderId: 100002, type: 'consignment', payPassword })
  // The timer acts on the consigned order, an hour after it was placed. The order asked about here
  // is its source, which is shipped along with it.
  passTime(place, 2 * HOUR)
  expect(findOrder(place, 100002).state).toBe('shipped')
})

test('an order that is paid by hand waits for its superior, and only the superior still cancels it', () => {
  place = openPlace('dealer')
  const way = {
    payment: 'offline',
    payment_detail: 'offline',
    pay_order: ['https://velmora.example/voucher.png'],
  }
  const items = [{ goods_id: 20_000, spec_id: 200_000, num: 1 }]
  const order = { items, type: 'purchase', logistics_type: 'express', addr_id: 301, ...way } as const
  const order_id = Number(
    callAs(as(2001), 'POST /api/order/create', { ...order, items: [...items] }, { 'x-policy': '501' })
      .order_id,
  )
  const isIn = (userId: number, list: 'order' | 'reserve', orderType: 'to_pay' | 'to_confirm') =>
    callAs(
      as(userId),
      list === 'order' ? 'GET /api/policy/order/list' : 'GET /api/policy/order/reserve/list',
      { orderType, num: 99 },
    ).some((one) => one.order_id === order_id)
  // Payment by hand counts as made, so the buyer sees the order among those to be confirmed and
  // not among those to be paid.
  expect([isIn(2001, 'order', 'to_pay'), isIn(2001, 'order', 'to_confirm')]).toEqual([false, true])
  expect(isIn(2004, 'reserve', 'to_confirm')).toBe(true)
  const cancel = (userId: number) => callAs(as(userId), 'POST /api/order/cancel', { order_id })
  // The buyer is tried first, while the order still waits; after the superior's cancelling, a
  // refusal would prove nothing about who may cancel.
  expect(() => cancel(2001)).toThrow(refusal('当前订单状态不允许此操作'))
  cancel(2004)
})

test('nobody collects the money of a sale that has ended', () => {
  place = openPlace('mall')
  const sale = findOrder(place, 100040)
  const isToGather = () =>
    callAs(as(1004), 'GET /api/agent/order/list', { type: 'shop_pos', pay_state: 'to_gathering' }).some(
      ({ order_id }) => order_id === sale.id,
    )
  expect([sale.state, isToGather()]).toEqual(['unpaid', true])
  // The sale runs out unpaid within the hour. Its object is changed in place, so sale.state can be
  // read again without another lookup.
  passTime(place, HOUR)
  expect([sale.state, isToGather()]).toEqual(['expired', false])
})

test('cloud stock is offered where it covers the order', () => {
  place = openPlace('dealer')
  const isOffered = () => callAs(as(2001), 'GET /api/order/detail', { order_id: 200071 }).cw_deliverable
  const [{ specId = 0 } = {}] = findOrder(place, 200071).lines
  const cloud = cloudStock(2001, 501)
  expect(isOffered()).toBe(true)
  // Takes away everything the seller has of the first line's spec. One line that is not covered is
  // enough for the offer to go.
  postStock(place, { from: cloud, specId, count: stockOf(place, cloud, specId), reason: '移仓' })
  expect(isOffered()).toBe(false)
})
