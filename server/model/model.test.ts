// @vitest-environment node
import { afterEach, beforeEach, expect, test } from 'vitest'
import { Refusal } from '../endpoint'
import { tenants } from '../tenants'
import { memory, type Place } from '../world'
import { grantCredit, heldPart, postMoney, readAccount, shopAccount, userAccount } from './accounts'
import { sum } from './amounts'
import { addToCart, cartItems } from './carts'
import { HOUR } from './clock'
import {
  cancelOrder,
  completeOrder,
  confirmOrder,
  discountOrder,
  type Order,
  type OrderDraft,
  orderCancelled,
  orderPaid,
  orders,
  ordersOfPayment,
  payApart,
  paymentOf,
  placeOrder,
  refundOrder,
  shipOrder,
} from './orders'
import {
  delayNotice,
  openPayment,
  type PaymentPart,
  pay,
  type Share,
  settlePart,
  takeNotice,
  unpaidRest,
  withdrawAttempt,
} from './payments'
import { worldOpened } from './signal'
import { cloudStock, localStock, postStock, shopStock, stockLog, stockOf } from './stock'
import { expectBooksInOrder, openPlace, passTime, refusalOf } from './testing'

const BUYER = 2001
const SPEC = 200_001
/**
 * The shop and the buyer share the number 2001 but are separate holders, with separate accounts.
 */
const SHOP = shopStock(2001)
const WALLET = userAccount(BUYER)
const TILL = shopAccount(2001)

/**
 * Both are set anew before each test. The helpers below read them when called, so they work inside
 * a test but not while the file loads.
 */
let place: Place
let before: ReturnType<typeof figures>

const figures = () => ({
  stock: stockOf(place, SHOP, SPEC),
  wallet: readAccount(place, WALLET).available,
  till: readAccount(place, TILL).available,
})

/**
 * Changes count from the start of the test, not from the previous check, and a figure left out
 * must be unchanged. An empty object thus says that everything is back where it was.
 */
function expectChanges({ stock = 0, wallet = 0, till = 0 }) {
  const expected = { stock: before.stock + stock, wallet: before.wallet + wallet, till: before.till + till }
  expect(figures()).toEqual(expected)
}

/** Two pieces at 1000, and 500 more. */
const draft = (more?: Partial<OrderDraft>): OrderDraft => ({
  buyerId: BUYER,
  lines: [{ specId: SPEC, count: 2, price: 1000 }],
  freight: 600,
  discount: 100,
  delivery: { way: 'express' },
  ...more,
})

/**
 * The cast holds where a part still waits for its outcome, as with wxpay or alipay. Callers that
 * pay from the balance alone don't use the result.
 */
const payOrder = (order: Order, ...shares: Share[]) =>
  pay(place, paymentOf(place, order), ...shares) as PaymentPart

/**
 * A payment from the balance is settled at once, so no `settlePart` is needed.
 */
function paidOrder(more?: Partial<OrderDraft>) {
  const order = placeOrder(place, draft(more))
  payOrder(order, { channel: 'balance' })
  return order
}

/**
 * Kept in `memory`, so the list belongs to one place and is rolled back together with a refused
 * operation.
 */
const heard = memory((): string[] => [])
orderPaid.listen((place, { remark }) => {
  // The entry is pushed before the refusal below, so that a test can see it disappear again.
  if (remark) heard(place).push(`paid ${remark}`)
  if (remark === 'used coupon') throw new Refusal(1, '优惠券已使用')
})
// The listener sees the state that the order has ended in, which tells an expired order from a
// cancelled one.
orderCancelled.listen((place, { remark, state }) => remark && heard(place).push(`${state} ${remark}`))

beforeEach(() => {
  place = openPlace('dealer')
  // Taken after the seeds have run, so their orders and stock are part of the starting point.
  before = figures()
})

afterEach(() => {
  expectBooksInOrder(place)
  // The log must add up to the present stock, which means that the opening stock has to be logged
  // as well. A change of stock that bypasses the log fails whichever test made it.
  const log = stockLog(place, SHOP).filter(({ specId }) => specId === SPEC)
  expect(sum(log, ({ change }) => change)).toBe(figures().stock)
})

test.for(tenants)('$code opens with its books in order, on seeds that nobody can change', (tenant) => {
  expectBooksInOrder(openPlace(tenant.code.replace('velmora-', '')))
  // `pop` throws a TypeError on a frozen array. A tenant without goods would fail here, because
  // nothing would be thrown.
  expect(() => tenant.goods[0]?.specs.pop()).toThrow(TypeError)
})

test('an order takes stock when placed and money when paid, once, and pays the shop when completed', () => {
  const order = placeOrder(place, draft({ remark: 'a' }))
  expectChanges({ stock: -2 })
  expect(refusalOf(() => shipOrder(place, order))).toMatch('不允许')
  payOrder(order, { channel: 'balance' })
  expect(refusalOf(() => payOrder(order, { channel: 'balance' }))).toMatch('重复支付')
  // The total is 2 × 1000 + 600 - 100 = 2500. The money has left the wallet, but the shop sees
  // none of it before the order is completed.
  expectChanges({ stock: -2, wallet: -2500 })
  shipOrder(place, order)
  expect(refusalOf(() => cancelOrder(place, order))).toMatch('不允许')
  completeOrder(place, order)
  expect(refusalOf(() => completeOrder(place, order))).toMatch('不允许')
  expectChanges({ stock: -2, wallet: -2500, till: 2500 })
  // A single entry shows that the refused second payment did not reach the listeners.
  expect(heard(place)).toEqual(['paid a'])
})

// The drafts are functions because this table is built while the file loads, before `before` has a
// value. In the first case each line alone fits the stock and both together ask for one piece too
// many; in the third, 2000 + 600 - 2601 leaves -1.
test.for<[string, () => Partial<OrderDraft>, string]>([
  [
    'two lines that together exceed the stock',
    () => ({ lines: [before.stock, 1].map((count) => ({ specId: SPEC, count })) }),
    '库存不足',
  ],
  ['a count below one', () => ({ lines: [{ specId: SPEC, count: -1 }] }), '数量不正确'],
  ['a discount above the price', () => ({ discount: 2601 }), '金额不正确'],
  ['a part of a fen', () => ({ freight: 0.5 }), '金额不正确'],
])('an order with %s leaves nothing behind', ([, more, message]) => {
  // The seeds may have placed orders of their own, so the length is compared and not expected to
  // be 0.
  const count = orders(place).length
  expect(refusalOf(() => placeOrder(place, draft(more())))).toMatch(message)
  expect(orders(place)).toHaveLength(count)
  expectChanges({})
})

// The order costs 2500, and a share without an amount takes what the others leave. So 2499 alone
// falls one short, 2600 leaves -100 for wxpay, and the last case asks 2000 of the award account.
test.for<[Share[], string]>([
  [[{ channel: 'balance', amount: 2499 }], '不一致'],
  [[{ channel: 'balance', amount: 2600 }, { channel: 'wxpay' }], '金额不正确'],
  [[{ channel: 'alipay', amount: 500 }, { channel: 'wxpay' }], '只能选择一种'],
  [
    [
      { channel: 'balance', amount: 500 },
      { channel: 'balance', account: userAccount(BUYER, 'award') },
    ],
    '余额不足',
  ],
])('a payment of %j charges nothing', ([shares, message]) => {
  const order = placeOrder(place, draft())
  expect(refusalOf(() => payOrder(order, ...shares))).toMatch(message)
  // In the last case the first 500 could have been charged, so the empty parts show that the
  // shares succeed or fail together.
  expect(paymentOf(place, order)).toMatchObject({ state: 'open', parts: [] })
  expectChanges({ stock: -2 })
})

test("a listener's refusal undoes the payment, and what the areas remember of it", () => {
  const order = placeOrder(place, draft({ remark: 'used coupon' }))
  expect(refusalOf(() => payOrder(order, { channel: 'balance' }))).toBe('优惠券已使用')
  // The state, the wallet and the listener's own memory all go back, although the listener had
  // already pushed its entry.
  expect([order.state, heard(place)]).toEqual(['unpaid', []])
  expectChanges({ stock: -2 })
})

test('a combined payment keeps its paid part over a failed attempt, whose late outcome counts no more', () => {
  const order = placeOrder(place, draft())
  const payment = paymentOf(place, order)
  // The 1000 from the balance is paid at once, and wxpay waits with the remaining 1500.
  const first = payOrder(order, { channel: 'balance', amount: 1000 }, { channel: 'wxpay' })
  // Closes the waiting attempt only; the part already paid stays, which is why a discount is
  // refused next.
  withdrawAttempt(payment)
  expect(refusalOf(() => discountOrder(place, order, 100))).toMatch('已部分支付')
  const second = payOrder(order, { channel: 'alipay' })
  expect(refusalOf(() => settlePart(place, payment, first, 'paid'))).toBe('交易已关闭')
  expect([second.amount, order.state]).toEqual([1500, 'unpaid'])
  settlePart(place, payment, second, 'paid')
  // With nothing waiting any more, withdrawing changes nothing and the order stays paid.
  withdrawAttempt(payment)
  expect(order.state).toBe('toShip')
  expectChanges({ stock: -2, wallet: -1000 })
  cancelOrder(place, order)
  // The 1000 returns to the wallet; the 1500 paid by alipay never touched it and so doesn't show
  // in these figures.
  expectChanges({})
})

test('an unpaid order expires and gives back what it took, unless staff are yet to see its voucher', () => {
  const [order, offline] = [placeOrder(place, draft({ remark: 'a' })), placeOrder(place, draft())]
  const part = payOrder(order, { channel: 'balance', amount: 1000 }, { channel: 'wxpay' })
  payOrder(offline, { channel: 'offline' })
  passTime(place, HOUR)
  expect([heard(place), offline.state]).toEqual([['expired a'], 'unpaid'])
  expect(refusalOf(() => settlePart(place, paymentOf(place, order), part, 'paid'))).toBe('交易已关闭')
  // The two missing pieces are those of the offline order. The expired one has given back its
  // stock and the 1000 already paid.
  expectChanges({ stock: -2 })
})

test.for([
  [false, 'toShip'],
  [true, 'unpaid'],
] as const)('the bank answers after a moment; declined: %s', ([isDeclined, state]) => {
  const order = placeOrder(place, draft())
  payOrder(order, { channel: 'zhongjin', isDeclined })
  expect(order.state).toBe('unpaid')
  // The answer needs the clock to move on; until then the order stays unpaid whichever way the
  // bank decides.
  passTime(place, 1000)
  expect(order.state).toBe(state)
})

test('orders split off are cancelled together until they are paid, and one by one after', () => {
  const states = ({ paymentId }: Order) => ordersOfPayment(place, paymentId).map(({ state }) => state)
  // Two drafts placed in one call share one payment, and the call gives back the first order.
  const unpaid = placeOrder(place, draft(), draft())
  cancelOrder(place, unpaid)
  expect(states(unpaid)).toEqual(['cancelled', 'cancelled'])
  const paid = placeOrder(place, draft(), draft())
  payOrder(paid, { channel: 'balance' })
  // The payment holds 5000, but a refund is limited by what this order cost, 2500.
  expect(refusalOf(() => refundOrder(place, paid, { amount: 2501 }))).toMatch('可退金额')
  cancelOrder(place, paid)
  expect(states(paid)).toEqual(['cancelled', 'toShip'])
  expectChanges({ stock: -2, wallet: -2500 })
})

test('refunds before and after the end never give back more than was bought', () => {
  const order = paidOrder()
  // Gives back a function, so that the same refund can either be run or be handed to `refusalOf`.
  const back = (amount: number, count: number) => () =>
    refundOrder(place, order, { amount, returned: [{ lineId: order.lines[0]?.id ?? 0, count }] })
  back(1000, 1)()
  completeOrder(place, order)
  // On completion the shop receives what is left after the refund, 2500 - 1000 = 1500.
  expectChanges({ stock: -1, wallet: -1500, till: 1500 })
  expect(refusalOf(back(1501, 1))).toMatch('可退金额')
  expect(refusalOf(back(1500, 2))).toMatch('可退数量')
  // The order has ended by now, so this money comes out of the shop's account again.
  back(1500, 1)()
  expectChanges({})
})

test('a combined payment gives each share back once, in refunds and when the order is cancelled', () => {
  const order = placeOrder(place, draft())
  settlePart(
    place,
    paymentOf(place, order),
    payOrder(order, { channel: 'balance', amount: 1000 }, { channel: 'wxpay' }),
    'paid',
  )
  const refunded = () => paymentOf(place, order).parts.map((part) => part.refunded)
  refundOrder(place, order, { amount: 700, returned: [{ lineId: order.lines[0]?.id ?? 0, count: 1 }] })
  refundOrder(place, order, { amount: 700 })
  // The balance share is used up first: 700 from it, then its last 300 and 400 from wxpay.
  expect(refunded()).toEqual([1000, 400])
  expectChanges({ stock: -1 })
  // Cancelling returns only the rest, 1100 to wxpay and the one piece that had not come back.
  cancelOrder(place, order)
  expect(refunded()).toEqual([1000, 1500])
  expectChanges({})
})

test.for([
  ['cancelled', (order: Order) => cancelOrder(place, order)],
  ['expired', () => passTime(place, HOUR)],
] as const)('what is paid for an order that was %s meanwhile goes back to the payer', ([state, end]) => {
  const order = placeOrder(place, draft())
  const payment = paymentOf(place, order)
  const part = payOrder(order, { channel: 'balance', amount: 1000 }, { channel: 'wxpay' })
  // While the provider is still confirming, the attempt can't be withdrawn, yet the order itself
  // can end.
  delayNotice(place, payment, part, 'underWay')
  expect(refusalOf(() => withdrawAttempt(payment))).toMatch('确认中')
  end(order)
  expectChanges({})
  takeNotice(place, payment, part)
  // The late notice does not revive the order. The 1000 went back when it ended, and the 1500 goes
  // back now, which makes 2500.
  expect([order.state, order.refunded, part.refunded]).toEqual([state, 2500, 1500])
  expectChanges({})
})

test('an order whose payment the provider knows of does not expire', () => {
  const order = placeOrder(place, draft())
  // The provider has the money, but the order has not heard of it. The hour that ends other unpaid
  // orders must leave this one paid.
  delayNotice(place, paymentOf(place, order), payOrder(order, { channel: 'wxpay' }), 'paid')
  passTime(place, HOUR)
  expect(order.state).toBe('toShip')
})

test('orders placed together are paid one by one later, each with its part of what was paid', () => {
  // The totals are 2500 and 2000 + 3100 - 100 = 5000.
  const order = placeOrder(place, draft(), draft({ freight: 3100 }))
  const other = orders(place).at(-1) ?? order
  payOrder(order, { channel: 'balance', amount: 1001 }, { channel: 'wxpay' })
  payApart(place, other)
  const rests = () => [order, other].map((one) => unpaidRest(paymentOf(place, one)))
  // The 1001 is shared in the ratio of the totals: 333.67 is rounded down to 333, and the other
  // order gets the remaining 668, so no fen is lost.
  expect(rests()).toEqual([2500 - 333, 5000 - 668])
  payOrder(other, { channel: 'balance' })
  expect([rests()[1], order.state, other.state]).toEqual([0, 'unpaid', 'toShip'])
  cancelOrder(place, order)
  // The wallet gave 1001 and then 4332, and gets back the 333 of the cancelled order: -5000.
  expectChanges({ stock: -2, wallet: -5000 })
  expect(other.state).toBe('toShip')
})

test('a sale on credit pays the shop when it is paid, at the price that the seller left', () => {
  const order = placeOrder(place, draft({ isOnCredit: true }))
  completeOrder(place, order)
  // An hour would end an ordinary unpaid order; this one is completed already and goes on waiting
  // for its money.
  passTime(place, HOUR)
  expect(refusalOf(() => refundOrder(place, order, { amount: 1 }))).toMatch('不允许')
  discountOrder(place, order, 500)
  payOrder(order, { channel: 'balance' })
  // The discount leaves 2000, which reaches the shop at once because completion came before the
  // payment.
  expectChanges({ stock: -2, wallet: -2000, till: 2000 })
})

test("stock bought into a pool's cloud can be picked up from that pool alone", () => {
  const held = () => [cloudStock(BUYER, 502), localStock(BUYER)].map((holder) => stockOf(place, holder, SPEC))
  // Without freight, the discount of 2000 brings the total to 0, so picking up moves goods and
  // costs nothing.
  const pickUp = (poolId: number) => paidOrder({ kind: 'agent', poolId, freight: 0, discount: 2000 })
  confirmOrder(place, paidOrder({ kind: 'reserve', poolId: 502 }))
  expect(held()).toEqual([2, 0])
  // The two pieces lie in pool 502, so pool 503 can't supply them even though the buyer is the
  // same.
  expect(refusalOf(() => pickUp(503))).toMatch('库存不足')
  const order = pickUp(502)
  confirmOrder(place, order)
  completeOrder(place, order)
  expect(held()).toEqual([0, 2])
  const shift = { from: localStock(BUYER), to: localStock(2004), specId: SPEC, reason: '调拨' }
  // The first shift alone would take both pieces. The second finds none left, and the refusal must
  // undo the first as well.
  expect(refusalOf(() => postStock(place, { ...shift, count: 2 }, { ...shift, count: 1 }))).toMatch(
    '库存不足',
  )
  expect(held()).toEqual([0, 2])
})

test('a recharge arrives when the provider says so', () => {
  const payment = openPayment(place, {
    payerId: BUYER,
    purpose: 'recharge',
    title: '充值',
    amount: 1999,
    payee: WALLET,
  })
  const part = pay(place, payment, { channel: 'wxpay' }) as PaymentPart
  expectChanges({})
  settlePart(place, payment, part, 'paid')
  // A repeated outcome is refused, so the wallet is credited once.
  expect(refusalOf(() => settlePart(place, payment, part, 'paid'))).toMatch('重复支付')
  expectChanges({ wallet: 1999 })
})

test('an account gives no more than it has and its credit, and nothing of what is held', () => {
  const send = (amount: number) => () => postMoney(place, { from: WALLET, to: TILL, amount, reason: '转账' })
  // The held 100 still belongs to the account but can't be spent, so sending the whole former
  // balance falls 100 short.
  postMoney(place, { from: WALLET, to: heldPart(WALLET), amount: 100, reason: '提现' })
  expect(refusalOf(send(before.wallet))).toBe('余额不足')
  expect(refusalOf(send(-1))).toBe('金额不正确')
  grantCredit(place, WALLET, 100)
  send(before.wallet)()
  // The credit of 100 covers the gap. Available is -100, and with the held 100 the total is 0.
  expect(readAccount(place, WALLET)).toMatchObject({ available: -100, total: 0 })
  expect(refusalOf(send(1))).toBe('余额不足')
})

test('a cart joins items of one spec and unit, and drops one of which nothing is left', () => {
  const cart = { userId: 2004, type: 'purchase' } as const
  for (const item of [{ count: 2 }, { count: 1, unitId: 7 }, { count: 3 }, { count: -4, unitId: 7 }])
    addToCart(place, cart, { shopId: 1001, specId: SPEC, ...item })
  // The items without a unit add up to 2 + 3 = 5. Those of unit 7 come to 1 - 4 = -3 and are
  // dropped.
  expect(cartItems(place, cart)).toMatchObject([{ count: 5 }])
  // The pool is part of what identifies a cart, so the same user's cart for pool 501 is a
  // different one and empty.
  expect(cartItems(place, { ...cart, poolId: 501 })).toEqual([])
})

test('a seed that is refused is a fault of the server, and says whose it is', () => {
  // The listener stays registered after this test, so the flag is what stops it from refusing
  // worlds opened later.
  let isRefused = true
  worldOpened.listen(() => {
    if (isRefused) throw new Refusal(1, '库存不足')
  })
  expect(() => openPlace('agent')).toThrow('A seed of velmora-agent was refused: 库存不足')
  isRefused = false
})
