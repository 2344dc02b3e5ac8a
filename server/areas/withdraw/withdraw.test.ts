// @vitest-environment node
import { expect, test } from 'vitest'
import { flowsOf, readAccount, userAccount } from '../../model/accounts'
import { DAY, dayParts, now } from '../../model/clock'
import type { Shopper } from '../../model/purchases'
import { expectBooksInOrder, openPlace, passTime, refusalOf } from '../../model/testing'
import { answerProvider, providerPage } from '../../providers'
import { callAs } from '../../testing'
import { payrollOf } from './signing'

/**
 * The masked number is how these calls name a bound card. The full number in the last case below
 * is refused as not bound.
 */
const bankCardNo = '6222 **** **** 6688'

// Amounts are in fen. 999 and 2,000,001 lie one fen outside `LIMITS`, while 1,000,000 lies within
// them, so that only the balance can refuse it.
test.each([
  [999, bankCardNo, '单次提现不得低于¥10.00'],
  [2_000_001, bankCardNo, '单次提现不得高于¥20000.00'],
  [1_000_000, bankCardNo, '可提现金额不足'],
  [1000, '6228480402561357', '请选择已绑定的银行卡'],
])('%i fen to %s are refused: %s', (amtAccount, bankCardNo, msg) => {
  const user = { ...openPlace(), userId: 1001 }
  expect(refusalOf(() => callAs(user, 'POST /api/bank/new/cash_out', { amtAccount, bankCardNo }))).toBe(msg)
})

test('a withdrawal is held until the channel pays it', () => {
  const user = { ...openPlace(), userId: 1001 }
  const read = () => readAccount(user, userAccount(1001))
  const { available } = read()
  callAs(user, 'POST /api/bank/new/cash_out', { amtAccount: 1999, bankCardNo })
  expect(read()).toMatchObject({ available: available - 1999, held: 1999 })
  // `held` falls to 0 whether the money is paid out or given back, so a flow of +1999 has to be
  // ruled out as well.
  passTime(user, DAY)
  // Other money may have come meanwhile, but not this.
  expect([read().held, flowsOf(user, userAccount(1001)).some(({ change }) => change === 1999)]).toEqual([
    0,
    false,
  ])
  expectBooksInOrder(user)
})

// The changes stand in the order junior, superior. In state 1 the junior's 5000 fen pass to the
// superior, who pays the card; in state 3 both balances end where they began.
test.each([
  [1, [-5000, 5000]],
  [3, [0, 0]],
] as const)('only the superior decides, and once: state %i', (state, changes) => {
  const place = openPlace('dealer')
  const [junior, superior] = [
    { ...place, userId: 2001 },
    { ...place, userId: 2004 },
  ]
  const balances = () => [2001, 2004].map((id) => readAccount(place, userAccount(id)).available)
  // Taken before the request, so that the comparison spans both the request and the decision.
  const expected = balances().map((balance, at) => balance + (changes[at] ?? 0))
  callAs(junior, 'POST /api/bank/new/cash_out', { amtAccount: 5000, bankCardNo })
  const [newest] = callAs(superior, 'GET /api/bank/cash_out/list', { state: 0, type: 1 })
  const decision = { withdrawId: newest?.id ?? 0, state, picUrl: ['/a.png', ''] }
  const audit = (user: typeof junior) =>
    refusalOf(() => callAs(user, 'POST /api/bank/cash_out/audit', decision))
  // The order matters: the junior tries while the request is still open, so he is refused for
  // lacking the right. The superior's second try then meets a settled request. `undefined` means
  // that nothing was refused.
  expect([audit(junior), audit(superior), audit(superior)]).toEqual([
    '无权审核该申请',
    undefined,
    '该申请已处理',
  ])
  expect(balances()).toEqual(expected)
  expectBooksInOrder(place)
})

test('the e-sign goes from the card to the signed contract', () => {
  const user = { ...openPlace('commission'), userId: 4004 }
  const sign = { sign_type: 1 }
  const card = {
    username: '陈掌柜',
    id_card: '330106199305200024',
    bank_card_no: '6222021202031111',
    phone: '13800138004',
  }
  const cashOut = () =>
    refusalOf(() =>
      callAs(user, 'POST /api/bank/cashout', {
        username: card.username,
        bank_card_no: card.bank_card_no,
        amt_count: 5000,
      }),
    )
  // `checkCode` takes 888888 at any time, so no code is sent first. This card reaches state 4 at
  // once, unlike the one in the next test.
  expect(callAs(user, 'POST /api/user/electric_sign', { ...card, ...sign, valid_code: '888888' }).state).toBe(
    4,
  )
  expect(callAs(user, 'POST /api/user/electric_sign/create_contract', sign).state).toBe(5)
  // In state 5 the contract exists but is unsigned, which is not enough for a payroll road; state
  // 7 is.
  expect(cashOut()).toBe('请先完成电签')
  expect(callAs(user, 'POST /api/user/electric_sign/sign_contract', sign).state).toBe(7)
  // Asked before the withdrawal, so that the record can be held against what the user was told.
  // For 5000 fen `chargesOf` reckons a 2% fee of 100 and, on the old page, 1.5% tax of 75.
  const told = callAs(user, 'GET /api/bank/precashout', { amt_count: 5000 })
  expect(cashOut()).toBeUndefined()
  const [record] = callAs(user, 'GET /api/bank/cash_out/list', { state: 0, type: 0 })
  expect(record).toMatchObject({ amtFee: told.cashout_fee, amtActual: told.amt_cashout })
})

test('an e-sign that is checked by hand waits at every step, and its payout is income', () => {
  const user = { ...openPlace('commission'), userId: 4004 }
  const sign = { sign_type: 1 }
  const card = { username: '陈掌柜', bank_card_no: '6222021202035555' }
  const holder = { id_card: '330106199305200024', phone: '13800138004', valid_code: '888888' }
  const apply = () => callAs(user, 'POST /api/user/electric_sign', { ...card, ...holder, ...sign }).state
  const cashOut = () => refusalOf(() => callAs(user, 'POST /api/bank/cashout', { ...card, amt_count: 5000 }))
  // Plays the provider: answers its page for the current `signId`, then reads the state that the
  // app would see. The host only makes the address complete enough for `URL` to parse.
  function decide(outcome: string) {
    const page = new URL(providerPage({ id: payrollOf(user).signId }), 'http://localhost')
    answerProvider(user.world, page, new URLSearchParams({ outcome }))
    return callAs(user, 'GET /api/user/electric_sign/state', sign).state
  }
  // A failure leads to -1 and allows a new application. From 2 it takes two passes, by way of 3,
  // to reach 4.
  expect([apply(), decide('failed'), apply(), decide('passed'), decide('passed')]).toEqual([2, -1, 2, 3, 4])
  callAs(user, 'POST /api/user/electric_sign/create_contract', sign)
  expect(callAs(user, 'POST /api/user/electric_sign/sign_contract', sign).state).toBe(6)
  // Evaluated from left to right: signing stopped at 6, so the first attempt is refused, and the
  // same attempt succeeds once the provider's pass has led to 7.
  expect([cashOut(), decide('passed'), cashOut()]).toEqual(['请先完成电签', 7, undefined])
  const [flow] = callAs(user, 'GET /api/bank/bill/detail', { year: dayParts(now(user)).year })
  expect(flow).toMatchObject({ tradeType: '提现手续费', tradeTypeStr: 'incwithdraw' })
})

test('a reserve stays in the account, and a whole amount leaves it in one piece', () => {
  // Asks for the withdrawable amount less some fen; a negative `less` asks for more than there is.
  const ask = (user: Shopper, less: number) => {
    const { amt_withdraw = 0 } = callAs(user, 'GET /api/bank/accountinfo/get', { type: 'shop' })
    const params = { amt_count: amt_withdraw - less, account_type: 'shop' } as const
    return refusalOf(() => callAs(user, 'GET /api/bank/precashout', params))
  }
  const reserving = { ...openPlace('live'), userId: 6004 }
  const { amtAvailable = 0, amtComparedWithdraw } = callAs(reserving, 'GET /api/bank/account_info', {
    accountType: 'shop',
  })
  // `termsOf` keeps back the 50,000 fen of the `kuaiqian` road and stops at 0, so this equation
  // needs a balance of at least that much.
  expect(amtComparedWithdraw).toBe(amtAvailable - 50_000)
  expect([ask(reserving, 0), ask(reserving, -1)]).toEqual([undefined, '可提现金额不足'])
  const whole = { ...openPlace('agent'), userId: 3004 }
  expect([ask(whole, 0), ask(whole, 1)]).toEqual([undefined, '该账户只能全额提现'])
})

test('a card for quick pay gets no new number behind the channel’s back', () => {
  const user = { ...openPlace(), userId: 1001 }
  const form = {
    username: '林晓晴',
    idCard: '330106199305200021',
    bankName: '招商银行',
    phone: '13800138001',
  }
  // The code is one that `checkCode` takes, so the refusal comes from the card itself.
  const body = { ...form, id: 1011, bankCardNo: '6225880137560000', code: '888888' }
  expect(refusalOf(() => callAs(user, 'POST /api/bank/card/update', body))).toBe('请删除后重新绑定')
})
