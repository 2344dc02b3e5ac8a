// @vitest-environment node
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { AfterSaleBody, AfterSaleChoice } from '@/common/api/afterSale'
import { readAccount } from '../../model/accounts'
import { DAY, HOUR } from '../../model/clock'
import { cancelOrder, findOrder, paymentOf, recallOrder } from '../../model/orders'
import { stockOf } from '../../model/stock'
import { expectBooksInOrder, openPlace, passTime, refusal } from '../../model/testing'
import { answerProvider, providerPage } from '../../providers'
import { callAs } from '../../testing'
import type { Place } from '../../world'
import { plantOrder } from '../order/seeds'
import { findOwnAfterSale } from './requests'
import { type StepName, takeStep } from './steps'

let place: Place
beforeEach(() => {
  place = openPlace()
})
// Runs after each test, so even those that only expect a refusal also prove that the accounts
// still agree.
afterEach(() => expectBooksInOrder(place))

const [BUYER, SELLER, STRANGER] = [1001, 1004, 1005]
const as = (userId = BUYER) => ({ ...place, userId })
const detail = (id: number) => callAs(as(), 'GET /api/after-sale/detail', { id })
/**
 * The seller is needed only to find the request; the step itself is taken on the plain place,
 * without a user.
 */
const merchant = (id: number, step: StepName) => takeStep(place, findOwnAfterSale(as(SELLER), id), step)

function lastLine(orderId: number) {
  // The helpers and expectations work with the last line, so an order may have others that stay
  // untouched.
  const line = findOrder(place, orderId).lines.at(-1)
  if (!line) throw new Error('No line')
  return line
}

/** For all of the order's last line. */
function apply(
  orderId: number,
  more: Partial<AfterSaleBody> = {},
  choice: Partial<AfterSaleChoice> = {},
  userId = BUYER,
) {
  // By default this asks for a return of received goods, with the full price of the line. The
  // maxNum of 99 has no effect, as the claim is built from submitNum. Fields in more replace the
  // body's, those in choice the single item's.
  const { id, count, price } = lastLine(orderId)
  return callAs(as(userId), 'POST /api/after-sale/create', {
    orderId,
    type: 'returned',
    goodsState: 2,
    reason: '其他原因',
    phone: '13800000001',
    itemList: [{ orderItemId: id, submitNum: count, maxNum: 99, ...choice }],
    amtRefund: price * count,
    ...more,
  }).id
}

/**
 * The code has to be among the known carriers and the number well formed; otherwise the call is
 * refused before the state of the request is looked at.
 */
const deliver = (afterSaleId: number) =>
  callAs(as(), 'POST /api/after-sale/deliver', {
    afterSaleId,
    logisticsNo: 'SF123456',
    logisticsCode: 'SF',
    logisticsName: '顺丰',
  })

test.each(['mall', 'dealer'])('the main user of %s has requests in every state', (company) => {
  // Replaces the place that beforeEach opened, so the check in afterEach looks at this company's.
  place = openPlace(company)
  // 50 to a page is meant to hold all the requests at once, since the states are counted from a
  // single page.
  const list = callAs(as(place.tenant.companyId + 1), 'GET /api/after-sale/list', { page: 1, num: 50 })
  expect(new Set(list.map(({ state }) => state)).size).toBe(9)
})

test('a return takes the money from the seller and brings the pieces back, and the order tells of it', () => {
  const order = findOrder(place, 100004)
  const { from, specId, count, price } = lastLine(order.id)
  // Reads stock where the pieces came from and the money of the order's payee, so both sides of
  // the return are compared before and after.
  const books = () => [stockOf(place, from, specId), readAccount(place, order.payee).available]
  const record = () => callAs(as(), 'GET /api/order/detail', { order_id: order.id })
  // The requests of the seeds that are due have run their course.
  passTime(place, HOUR)
  const [stock = 0, money = 0] = books()

  const id = apply(order.id)
  expect(record().post_sale).toEqual({ switch: 2, state: 'reviewing' })
  expect(record().items?.at(-1)).toMatchObject({ service_id: id, is_supported: false })
  merchant(id, 'approve')
  deliver(id)
  merchant(id, 'accept')
  // Accepting only starts the refund; the hour lets it come through.
  passTime(place, HOUR)

  expect(detail(id)).toMatchObject({ state: 'completed', amtRefund: price * count })
  expect(books()).toEqual([stock + count, money - price * count])
  // The line no longer points to a request, yet it can't be claimed again, since all its pieces
  // have been refunded.
  expect(record().items?.at(-1)).toMatchObject({ service_id: undefined, is_supported: false })
})

test('pieces that were refunded and kept are neither in stock nor claimed twice', () => {
  // A refund without a return skips deliver and accept: after the approval the seller pays back
  // directly.
  const id = apply(100003, { type: 'refund' })
  merchant(id, 'approve')
  merchant(id, 'payBack')
  // No piece came back, so returned stays 0, and yet the second request fails, because refunded
  // pieces count as claimed too.
  expect(lastLine(100003).returned).toBe(0)
  expect(() => apply(100003)).toThrow(refusal('超出可售后数量'))
})

test('what is refunded after its delivery was called off is over, though an earlier request was refused', () => {
  const order = plantOrder(place, { state: 'shipped', way: 'store', lines: [{}] }, 84)
  // The goodsState of 1 says that the goods haven't been received.
  const refund = () => apply(order.id, { type: 'refund', goodsState: 1 })
  merchant(refund(), 'refuse')
  const id = refund()
  merchant(id, 'approve')
  // The delivery is called off between approval and payment, so the refund has to close an order
  // that is no longer on its way.
  recallOrder(place, order)
  merchant(id, 'payBack')
  expect(order.state).toBe('completed')
  expect(callAs(as(), 'GET /api/order/detail', { order_id: order.id }).post_sale?.state).toBe('completed')
})

test('an order that is cancelled after its delivery was called off takes its after-sale along', () => {
  const order = plantOrder(place, { state: 'shipped', way: 'store', lines: [{}] }, 84)
  const id = apply(order.id, { type: 'refund', goodsState: 1 })
  recallOrder(place, order)
  // The request is still open and nobody has answered it; cancelling the order alone must end it.
  cancelOrder(place, order)
  expect(callAs(as(), 'GET /api/after-sale/detail', { id }).state).toBe('canceled')
})

test('the code of a refunded virtual order is good no more', () => {
  const id = apply(100024, { type: 'refund' })
  merchant(id, 'approve')
  merchant(id, 'payBack')
  // Read as the seller, who is the one to write off a code.
  expect(callAs(as(SELLER), 'GET /api/order/detail', { order_id: 100024 }).can_write_off).toBe(false)
})

test('a refused request is filed again under its own number', () => {
  const id = apply(100003)
  merchant(id, 'refuse')
  // Filing again needs both launchType and the old id, and must return that id instead of a new
  // one.
  expect(apply(100003, { launchType: 'again', afterSaleId: id })).toBe(id)
  // Three entries after the filing, the refusal and the second filing: the history is kept.
  expect(detail(id).communications).toHaveLength(3)
})

// The table is built before beforeEach has opened a place, so each case wraps its calls in a
// function, even the lookup of the order's total.
test.each<[string, () => unknown]>([
  ['退款金额超过可退金额', () => apply(100003, { amtRefund: findOrder(place, 100003).total })],
  ['超出可售后数量', () => apply(100003, {}, { submitNum: 3 })],
  ['该订单当前不支持此售后方式', () => apply(100001)],
  [
    '只能更换同一商品的规格',
    () => apply(100003, { type: 'exchange' }, { exchangeSpecId: 101001, exchangeNum: 1 }),
  ],
  ['没有权限', () => apply(100003, {}, {}, SELLER)],
  ['售后单不存在', () => callAs(as(STRANGER), 'GET /api/after-sale/detail', { id: 100085 })],
  ['当前售后状态不允许此操作', () => callAs(as(), 'POST /api/after-sale/cancel', { id: 100092 })],
  ['当前售后状态不允许此操作', () => callAs(as(), 'POST /api/after-sale/cancel', { id: 100093 })],
  ['当前售后状态不允许此操作', () => callAs(as(), 'POST /api/after-sale/confirm', { id: 100096 })],
  ['当前售后状态不允许此操作', () => deliver(100092)],
  ['当前售后状态不允许此操作', () => merchant(100088, 'payBack')],
])('refuses: %s', (msg, act) => {
  expect(act).toThrow(refusal(msg))
})

test('whoever lets a deadline pass gives way', () => {
  passTime(place, 8 * DAY)
  // Going by the results, 100085 and 100092 end in favour of the buyer, while 100086 and 100091
  // lapse.
  const states = [100085, 100086, 100091, 100092].map((id) => detail(id).state)
  expect(states).toEqual(['refunding', 'canceled', 'canceled', 'refunding'])
})

test('money that came through WeChat is under way for a while after cancelling', () => {
  const order = plantOrder(place, { state: 'toShip', channel: 'wxpay' }, 84)
  const progress = () => callAs(as(), 'GET /api/order/getRefundProgress', { orderId: order.id })
  callAs(as(), 'POST /api/order/cancel', { order_id: order.id })
  // Right after cancelling, the full total is already reported, though the state is 5; it turns to
  // 6 once the hour has passed.
  expect(progress()).toMatchObject({ state: 5, amtRefunded: order.total })
  passTime(place, HOUR)
  expect(progress().state).toBe(6)
})

test('a refund that the provider fails stays failed until it is sent again', () => {
  const order = plantOrder(place, { state: 'toShip', channel: 'wxpay' }, 84)
  const state = () => callAs(as(), 'GET /api/order/getRefundProgress', { orderId: order.id }).state
  // The page is addressed by the first part of the payment. The base is there only because URL
  // can't parse a bare path.
  const page = new URL(providerPage({ id: paymentOf(place, order).parts[0]?.id ?? 0 }), 'http://server')
  const end = (outcome: string) => answerProvider(place.world, page, new URLSearchParams({ outcome })).status
  callAs(as(), 'POST /api/order/cancel', { order_id: order.id })
  // Failing a refund that has failed already is turned down with 400.
  expect([end('failed'), end('failed')]).toEqual([200, 400])
  passTime(place, HOUR)
  // The entries run from left to right, and the order is the test: still failed after an hour,
  // then refunded by the provider, then done, and finally 404 because no refund is waiting any
  // more.
  expect([state(), end('refunded'), state(), end('refunded')]).toEqual([0, 200, 6, 404])
})
