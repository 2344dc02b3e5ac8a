/*
 * Takes the withdrawal page from reading the account to sending the request, with fake services
 * that record each call. Tapping 确认 starts the preview and its dialog, and 确定 in the dialog sends
 * the withdrawal. `openPage` serves the tests that only vary the account; the others build their
 * own answers, because they go on to the preview or change the balance midway.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import WithdrawCash from './withdraw_cash.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each([
  ['', undefined],
  ['?shop=1', 'shop'],
])('with the query "%s", every call is about the account %s', async (query, account) => {
  const { services, sent } = freshServices({
    token: 'token',
    answers: {
      '/api/bank/accountinfo/get': {
        data: { withdraw_type: 1, type: 0, is_cashout: 1, amt_withdraw: 5000, withdraw_amt_type: 1 },
      },
      '/api/bank/card/list/V2': { data: [{ id: 1, username: '林晓晴', bankCardNo: '1111' }] },
      '/api/bank/precashout': { data: {} },
      '/api/bank/cashout': {},
    },
  })
  mountComponent(WithdrawCash, services, { url: `/pages_four/member/withdraw_cash${query}` })
  await pass()
  // One after the other, as the dialog with 确定 opens only after 确认 has been handled.
  for (const text of ['确认', '确定']) await tapText(text)
  // Calls name the account as either `account_type` or `type`, and the card list names none.
  // Comparing the whole list also fixes the order and rules out further requests.
  expect(sent.map(({ path, params }) => [path, params.account_type ?? params.type])).toEqual([
    ['/api/bank/accountinfo/get', account],
    ['/api/bank/card/list/V2', undefined],
    ['/api/bank/precashout', account],
    ['/api/bank/cashout', account],
  ])
})

/** The page of somebody with one card, on an account that `more` describes. */
async function openPage(more: object, card: object = { type: 1 }) {
  // `more` comes last so that it can override the defaults. `is_cashout` is not among them, so
  // tests that depend on it must pass it.
  const data = { withdraw_type: 1, type: 0, amt_withdraw: 5000, withdraw_amt_type: 1, ...more }
  const fresh = freshServices({
    token: 'token',
    answers: {
      '/api/bank/accountinfo/get': { data },
      '/api/bank/card/list/V2': { data: [{ id: 1, username: '林晓晴', bankCardNo: '1111', ...card }] },
    },
  })
  mountComponent(WithdrawCash, fresh.services, { url: '/pages_four/member/withdraw_cash' })
  await pass()
  return fresh
}

test.each([
  [2, 2],
  // Of the others, the form for plain cards replaces the bound one.
  [4, 1],
  [8, 1],
])('on the road %i, another card is bound on the form %i', async (withdraw_type, form) => {
  const { pages } = await openPage({ withdraw_type })
  await tapText('换绑')
  expect(pages.navigateTo.mock.calls).toEqual([[`/pages_four/member/bind_card?t=${form}&ac=0&id=1`]])
})

// Only 1 and true let the withdrawal go on, and only 0 and false bring the message that today's is
// done. Null and 2 do neither, so the page must not treat every falsy value as a used-up day.
test.each([
  [1, 1, false],
  [true, 1, false],
  [0, 0, true],
  [false, 0, true],
  [null, 0, false],
  [2, 0, false],
])('with is_cashout %s, so many withdrawals go on: %i; told that today is over: %s', async (...row) => {
  const [is_cashout, goingOn, isTold] = row
  const { sentTo } = await openPage({ is_cashout })
  await tapText('确认')
  // No answer is set for the preview here; it is enough that the request was made or not.
  expect(sentTo('/api/bank/precashout')).toHaveLength(goingOn)
  expect(document.body.textContent?.includes('你今天已提现')).toBe(isTold)
})

test('what the dialog names is sent, to the card of the payroll platform, though more can be withdrawn by then', async () => {
  // Read anew by each account request, so the balance can grow while the dialog is open.
  let amt_withdraw = 5000
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/bank/accountinfo/get': () => ({
        data: { withdraw_type: 2, type: 0, is_cashout: 1, amt_withdraw, withdraw_amt_type: 1 },
      }),
      '/api/bank/card/list/V2': {
        data: [
          { id: 1, type: 1, username: '林晓晴', bankCardNo: '1111' },
          { id: 2, type: 2, username: '林晓晴', bankCardNo: '2222' },
        ],
      },
      '/api/bank/precashout': { data: {} },
      '/api/bank/cashout': {},
    },
  })
  const { page } = mountComponent(WithdrawCash, services, { url: '/pages_four/member/withdraw_cash' })
  await pass()
  await tapText('确认')
  amt_withdraw = 8000
  // Plays leaving the page and coming back with the dialog open, the moment at which a newly read
  // balance could slip into it.
  emit(page, 'onHide')
  emit(page, 'onShow')
  await pass()
  // The dialog still says 50 yuan, from 5000 fen, although 8000 are available, and names the card
  // with `type` 2 though it is second in the list.
  expect(document.body.textContent).toMatch(/你正在发起50元的提现申请.*到账银行卡：林晓晴 尾号2222/)
  await tapText('确定')
  // The amount goes out as text in fen. Matching a list of one also shows that it was sent just
  // once.
  expect(sentTo('/api/bank/cashout')).toMatchObject([{ bank_card_no: '2222', amt_count: '5000' }])
})

test('a whole amount that was refused, as a refund has come first, gives way to what is left', async () => {
  let amt_withdraw = 5000
  const { services } = freshServices({
    token: 'token',
    answers: {
      '/api/bank/accountinfo/get': () => ({
        data: { withdraw_type: 1, type: 0, is_cashout: 1, amt_withdraw, withdraw_amt_type: 1 },
      }),
      '/api/bank/card/list/V2': { data: [{ id: 1, username: '林晓晴', bankCardNo: '1111' }] },
      '/api/bank/precashout': { code: 1, msg: '可提现金额不足' },
      '/api/company/stat_type': {},
    },
  })
  mountComponent(WithdrawCash, services, { url: '/pages_four/member/withdraw_cash' })
  await pass()
  // The balance falls after the page has loaded, so the first preview asks for 5000 and is
  // refused; reading the account again gives 4000 fen, shown as 40.
  amt_withdraw = 4000
  await tapText('确认')
  await pass()
  expect(document.querySelector('input')?.value).toBe('40')
})
