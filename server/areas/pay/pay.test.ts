/*
 * Tests how orders are paid, partly through `payOrder` itself and partly through the endpoints
 * with `callAs`. `shop` opens a place of its own for a test, so balances and orders don't carry
 * over. The outcome of an outside payment is steered by `passTime`, `settlePart` and
 * `delayNotice`, and the tests then compare pay states, balances and the words of refusals.
 * Amounts are compared with a reading taken before paying, except where the opening sum is written
 * out.
 */
import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import type { PayParams } from '@/common/api/pay'
import type { Call } from '../../endpoint'
import { companyAccount, postMoney, readAccount, userAccount } from '../../model/accounts'
import { atomically } from '../../model/atomically'
import { allGoods } from '../../model/goods'
import { cancelOrder, type OrderDraft, orders, placeOrder } from '../../model/orders'
import { delayNotice, settlePart } from '../../model/payments'
import { expectBooksInOrder, lastAttempt, openPlace, passTime, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'
import { payFieldsOf, payOrder } from './orders'

/**
 * The password travels as an MD5 hex digest, so a plain word such as "guess" is refused.
 */
const pay_password = createHash('md5').update('123456').digest('hex')
/**
 * One argument serves as both marks; `by('balance', 'stored')` names the stored money instead of
 * the main balance.
 */
const by = (payment: string, payment_detail = payment) => ({ payment, payment_detail })
const combined = (...shares: [string, number][]) => ({
  ...by('unionPay'),
  union_pay_params: shares.map(([payment, amount]) => ({ ...by(payment), amount })),
})

/**
 * `order` places a new order at each call, so a test that needs the same one again must keep the
 * result. `balance` reads the user's main account, not the stored one or a pool's.
 */
function shop(price = 6000, userId = 1001) {
  const place = openPlace()
  const call = (params: PayParams) => ({ ...place, userId, params, headers: {} }) as Call<PayParams>
  const lines = [{ specId: allGoods(place)[0]?.specs[0]?.id ?? 0, count: 1, price }]
  const draft: OrderDraft = { buyerId: userId, lines, delivery: { way: 'none' } }
  const order = () => placeOrder(place, draft)
  return { place, call, draft, order, balance: () => readAccount(place, userAccount(userId)).available }
}

// The third value is a price; without it `shop` falls back to 6000. The 9,000,000 is there to
// exceed the balance, and 1000 + 4999 misses the price by 1.
test.each<[PayParams, string, number?]>([
  [by('balance'), '支付密码错误'],
  [{ ...by('zhongjin'), pay_password: 'guess' }, '支付密码错误'],
  [combined(['balance', 1000], ['wxpay', 5000]), '支付密码错误'],
  [{ ...by('balance'), pay_password }, '余额不足', 9_000_000],
  [{ ...combined(['balance', 1000], ['wxpay', 4999]), pay_password }, '支付金额与应付金额不一致'],
  [by('offline'), '不支持该支付方式'],
  [{}, '请选择支付方式'],
])('%j places no order: %s', (params, message, price) => {
  const { place, call, order, balance } = shop(price)
  const before = [orders(place).length, balance()]
  // `order()` runs inside `atomically`, so the refusal has to undo the new order as well. Placed
  // outside, the order would stay and the count below would differ.
  expect(refusalOf(() => atomically(place, () => payOrder(call(params), order())))).toBe(message)
  expect([orders(place).length, balance()]).toEqual(before)
})

test('what a deposit plan has brought pays for goods, and comes back to its own account', () => {
  const { place, call, order, balance } = shop()
  const account = userAccount(1001, 'stored')
  const params = { ...by('balance', 'stored'), pay_password }
  // The stored way is offered only once its account holds something, so before the deposit the
  // same params name an unknown way.
  expect(refusalOf(() => payOrder(call(params), order()))).toBe('不支持该支付方式')
  postMoney(place, { from: companyAccount(), to: account, amount: 10_000, reason: '储值充值' })
  const [placed, before] = [order(), balance()]
  expect(payOrder(call(params), placed).pay_state).toBe(3)
  // 10,000 less the price of 6000 leaves 4000, and the main balance stays untouched.
  expect([readAccount(place, account).available, balance()]).toEqual([4000, before])
  cancelOrder(place, placed)
  expect([readAccount(place, account).available, balance()]).toEqual([10_000, before])
  expectBooksInOrder(place)
})

test('the paid share of a combination is charged once, and no order is paid twice', () => {
  const { place, call, order, balance } = shop()
  const [placed, before] = [order(), balance()]
  const shares = combined(['balance', 3000], ['wxpay', 3000])
  // The balance share is paid at once and the wxpay share waits, hence state 2 for the whole.
  expect(payOrder(call({ ...shares, pay_password }), placed)).toMatchObject({ pay_state: 2, wxpay: {} })
  // Sent again without a password: the shares add up to the full 6000, so the paid balance share
  // is dropped and only wxpay is left, which needs none.
  payOrder(call(shares), placed)
  expect(balance()).toBe(before - 3000)
  expect(payFieldsOf(place, placed)).toMatchObject({ payment: 'unionPay', payment_process_type: 'wxpay' })

  // Equal to the share already paid, but only half of the amount, so it is read as a new share for
  // the rest and needs the password.
  const rest = combined(['balance', 3000])
  expect(refusalOf(() => payOrder(call(rest), placed))).toBe('支付密码错误')
  expect(payOrder(call({ ...rest, pay_password }), placed).pay_state).toBe(3)
  expect(refusalOf(() => payOrder(call({ ...rest, pay_password }), placed))).toBe('已支付，请勿重复支付')
  expect(balance()).toBe(before - 6000)
  expectBooksInOrder(place)
})

test('of several orders placed together, one that is paid later is paid alone', () => {
  const { place, call, draft, balance } = shop()
  // Both drafts go under one payment of 12,000, which the combination below covers with 3000 and
  // 9000.
  const placed = placeOrder(place, draft, draft)
  const other = orders(place).at(-1) ?? placed
  const buyer = { ...place, userId: 1001 }
  const before = balance()
  payOrder(call({ ...combined(['balance', 3000], ['wxpay', 9000]), pay_password }), placed)
  const rest = () => callAs(buyer, 'GET /api/order/unionPay/state', { orderId: other.id })
  // Each order carries half of what was paid: 1500 of the 3000. That leaves 4500 of its 6000 to
  // pay.
  expect(rest()).toMatchObject({ amount: 4500, unionPayResults: [{ amtPaid: 1500 }, { amtPaid: 4500 }] })
  const params = { order_id: other.id, ...combined(['balance', 4500]), pay_password }
  expect(callAs(buyer, 'POST /api/order/pay/new', params).pay_state).toBe(3)
  // 3000 for the joint payment and 4500 for the second order make 7500. The first order still
  // lacks its own 4500, so it stays unpaid.
  expect([balance(), placed.state, other.state]).toEqual([before - 7500, 'unpaid', 'toShip'])
  expectBooksInOrder(place)
})

// The order comes to 6800 and the shares to 6000. The missing 800 equals the freight, so `charge`
// adds the freight share by itself.
test("under a pool, the freight that a combination leaves comes from the freight's account", () => {
  const place = openPlace('dealer')
  const lines = [{ specId: allGoods(place)[0]?.specs[0]?.id ?? 0, count: 1, price: 6000 }]
  const order = placeOrder(place, {
    buyerId: 2001,
    poolId: 501,
    freight: 800,
    lines,
    delivery: { way: 'none' },
  })
  const params = { order_id: order.id, ...combined(['balance', 1000], ['alipayH5', 5000]), pay_password }
  expect(callAs({ ...place, userId: 2001 }, 'POST /api/order/pay/new', params).pay_state).toBe(2)
  // 50,000 is what the freight account opens with.
  expect(readAccount(place, userAccount(2001, 'freight')).available).toBe(50_000 - 800)
})

// Both users wait at first; the bank's answer comes only when time passes. It declines the card of
// 1004, which brings the order back to state 1, ready for another attempt.
test.each([
  [1001, 3],
  [1004, 1],
])("the bank's answer to the card of %i leaves the state %i", (userId, pay_state) => {
  const { place, call, order } = shop(6000, userId)
  const placed = order()
  expect(payOrder(call({ ...by('zhongjin'), pay_password }), placed).pay_state).toBe(2)
  passTime(place, 1000)
  expect(payFieldsOf(place, placed).pay_state).toBe(pay_state)
})

test("a pool's order is paid later under its own pool, and once", () => {
  const dealer = { ...openPlace('dealer'), userId: 2001 }
  const lines = [{ specId: allGoods(dealer)[0]?.specs[0]?.id ?? 0, count: 1, price: 6000 }]
  const order = placeOrder(dealer, { buyerId: 2001, poolId: 501, lines, delivery: { way: 'none' } })
  const funds = () => readAccount(dealer, userAccount(2001, 'pool', 501)).available
  const before = funds()
  // The policy can be given apart from the order, to try one that the order doesn't belong to.
  const later = (params: PayParams, policyId = 501) =>
    callAs(dealer, 'POST /api/policy/order/pay', { policyId, orderId: order.id, ...params })

  const shares = combined(['balance', 1000], ['zhongjin', 5000])
  expect(refusalOf(() => later({ ...shares, pay_password }, 502))).toBe('订单不属于该政策')
  expect(later({ ...shares, pay_password }).pay_state).toBe(2)
  // Fails the bank's part by hand. The 1000 from the pool stays paid, so the rest is 5000.
  settlePart(dealer, ...lastAttempt(dealer), 'failed')
  // The password that has begun a payment doesn't serve for its rest.
  const rest = combined(['zhongjin', 5000])
  expect(refusalOf(() => later(rest))).toBe('支付密码错误')
  later({ ...rest, pay_password })
  passTime(dealer, 1000)
  expect(payFieldsOf(dealer, order).pay_state).toBe(3)
  expect(refusalOf(() => later({ ...rest, pay_password }))).toBe('已支付，请勿重复支付')
  // Only the first share came out of the pool; the bank paid the other 5000.
  expect(funds()).toBe(before - 1000)
  expectBooksInOrder(dealer)
})

test('a combination that waits for its bank is not charged again', () => {
  const { place, call, order } = shop()
  const placed = order()
  const shares = { ...combined(['balance', 1000], ['zhongjin', 5000]), pay_password }
  payOrder(call(shares), placed)
  const again = (params: PayParams) =>
    refusalOf(() =>
      callAs({ ...place, userId: 1001 }, 'POST /api/order/pay/new', { ...params, order_id: placed.id }),
    )
  const rest = combined(['zhongjin', 5000])
  // While the bank's part waits, even the right rest with the right password is refused, or the
  // card could be charged twice.
  expect(again({ ...rest, pay_password })).toBe('支付结果确认中，请稍后再试')
  passTime(place, 1000)
  expect(again({ ...rest, pay_password })).toBe('已支付，请勿重复支付')
  expectBooksInOrder(place)
})

test('a payment whose notice is late is neither withdrawn nor repeated, and known once asking tells', () => {
  const { place, call, order } = shop()
  const placed = order()
  payOrder(call(by('wxpay')), placed)
  const order_id = placed.id
  const buyer = { ...place, userId: 1001 }
  const state = () => {
    callAs(buyer, 'POST /api/order/pay/state', { order_id })
    return payFieldsOf(place, placed).pay_state
  }
  const withdraw = () => refusalOf(() => callAs(buyer, 'POST /api/order/pay/cancel', { order_id }))
  // From here on the provider says that the payment is under way, so asking settles nothing, and
  // neither withdrawing nor paying by another way is let through.
  delayNotice(place, ...lastAttempt(place), 'underWay')
  const again = () =>
    refusalOf(() => callAs(buyer, 'POST /api/order/pay/new', { order_id, ...by('balance'), pay_password }))
  // The calls run from left to right, each against the state the one before has left.
  expect([state(), withdraw(), again()]).toEqual([
    2,
    '支付结果确认中，请稍后再试',
    '支付结果确认中，请稍后再试',
  ])
  delayNotice(place, ...lastAttempt(place), 'paid')
  // `payFieldsOf` only reads the record and doesn't ask the provider, so the payment still shows
  // as waiting although the provider has it as paid.
  expect(payFieldsOf(place, placed).pay_state).toBe(2)
  const cancel = () => callAs(buyer, 'POST /api/order/cancel', { order_id })
  expect([refusalOf(cancel), withdraw()]).toEqual(['订单已支付，请刷新后再操作', '订单已支付'])
  expect([state(), placed.state]).toEqual([3, 'toShip'])
  expectBooksInOrder(place)
})
