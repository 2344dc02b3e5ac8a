/*
 * Exercises transfers, recharges, deposits and bills through their endpoints, and awards directly
 * through the model. Each test opens its own place, acts as one of its members and compares
 * balances or refusal messages. refusalOf gives the message of a refusal, or undefined when the
 * call went through.
 */
import { expect, it } from 'vitest'
import { readAccount, userAccount } from '../../model/accounts'
import { sum } from '../../model/amounts'
import { awards, claimAwards, settleAwards } from '../../model/awards'
import { dayParts } from '../../model/clock'
import { settlePart } from '../../model/payments'
import { expectBooksInOrder, lastAttempt, openPlace, refusalOf } from '../../model/testing'
import { digest } from '../../passwords'
import { callAs } from '../../testing'

const JUNIOR = 2011
const payPassword = digest('123456')
/**
 * A function rather than a constant, so that tests don't share balances which another one has
 * moved.
 */
const dealer = () => ({ ...openPlace('dealer'), userId: 2001 })

it('moves what a junior is given and struck between the two pool accounts', () => {
  const user = dealer()
  const held = () => [2001, JUNIOR].map((id) => readAccount(user, userAccount(id, 'pool', 502)).available)
  const [own = 0, juniors = 0] = held()
  const body = { toUserId: JUNIOR, toAccountType: 10, policyId: 502, payPassword }
  callAs(user, 'POST /api/policy/bank/recharge_to_sub', { ...body, amount: 1999 })
  callAs(user, 'POST /api/policy/bank/strike_a_balance_sub', { ...body, amount: 999 })
  // 1999 goes down and 999 comes back, so the junior ends 1000 up and the dealer 1000 down.
  expect(held()).toEqual([own - 1000, juniors + 1000])
  expectBooksInOrder(user)
})

it.each([
  [{ payPassword: digest('000000') }, '支付密码错误'],
  [{ amount: 99_999_999 }, '余额不足'],
  [{ amount: 0 }, '金额不正确'],
  [{ toUserId: 2004 }, '该成员不是您的下级'],
  [{ transferType: 2 }, '该成员与您不是平级'],
  [{ fromAccountType: 4 }, '该账户不支持此操作'],
])('refuses a transfer with %j', (change, message) => {
  // The change is spread last and replaces or adds one field of a request that is otherwise the
  // same. The message therefore shows which check stopped it: transferType 2, for example, sends
  // the junior through the peer check.
  const body = { amount: 100, toUserId: JUNIOR, fromAccountType: 0, toAccountType: 0, payPassword, ...change }
  expect(refusalOf(() => callAs(dealer(), 'GET /api/bank/transfer', body))).toBe(message)
})

it.each([
  { type: 1, accountType: 0 },
  { type: 0, accountType: 0, policyId: 501 },
  { type: 3, accountType: 0, depositId: 801 },
])('refuses a recharge whose kind and account disagree: %j', (given) => {
  // Amount and payment stay the same in all rows, so only the pairing of type, account and ids can
  // cause the refusal.
  const body = { ...given, amount: 10_000, payment: 'wxpay', paymentDetail: 'wxpay' }
  expect(refusalOf(() => callAs(dealer(), 'POST /api/recharge/pay', body))).toBe('充值类型与账户不一致')
})

it('asks for a deposit until it is there', () => {
  const user = { ...openPlace('dealer'), userId: 2006 }
  const due = () => callAs(user, 'GET /api/agent/detail', {})?.deposit?.is_need_pay_deposit
  const before = due()
  const payment = { payment: 'wxpay', paymentDetail: 'wxpay' }
  callAs(user, 'POST /api/recharge/pay', { type: 0, accountType: 6, amount: 500_000, ...payment })
  // Opening the recharge is not enough; this marks its last attempt as paid, after which the flag
  // goes from 1 to 0.
  settlePart(user, ...lastAttempt(user), 'paid')
  expect([before, due()]).toEqual([1, 0])
})

it('hands no credit line on, and shows no stranger’s accounts', () => {
  const body = { amount: 100, toUserId: JUNIOR, toAccountType: 3, payPassword }
  // The balance message shows that the right, the team check and the password were accepted first,
  // since withJunior runs before handOver.
  expect(refusalOf(() => callAs(dealer(), 'POST /api/policy/bank/recharge_to_sub', body))).toBe('余额不足')
  const peek = () => callAs(dealer(), 'GET /api/policy/bank/allaccount/byUserId', { userId: 2004 })
  expect(refusalOf(peek)).toBe('该成员不是您的下级')
})

it('has flows that sum to the balance', () => {
  const user = dealer()
  const year = dayParts(Date.now()).year
  // The bill list is asked for by year, and last year is included because flows may lie on the far
  // side of New Year. A flow older than that would break the equality below.
  const flows = [year - 1, year].flatMap((year) =>
    callAs(user, 'GET /api/bank/bill_list', { year, type: 3, num: 99 }),
  )
  expect(sum(flows, ({ amtTrade = 0 }) => amtTrade)).toBe(
    callAs(user, 'GET /api/bank/account_info', { type: 3 }).amtAvailable,
  )
})

it('lets an award be claimed once, and again after a refusal', () => {
  const user = dealer()
  const { id = 0, amount = 0 } = awards(user).find(({ state }) => state === 'open') ?? {}
  const claim = (fen: number) => refusalOf(() => claimAwards(user, [id], { id: 1, amount: fen }))
  // The calls run in this order: one fen too many is refused and leaves the award open, the exact
  // amount claims it, and the repeat finds it taken.
  expect([claim(amount + 1), claim(amount), claim(amount)]).toEqual([
    '兑换金额与奖励金额不一致',
    undefined,
    '奖励不存在或已申请兑换',
  ])
  // The 1 is the id that claim passes on. Settling it with false opens the award again, so the
  // same claim succeeds once more.
  settleAwards(user, 1, false)
  expect(claim(amount)).toBeUndefined()
})
