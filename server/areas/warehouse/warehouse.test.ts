/*
 * Drives the stock endpoints through callAs and checks their replies against the model: payments
 * in parts, cloud and local stock, and refusals by their message. company() gives a test its place
 * and makes callers that share it, so what one user does is met by the others. The money comes
 * from outside the endpoints, by settlePart or delayNotice on what lastAttempt returns. A test
 * therefore has to create a purchase or ask for its next part before it can settle anything.
 */
import { expect, test } from 'vitest'
import { fileApplication } from '../../model/applications'
import { delayNotice, settlePart } from '../../model/payments'
import { localStock, stockOf } from '../../model/stock'
import { expectBooksInOrder, lastAttempt, openPlace, refusalOf } from '../../model/testing'
import { digest } from '../../passwords'
import { me } from '../../people'
import { callAs } from '../../testing'
import type { Place } from '../../world'
import { cloudCount } from './holdings'

/**
 * Goods lines carry both ids, while cloudCount and stockOf look a count up by spec_id alone.
 */
const CLEANSER = { goods_id: 20000, spec_id: 200000 }

/**
 * Users made by one call spread the same place and differ only in userId. Take all the users of a
 * test from one call, or they would not be sure to meet in the same state.
 */
function company() {
  const place = openPlace('dealer')
  return (userId: number) => ({ ...place, userId })
}

/**
 * Settles the newest attempt as paid. lastAttempt yields the payment and its part, which fill the
 * two middle arguments, so a new part must be on offer before each call.
 */
const payOffered = (place: Place) => settlePart(place, ...lastAttempt(place), 'paid')

test('a first purchase activates its dealer with the last payment, and only its payer goes on with it', () => {
  const user = company()
  const buyer = user(2008)
  // The second argument lets somebody else try the same application, 200800.
  const create = (num: number, by = buyer) =>
    callAs(by, 'POST /api/agent/stock/create', { goods: [{ ...CLEANSER, num }], apply_id: 200800 })
  // One piece short of 60 is enough for a refusal.
  expect(refusalOf(() => create(59))).toBe('首次进货须为60件')
  // A user who is not the payer is told that the application does not exist, not that it belongs
  // to somebody else.
  expect(refusalOf(() => create(60, user(2012)))).toBe('申请不存在')

  const before = cloudCount(buyer, CLEANSER.spec_id)
  const { transNo, totalPayTime = 0, amtTotal } = create(60)
  const next = (by = buyer) => callAs(by, 'POST /api/agent/stock/pay', { payment: 'wxpay', transNo })
  expect(refusalOf(() => next(user(2001)))).toBe('交易不存在')
  // With a default of 0, or a single part, the loop below would prove nothing about a purchase
  // that is paid in part.
  expect(totalPayTime).toBeGreaterThan(1)
  for (let time = 1; time <= totalPayTime; time++) {
    // next() runs first in the array, so activated is read after part `time` is offered and before
    // it is paid. It must still be 0 even ahead of the last part.
    expect([next().currPayTime, me(buyer).agent?.activated]).toEqual([time, 0])
    payOffered(buyer)
  }
  // With every part paid, the reply carries the whole amount and no wxpay data, as nothing is left
  // to pay.
  expect([next().amtPayment, next().wxpay]).toEqual([amtTotal, undefined])
  expect([me(buyer).agent?.activated, cloudCount(buyer, CLEANSER.spec_id)]).toEqual([1, before + 60])
  // The application is used up by the purchase, so the same 60 pieces are now refused.
  expect(refusalOf(() => create(60))).toBe('该申请无需进货')
  expectBooksInOrder(buyer)
})

test('a first purchase that is begun anew keeps what was paid, and waits for a late notice', () => {
  const buyer = company()(2008)
  const create = (specId = CLEANSER.spec_id, goodsId = CLEANSER.goods_id) =>
    callAs(buyer, 'POST /api/agent/stock/create', {
      goods: [{ goods_id: goodsId, spec_id: specId, num: 60 }],
      apply_id: 200800,
    })
  const begun = create()
  // The largest amount of one part is what the first part takes, and so what must count as paid
  // later on.
  const amtPayment = begun.maxEachPayAmt
  delayNotice(buyer, ...lastAttempt(buyer), 'underWay')
  const next = () => callAs(buyer, 'POST /api/agent/stock/pay', { payment: 'wxpay', transNo: begun.transNo })
  // While the outcome of a part is unknown, a new start is refused, but next() still answers with
  // part 1 and nothing paid.
  expect(refusalOf(create)).toBe('支付结果确认中，请稍后再试')
  expect(next()).toMatchObject({ amtPayment: 0, currPayTime: 1 })
  expect(next().wxpay).toBeUndefined()
  delayNotice(buyer, ...lastAttempt(buyer), 'paid')
  // With the outcome now paid, the same call counts the first part and offers part 2.
  expect(next()).toMatchObject({ amtPayment, currPayTime: 2, wxpay: {} })
  // Beginning anew with the same goods returns the same transaction with its paid part, not a
  // second one.
  expect(create()).toMatchObject({ transNo: begun.transNo, amtPayment, currPayTime: 2 })

  // Takes a spec other than the cleanser, with its own price, so that the next purchase differs in
  // goods and total.
  const {
    goods_id,
    spec_id = 0,
    price = 0,
  } = callAs(buyer, 'GET /api/agent/goods/list', {}).find((one) => one.spec_id !== CLEANSER.spec_id) ?? {}
  // The total follows the new goods, price times 60, while the amount paid for the old ones is
  // kept.
  expect(create(spec_id, goods_id)).toMatchObject({ amtTotal: price * 60, amtPayment })
  expectBooksInOrder(buyer)
})

test('a poster for another level ends no purchase that is paid in part, nor leaves one open that is not', () => {
  const user = company()
  const [buyer, inviter] = [user(2023), user(2001)]
  // The poster invites to level 4, while file() applies for level 3 with the same inviter, so the
  // two differ in level alone.
  const code = callAs(inviter, 'GET /api/agent/get_agent_invite_code', {
    inviteLevel: 4,
    inviteCondition:
      callAs(inviter, 'GET /api/agent/level/list', { type: 'join' }).find(({ level }) => level === 4)
        ?.conditions?.[0]?.condition_id ?? 0,
  }).invite_code
  const poster = { way: 2, code } as const
  const file = () =>
    fileApplication(buyer, { kind: 'join', userId: 2023, level: 3, inviterId: 2001, isByPurchase: true })
  const begin = () => callAs(buyer, 'POST /api/agent/stock/create', { goods: [{ ...CLEANSER, num: 60 }] })
  const isChangeable = () => callAs(buyer, 'POST /api/agent/join/check_invitation', poster).changeable
  const change = () => callAs(buyer, 'POST /api/agent/join/confirm_change_invitation', poster)

  file()
  begin()
  // Taken before the change, since the payment is looked at again once it has been closed.
  const [payment, part] = lastAttempt(buyer)
  expect(isChangeable()).toBe(true)
  change()
  expect(payment.state).toBe('closed')
  // A payment that arrives after the closing is refused.
  expect(refusalOf(() => settlePart(buyer, payment, part, 'paid'))).toBe('交易已关闭')

  file()
  begin()
  // The paid outcome is set through delayNotice, and the change has to be refused already, before
  // payOffered settles the part.
  delayNotice(buyer, ...lastAttempt(buyer), 'paid')
  expect(refusalOf(change)).toBe('进货款已支付一部分，请先完成进货')
  payOffered(buyer)
  expect(isChangeable()).toBe(false)
  expectBooksInOrder(buyer)
})

test("a first purchase that is delivered needs one of the payer's addresses", () => {
  const user = company()
  // User 2001 pays for the application of 2023, so the addresses are those of one and the stock
  // goes to the other.
  const [payer, applicant] = [user(2001), user(2023)]
  const { id } = fileApplication(payer, {
    kind: 'open',
    userId: 2023,
    level: 4,
    inviterId: 2001,
    isByPurchase: true,
  })
  const create = (addr_id?: string | number) =>
    callAs(payer, 'POST /api/agent/stock/create', {
      goods: [{ ...CLEANSER, num: 24 }],
      apply_id: id,
      addr_id,
    })
  expect(callAs(payer, 'GET /api/agent/apply_detail', { apply_id: id }).need_addr).toBe(true)
  // No address and an unknown one get the same refusal.
  for (const addr_id of [undefined, 987_654]) expect(refusalOf(() => create(addr_id))).toBe('请选择收货地址')
  const { transNo, totalPayTime = 0 } = create(me(payer).addresses[0]?.addr_id)
  for (let time = 1; time <= totalPayTime; time++) {
    callAs(payer, 'POST /api/agent/stock/pay', { payment: 'wxpay', transNo })
    payOffered(payer)
  }
  // All 24 pieces arrive in the local stock of the applicant, not of the payer.
  expect(stockOf(applicant, localStock(2023), CLEANSER.spec_id)).toBe(24)
})

// Each row spoils one field of a body that is otherwise complete. The last row splits the goods
// into 1 and 9999 pieces, so the unchanged count also shows that the first line was not moved
// alone.
test.for<[object, string]>([
  [{ sender_shop_id: 2002 }, '没有权限'],
  [{ receiver_shop_id: 2004 }, '只能移仓给自己的成员'],
  [{ pay_password: digest('000000') }, '密码'],
  [{ goods: [{ ...CLEANSER, num: -1 }] }, '数量'],
  [{ goods: [1, 9999].map((num) => ({ ...CLEANSER, num })) }, '库存不足'],
])('a shift with %j is refused and moves nothing', ([wrong, msg]) => {
  const sender = company()(2001)
  const before = cloudCount(sender, CLEANSER.spec_id)
  const goods = [{ ...CLEANSER, num: 1 }]
  const body = {
    sender_shop_id: 2001,
    receiver_shop_id: 2012,
    goods,
    pay_password: digest('123456'),
    ...wrong,
  }
  // Some rows give only a fragment of the message, hence toContain.
  expect(
    refusalOf(() => callAs(sender, 'POST /api/agent/stock/move', body, { 'x-policy': '501' })),
  ).toContain(msg)
  expect(cloudCount(sender, CLEANSER.spec_id)).toBe(before)
})

// The first row adds up to 1 and fails on the total. The second adds up to 0, passes that check
// and fails on the stock.
test.for([
  [-1, 2, '转换前后库存总数不一致'],
  [-9999, 9999, '云仓库存不足'],
] as const)('a conversion of %i into %i is refused and changes nothing', ([less, more, msg]) => {
  const dealer = company()(2001)
  const list = () => callAs(dealer, 'GET /api/dealer/transfer_spec/list', {})
  const before = list()
  const { goodsId = 0, specs: groups } = before[0] ?? {}
  // Two specs of one group are converted: the first gets `less`, the second `more`.
  const specs = (groups?.[0]?.items ?? [])
    .slice(0, 2)
    .map(({ specId }, at) => ({ goodsId, specId, num: at ? more : less }))
  expect(refusalOf(() => callAs(dealer, 'POST /api/dealer/transfer_spec/confirm', { specs }))).toBe(msg)
  expect(list()).toEqual(before)
})

test('a returned piece of a pick-up is in the records of its dealer alone', () => {
  const user = company()
  const returns = (userId: number) =>
    callAs(user(userId), 'GET /api/agent/stock/log/list', { type: 'in', changeType: 'after_sale_in' })
  // toMatchObject also compares the length of an array, so exactly one record may be there.
  expect(returns(2001)).toMatchObject([
    { orderNo: expect.any(String), itemList: [{ details: [{ cnt: 1 }] }] },
  ])
  expect(returns(2012)).toEqual([])
})
