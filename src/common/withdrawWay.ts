/*
 * Decides what a tap on a withdraw button does. `getBalance` has to fill `member` first: without
 * it `bcWithCash` only asks for a login. With it, `bcWithCash` fetches the account's way to
 * withdraw and `follow` leads on to the withdraw page, a card form or a signing page, at times
 * after one more request about the state of a signature. `member` is the only state, and its
 * `electric_sign` picks the step where the way itself names none.
 */
import { type MaybeRefOrGetter, ref, toValue } from 'vue'
import { platform } from '@/platform'
import type { BalanceRecord } from './api/funds'
import type { WithdrawInfo } from './api/withdraw'
import { type AccountType, WITHDRAW_TYPE, type WithdrawType } from './fundsConstants'
import { pageAddress } from './method'
import { useApp } from './services'

/**
 * The values may be refs or getters and are read anew at each use, so a page can switch between
 * shop and person after the set-up.
 */
export interface WithdrawHost {
  isShop: MaybeRefOrGetter<boolean>
  /** The shop's account. */
  accountType?: MaybeRefOrGetter<'shop' | 'zj' | 'wx' | undefined>
  /** The page's login component. */
  auth: MaybeRefOrGetter<{ getLogin(): unknown; subscribe(topic: 'withdraw'): unknown } | null | undefined>
}

const LOADING = { loading: true }

/** What stands behind a withdraw button: it opens the page that the account's way to withdraw asks for. */
export function withdrawWay(host: WithdrawHost) {
  const { $ajax, goPage, trust, store } = useApp()
  // Null until a balance has come, which `bcWithCash` takes for a missing login.
  const member = ref<BalanceRecord | null>(null)

  const shopFlag = () => (toValue(host.isShop) ? '1' : '')

  function getBalance() {
    const path = toValue(host.isShop) ? '/api/shop/account/balance' : '/api/vip/vip_balance'
    $ajax(path, {}, LOADING).done(({ data }) => {
      // `electric_sign` is filled with 0 because it later serves as an index. An empty answer
      // leaves the held balance as it is.
      if (data) member.value = { ...data, electric_sign: data.electric_sign ?? 0 }
    })
  }

  function bcWithCash() {
    const auth = toValue(host.auth)
    if (!member.value) {
      auth?.getLogin()
      return
    }
    const account = toValue(host.accountType)
    // A named account implies the shop: 'zj' gives type shop and account_type zj even if `isShop`
    // is false. Without either, the query is empty.
    const params = {
      ...(account || toValue(host.isShop) ? { type: 'shop' as const } : {}),
      ...(account ? { account_type: account } : {}),
    }
    $ajax('/api/bank/accountinfo/get', params, LOADING).done(({ data }) => {
      if (data) follow(data)
    })
    // Runs right after the request is sent and doesn't wait for its answer.
    auth?.subscribe('withdraw')
  }

  // The order of the checks matters. An invalid way stops even an account with `new_cash_out`, and
  // that flag goes before each kind of signature.
  function follow({ withdraw_type, new_cash_out, type, customer_type }: WithdrawInfo) {
    if (withdraw_type === WITHDRAW_TYPE.INVALID) {
      platform.feedback.toast('暂不支持提现，请等待通知')
    } else if (new_cash_out) {
      const shop = toValue(host.isShop) ? { shop: '1' } : {}
      goPage(pageAddress('/pages_sub/account/withdraw', { type, at: customer_type, ...shop }))
    } else if (withdraw_type === WITHDRAW_TYPE.PAY_YQH) {
      followCertificateSign(type)
    } else if (withdraw_type === WITHDRAW_TYPE.PAY_LHX) {
      followSalarySign(type)
    } else {
      // The place in the list is the value of `electric_sign`: 0 looks for a card, 1 withdraws, 2
      // signs and 3 asks for the newest state. A value beyond these finds no step, and nothing
      // happens.
      const steps = [manualPayment, withdraw, sign, updateSign]
      steps[member.value?.electric_sign ?? 0]?.(type)
    }
  }

  // States 0 and 1 lead to the card form, 7 to the withdraw page and the others to the telegraph
  // page. A missing state does nothing; the check for null must come first, because null <= 1 is
  // true in JavaScript.
  function followCertificateSign(type: AccountType) {
    $ajax('/api/user/electric_sign/state', { sign_type: 1 }, LOADING).done(({ data }) => {
      const state = data?.state ?? null
      if (state === null) return
      if (state <= 1) bindCard(WITHDRAW_TYPE.PAY_YQH, type)
      else if (state === 7) withdraw()
      else goPage('/pages_sub/account/telegraph')
    })
  }

  function followSalarySign(type: AccountType) {
    $ajax('/api/salary/electric_sign/status', {}, LOADING).done(({ data }) => {
      // A function, because the page must open only in states 0, 3 and 4, in the last two after a
      // toast. A status outside the list, or none, does nothing.
      const signOnPlatform = () =>
        goPage({ url: pageAddress('/pages/home/webview', { src: trust(data?.url) }), replace: true })
      switch (data?.status) {
        case 0:
          signOnPlatform()
          break
        case 1:
          withdraw()
          break
        case 2:
          bindCard(WITHDRAW_TYPE.PAY_LHX, type)
          break
        case 3:
          platform.feedback.toast('电签未完成，请继续签约')
          signOnPlatform()
          break
        case 4:
          platform.feedback.toast('电签未通过，请重新签约')
          signOnPlatform()
          break
      }
    })
  }

  function withdraw() {
    goPage(pageAddress('/pages_four/member/withdraw_cash', { shop: shopFlag() }))
  }

  function sign(type: AccountType) {
    bindCard(WITHDRAW_TYPE.GONGMAIL, type)
  }

  // One card on the list is enough to go on to the withdraw page. An empty or missing list leads
  // to the card form.
  function manualPayment(type: AccountType) {
    const params = { accountType: type, customerType: toValue(host.isShop) ? 'shop' : 'person' } as const
    $ajax('/api/bank/card/list/V2', params, { transfer: 'lower' }).done(({ data }) => {
      if (data?.[0]) withdraw()
      else bindCard(WITHDRAW_TYPE.BANK, type)
    })
  }

  // The new state is written back to `member`, so the next tap takes the step that belongs to it.
  // Only 1 counts as signed; a commission company then gets a toast in place of the withdraw page.
  function updateSign(type: AccountType) {
    $ajax('/api/gongmall/electric_sign/update', {}, { type: 'post' }).done(({ data }) => {
      if (!data) return
      const electric_sign = data.electric_sign ?? 0
      if (member.value) member.value.electric_sign = electric_sign
      if (electric_sign !== 1) sign(type)
      else if (store.companyType === 'commission') platform.feedback.toast('已签约')
      else withdraw()
    })
  }

  // Each way that needs a card ends here. The way and the account type travel in the address, so
  // the form doesn't depend on this code's state.
  function bindCard(way: WithdrawType, type: AccountType) {
    const query = { t: way, ac: type, shop: shopFlag(), account_type: toValue(host.accountType) }
    goPage(pageAddress('/pages_four/member/bind_card', query))
  }

  return { member, getBalance, bcWithCash, withdraw, sign, manualPayment, updateSign }
}
