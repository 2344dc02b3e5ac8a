/*
 * Runs the withdraw button against canned server answers and checks which page opens, what is
 * toasted and what is sent. Most cases go through `tap`, which loads the balance first; `open`
 * alone leaves that out, for the login case and for a direct call of a step. The answers are built
 * from small helpers, one for each endpoint, that are spread together.
 */
import { describe, expect, it, vi } from 'vitest'
import { Deferred } from '@/common/deferred'
import { WITHDRAW_TYPE } from '@/common/fundsConstants'
import { mountSetup } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import { type WithdrawHost, withdrawWay } from './withdrawWay'

type Answers = NonNullable<FreshOptions['answers']>

function open(answers: Answers, host: Partial<WithdrawHost> = {}) {
  const fresh = freshServices({ token: 'token', answers })
  const goPage = vi.fn(async () => {})
  // Set before the mount, since the setup takes its services then.
  fresh.services.goPage = goPage
  // The login succeeds at once, so the tests needn't act for a user.
  const auth = { getLogin: vi.fn(() => new Deferred<void, undefined>().resolve()), subscribe: vi.fn() }
  const { made } = mountSetup(fresh.services, () => withdrawWay({ isShop: false, auth, ...host }))
  return { ...fresh, goPage, auth, way: made }
}

/** Taps the withdraw button with the balance loaded. */
async function tap(answers: Answers, host?: Partial<WithdrawHost>) {
  const opened = open(answers, host)
  opened.way.getBalance()
  // A tap before the balance is there would ask for the login instead.
  await vi.waitFor(() => expect(opened.way.member.value).not.toBeNull())
  opened.way.bcWithCash()
  return opened
}

/**
 * Without an argument the field is undefined, which the code reads as 0: the way that looks for a
 * bank card.
 */
const balance = (electric_sign?: number) => ({ '/api/vip/vip_balance': { data: { electric_sign } } })
const info = (withdraw_type: number, more = {}) => ({
  '/api/bank/accountinfo/get': { data: { withdraw_type, type: 0, customer_type: 'person', ...more } },
})
const { BANK, PAY_YQH, PAY_LHX, PAY_ZHONGJIN, INVALID } = WITHDRAW_TYPE

const CASH = '/pages_four/member/withdraw_cash?shop='
/**
 * `ac=0` is the type that `info` answers by default. A personal account leaves `shop` and
 * `account_type` in the address with no value.
 */
const bind = (t: number) => `/pages_four/member/bind_card?t=${t}&ac=0&shop=&account_type=`
const platformPage = { url: '/pages/home/webview?src=https%3A%2F%2Fsign%2F%3Fa%3D1', replace: true }

describe('the withdraw button', () => {
  it('asks for the login while there is no balance, and then for the balance', async () => {
    const { way, auth, sent, goPage } = open({ ...balance(1), ...info(BANK) })
    way.bcWithCash()
    expect(auth.getLogin).toHaveBeenCalledWith(true)
    // Checked in the same tick: the request for the balance has to wait for the login's answer.
    expect(sent).toEqual([])
    await vi.waitFor(() => expect(goPage.mock.calls).toEqual([[CASH]]))
  })

  const certificate = (state?: number) => ({ '/api/user/electric_sign/state': { data: { state } } })
  const salary = (status: number) => ({
    '/api/salary/electric_sign/status': { data: { status, url: 'https://sign/?a=1' } },
  })
  const cards = (...data: object[]) => ({ '/api/bank/card/list/V2': { data } })
  const payroll = (electric_sign: number) => ({
    '/api/gongmall/electric_sign/update': { data: { electric_sign } },
  })

  // Each row is a name, the answers and the single page expected. Rows with PAY_YQH or PAY_LHX are
  // decided by the state of their own e-sign; those with BANK by the balance's `electric_sign`,
  // from 0 (look for a card) to 3 (ask the server again).
  it.each<[string, Answers, unknown]>([
    [
      'the new page before any e-sign',
      { ...balance(), ...info(PAY_YQH, { new_cash_out: true }) },
      '/pages_sub/account/withdraw?type=0&at=person',
    ],
    ['a certificate to sign', { ...balance(), ...info(PAY_YQH), ...certificate(0) }, bind(10)],
    [
      'a certificate under way',
      { ...balance(), ...info(PAY_YQH), ...certificate(3) },
      '/pages_sub/account/telegraph',
    ],
    ['a signed certificate', { ...balance(), ...info(PAY_YQH), ...certificate(7) }, CASH],
    ['a salary platform to join', { ...balance(), ...info(PAY_LHX), ...salary(2) }, bind(11)],
    ['an unfinished salary e-sign', { ...balance(), ...info(PAY_LHX), ...salary(3) }, platformPage],
    ['no bank card', { ...balance(), ...info(BANK), ...cards() }, bind(1)],
    ['a bank card', { ...balance(), ...info(BANK), ...cards({ id: 1 }) }, CASH],
    ['a signed payroll', { ...balance(1), ...info(BANK) }, CASH],
    ['an unsigned payroll', { ...balance(2), ...info(BANK) }, bind(2)],
    ['a payroll signed meanwhile', { ...balance(3), ...info(BANK), ...payroll(1) }, CASH],
    ['a payroll still unsigned', { ...balance(3), ...info(BANK), ...payroll(2) }, bind(2)],
  ])('with %s opens its page', async (_, answers, page) => {
    const { goPage } = await tap(answers)
    // The whole list of calls is compared, so a second page opened by the same tap fails the test
    // too.
    await vi.waitFor(() => expect(goPage.mock.calls).toEqual([[page]]))
  })

  it('tells when the account cannot withdraw', async () => {
    // `new_cash_out` is set to show that an invalid way is turned down before the new page is
    // considered.
    const { goPage, feedback } = await tap({ ...balance(), ...info(INVALID, { new_cash_out: true }) })
    await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith('暂不支持提现，请等待通知'))
    expect(goPage).not.toHaveBeenCalled()
  })

  it('stays on the page of a commission company once signed', async () => {
    const { services, way, goPage, feedback } = open({ ...balance(3), ...info(BANK), ...payroll(1) })
    services.store.homeConfig = { app: { purpose: 'commission' } }
    // Called directly, with no balance loaded: the server's answer alone has to decide.
    way.updateSign(0)
    await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith('已签约'))
    expect(goPage).not.toHaveBeenCalled()
  })

  it("signs for the shop's own account", async () => {
    const answers = { '/api/shop/account/balance': { data: {} }, ...info(PAY_YQH), ...certificate(3) }
    // A shop without `accountType` still signs as a shop, which the address carries on as
    // `shop=1`.
    const { goPage } = await tap(answers, { isShop: true })
    await vi.waitFor(() => expect(goPage).toHaveBeenCalledWith('/pages_sub/account/telegraph?shop=1'))
  })

  it("asks for the shop's own account", async () => {
    const answers = { '/api/shop/account/balance': { data: {} }, ...info(BANK), ...cards() }
    const { sent, goPage } = await tap(answers, { isShop: true, accountType: 'shop' })
    const page = '/pages_four/member/bind_card?t=1&ac=0&shop=1&account_type=shop'
    await vi.waitFor(() => expect(goPage).toHaveBeenCalledWith(page))
    // The first request, for the balance, is left out. The second names the shop's account, and
    // the third looks for cards under the type that the second answered, 0.
    expect(sent.slice(1).map(({ params }) => params)).toEqual([
      { type: 'shop', account_type: 'shop' },
      { accountType: '0', customerType: 'shop' },
    ])
  })

  it.each([
    [11, [['/pages_sub/account/withdraw?type=11&at=shop&shop=1']]],
    [0, []],
  ])("never takes another account's money from the shop's own: type %i", async (type, opened) => {
    // `electric_sign: 1` would open the old page at once if this account were let through to it,
    // so the test would notice.
    const answers = {
      '/api/shop/account/balance': { data: { electric_sign: 1 } },
      ...info(PAY_ZHONGJIN, { type, customer_type: 'shop' }),
    }
    const { goPage, feedback } = await tap(answers, { isShop: true, accountType: 'zj' })
    // Waits for one page or one toast, whichever comes. Without it the case that opens nothing
    // would pass before the code had finished.
    await vi.waitFor(() => expect([...goPage.mock.calls, ...feedback.toast.mock.calls]).toHaveLength(1))
    expect(goPage.mock.calls).toEqual(opened)
  })
})
