/*
 * Runs the card endpoints against a freshly seeded world and checks balances, flows and refusals.
 * The tests go through callAs as particular users, and some place, pay or cancel orders directly
 * through the models. Expected sums build on the seeded balances, so a change to the seeds moves
 * them too. The last tests cover services written off from card orders, and how a refund claim
 * blocks them and is valued.
 */
import { beforeEach, expect, test } from 'vitest'
import { findGoods } from '../../model/goods'
import { cancelOrder, findOrder, paymentOf, placeOrder } from '../../model/orders'
import { pay, settlePart } from '../../model/payments'
import { expectBooksInOrder, openPlace, refusalOf } from '../../model/testing'
import { digest } from '../../passwords'
import { callAs } from '../../testing'
import type { Place } from '../../world'
import { fileAfterSale } from '../afterSale/filing'
import { takeStep } from '../afterSale/steps'
import { payBack } from '../afterSale/testing'

/**
 * The first seeded card of company 3000, which can be recharged and is valid in every shop.
 */
const CARD = 3021
/**
 * HOLDER and CUSTOMER are the seeded holders of this card; STRANGER holds none.
 */
const [HOLDER, SELLER, CUSTOMER, STRANGER] = [3001, 3004, 3006, 3005]
const password = digest('123456')

let place: Place
// A new world for each test keeps the money and codes used in one from showing in the next.
beforeEach(() => {
  place = openPlace('agent')
})

const user = (userId = HOLDER) => ({ ...place, userId })
/**
 * Reads the first card in the list, which is CARD for both holders.
 */
const balance = (userId = HOLDER) => callAs(user(userId), 'GET /api/store/card/user/cards', {})[0]?.amount
const flows = (userId = HOLDER) =>
  callAs(user(userId), 'GET /api/store/card/user/flow/list', { cardId: CARD })

test("a deposit arrives on the customer's card and in the flows, and only their seller may make it", () => {
  const deposit = (sellerId: number, amtRecharge = 1230) =>
    callAs(user(sellerId), 'POST /api/store/card/recharge/guide/recharge', {
      cardId: CARD,
      userId: CUSTOMER,
      amtRecharge,
    })
  // Neither of these two gets as far as the card: the refusal is about the customer, not about the
  // money.
  expect(refusalOf(() => deposit(STRANGER))).toBe('客户不存在')
  expect(refusalOf(() => deposit(CUSTOMER))).toBe('客户不存在')
  expect(refusalOf(() => deposit(SELLER, 0))).toBeDefined()
  deposit(SELLER)

  // The seeds leave CUSTOMER 128_050 on this card.
  expect(balance(CUSTOMER)).toBe(128_050 + 1230)
  expect(flows(CUSTOMER)[0]).toMatchObject({ type: 'recharge', amount: 1230, operatorName: '陈掌柜' })
  // '掌柜' is looked for in the operator's name as well as the holder's, so the seller's deposits
  // are found by it.
  const filter = { cardId: CARD, operateState: 1, rechargeType: 'proxy', username: '掌柜' }
  const listed = callAs(user(SELLER), 'GET /api/store/card/store/flow/list', filter)
  // The new deposit comes first; the two of 60_000 are the seeded counter deposits, one for each
  // holder.
  expect(listed.map((flow) => flow.rechargeAccountChange)).toEqual([1230, 60_000, 60_000])
  expect(refusalOf(() => callAs(user(STRANGER), 'GET /api/store/card/store/flow/list', filter))).toBe(
    '您不是该门店的员工',
  )
  expectBooksInOrder(place)
})

test('a rule is sold at its own price while the store takes part, and brings its bonus', () => {
  const way = { payment: 'balance', paymentDetail: 'balance', password }
  // The default is the price of rule 21, 100 yuan in fen.
  const buy = (amount = 10_000) =>
    callAs(user(), 'POST /api/recharge/pay', {
      ...way,
      accountType: 12,
      storeCardId: CARD,
      ruleId: 21,
      amount,
    })
  expect(refusalOf(() => buy(1))).toBe('支付金额与充值方案不一致')
  buy()
  // 2000 from the seeds, 10_000 paid and 1000 of bonus.
  expect(balance()).toBe(2000 + 11_000)
  expect(flows()[0]).toMatchObject({ type: 'recharge', amount: 11_000, giveAmount: 1000 })
  expectBooksInOrder(place)

  // 3032 is the second activity, the one that rule 21 belongs to and the only one running with
  // this store in it.
  callAs(user(), 'POST /api/store/activity/participation', {
    cardId: CARD,
    activityId: 3032,
    participate: false,
  })
  // With the store out, the card's own rules 1 to 3 are offered in its place, so 21 isn't found.
  expect(refusalOf(buy)).toBe('该充值方案已失效')
})

test('a pass-code counts once', () => {
  // The first two are one code in different case, and the third doesn't exist.
  const codes = 'CARD10\ncard10\nNONE'
  const submit = () =>
    callAs(user(), 'POST /api/store/card/redeem_code/submit', { cardId: CARD, codeList: codes })
  const check = callAs(user(), 'POST /api/store/card/redeem_code/query', { cardId: CARD, codeName: codes })
  expect(check).toMatchObject({ scuessCodeNum: 1, failCodeNum: 1, moneyNum: 1000 })
  submit()
  // The first submit deleted CARD10, which leaves no valid code.
  expect(refusalOf(submit)).toBe('口令无效或已被兑换')
  // 2000 from the seeds and 1000 for the code, credited once.
  expect(balance()).toBe(3000)
})

test('a card pays only for its goods, and its flows show the payment and the refund', () => {
  const lines = [{ specId: findGoods(place, 30_005).specs[0]?.id ?? 0, count: 1, price: 500 }]
  const order = placeOrder(place, { buyerId: HOLDER, lines, delivery: { way: 'none' } })
  const payBy = (cardId: number) =>
    callAs(user(), 'POST /api/order/pay/new', {
      order_id: order.id,
      pay_password: password,
      payment: 'storeCard',
      payment_detail: `storeCard_${cardId}`,
    })
  // Card 3022 pays for goods 30000 to 30003, and the order holds 30005.
  expect(refusalOf(() => payBy(3022))).toBe('订单中有该卡不适用的商品')
  payBy(CARD)
  const paid = callAs(user(), 'GET /api/order/detail', { order_id: order.id })
  expect(paid?.payment_process_type).toBe('storeCard')
  cancelOrder(place, order)
  // Newest first, so the refund leads. Neither flow has a note, so its type comes from the sign of
  // the change.
  expect(flows().slice(0, 2)).toMatchObject([
    { type: 'refund', amount: 500 },
    { type: 'pay', amount: 500 },
  ])
})

// Card 1022 pays for goods 10000 to 10003. The rows try goods that all fit, one that doesn't among
// them, and no goods at all, as with a fee.
test.each([
  ['10000,10001', undefined],
  ['10000,10005', '订单中有该卡不适用的商品'],
  [undefined, '该卡仅限购买指定商品'],
])('for the goods %s, the ways tell beforehand what hinders a restricted card: %s', (goodsIds, reason) => {
  const ways = callAs({ ...openPlace('mall'), userId: 1001 }, 'GET /api/user/pay', {
    businessType: 0,
    goodsIds,
  })
  const way = (cardId: number) => ways.find(({ paymentDetail }) => paymentDetail === `storeCard_${cardId}`)
  // The unrestricted card can pay in all three cases, which shows that the reason lies with the
  // other card.
  expect(way(1021)?.available).toBe(true)
  // Without a reason the way must be available, and with one it must not.
  expect([way(1022)?.available, way(1022)?.notAvailableReason]).toEqual([!reason, reason])
})

test("a shop's own card pays once a link has led its holder there", () => {
  // Asking for a shop's info moves the user into that shop, and the ways are then judged there
  // unless shopId names another.
  const hindranceIn = (shop_id: number, shopId?: number) => {
    callAs(user(), 'GET /api/shop/info', { shop_id })
    const ways = callAs(user(), 'GET /api/user/pay', { businessType: 0, goodsIds: '30000', shopId })
    return ways.find(({ name }) => name === '门店畅享卡')?.notAvailableReason
  }
  const reason = '该卡仅限陈掌柜的小店使用'
  // The card is a single_shop one of 3002, so it is hindered in 3001 and free in 3002.
  expect([hindranceIn(3001), hindranceIn(3002)]).toEqual([reason, undefined])
  // An order's own shop counts, wherever its payer is.
  expect([hindranceIn(3001, 3002), hindranceIn(3002, 3001)]).toEqual([undefined, reason])

  // There, it still pays no order of another shop.
  const lines = [{ specId: findGoods(place, 30_005).specs[0]?.id ?? 0, count: 1, price: 500 }]
  // The last visit above left the payer in 3002, where the card is valid, so the refusal can only
  // come from the order's own shop, 3001.
  const order = placeOrder(place, { buyerId: HOLDER, shopId: 3001, lines, delivery: { way: 'none' } })
  const share = { payment: 'storeCard', payment_detail: 'storeCard_3023', pay_password: password }
  const payment = () => callAs(user(), 'POST /api/order/pay/new', { order_id: order.id, ...share })
  expect(refusalOf(payment)).toBe(reason)
})

test("a card's flows are shown to its holder and their seller alone", () => {
  const read = (readerId: number, userId?: number) => () =>
    callAs(user(readerId), 'GET /api/store/card/user/flow/list', { cardId: CARD, userId })
  expect(read(SELLER, CUSTOMER)()).toEqual(flows(CUSTOMER))
  // The two refusals differ: asking about someone else's customer fails on the customer, while
  // asking about oneself without a card fails on the card.
  expect(refusalOf(read(STRANGER, CUSTOMER))).toBe('客户不存在')
  expect(refusalOf(read(STRANGER))).toBe('储值卡不存在')
})

test("a write-off is the seller's, happens whole or not at all, and the last one completes the order", () => {
  const orderId = 300_043
  const items = () => callAs(user(SELLER), 'GET /api/cardItem/list', { orderId })
  // Takes all that is left of each use, so that writing it off once finishes the order.
  const all = items().map(({ cardItemId, userId, availableNum = 0 }) => ({
    cardItemId,
    userId,
    num: availableNum,
  }))
  const writeOff = (userId: number, lines = all) =>
    callAs(user(userId), 'POST /api/cardItem/verification', { items: lines })
  // HOLDER is the buyer of this order, which gives no right to write it off.
  expect(refusalOf(() => writeOff(HOLDER))).toBe('没有权限')
  // The first use is listed twice: the first line takes all that is left of it, and the second
  // finds 0.
  expect(refusalOf(() => writeOff(SELLER, [...all.slice(0, 1), ...all]))).toBe('到店体验仅剩0次')
  // The 3 were used before the test. That the count is still 3 shows that the first line was
  // undone with the second.
  expect(items().map(({ useNum }) => useNum)).toEqual([3, 0, 0, 0])

  writeOff(SELLER)
  expect(findOrder(place, orderId).state).toBe('completed')
  expectBooksInOrder(place)
})

test('a card rests while its money may go back, and is worth what is left of it', () => {
  const [spec = expect.unreachable()] = findGoods(place, 30_111).specs
  const order = placeOrder(place, {
    buyerId: HOLDER,
    shopId: 3002,
    delivery: { way: 'none' },
    lines: [{ specId: spec.id, count: 2 }],
  })
  settlePart(
    place,
    paymentOf(place, order),
    pay(place, paymentOf(place, order), { channel: 'wxpay' }) ?? expect.unreachable(),
    'paid',
  )
  // Writes off visits from the first use in the order's list, which is fetched anew on each call.
  const use = (num: number) => {
    const [{ cardItemId = 0 } = {}] = callAs(user(SELLER), 'GET /api/cardItem/list', { orderId: order.id })
    callAs(user(SELLER), 'POST /api/cardItem/verification', { items: [{ cardItemId, num, userId: HOLDER }] })
  }
  use(5)
  // The services of a card are worth 564 yuan, and a visit is worth 58.
  const unusedAfter = (visits: number) => Math.floor((order.total * (2 * 564 - visits * 58)) / (2 * 564))
  const [line = expect.unreachable()] = order.lines
  const asked = { type: 'refund', reason: '其他原因', phone: '13800000001', isReceived: true } as const
  const claims = [{ lineId: line.id, count: 2 }]
  // One fen above the unused worth is refused, and the next claim, for exactly that worth, is
  // accepted.
  expect(
    refusalOf(() => fileAfterSale(place, order, { ...asked, claims, amount: unusedAfter(5) + 1 })),
  ).toMatch('可退金额')
  const sale = fileAfterSale(place, order, { ...asked, claims, amount: unusedAfter(5) })
  // While the claim is open no visit can be written off; once it is refused the next one goes
  // through.
  expect(refusalOf(() => use(1))).toBe('当前订单状态不允许此操作')
  takeStep(place, sale, 'refuse')
  use(1)
  // The visit after the refused claim lowers the worth, so the money paid back is that after six
  // visits and not five.
  expect(payBack(user(), order)).toBe(unusedAfter(6))
  expect([order.state, refusalOf(() => use(1))]).toEqual(['completed', '当前订单状态不允许此操作'])
  expectBooksInOrder(place)
})
