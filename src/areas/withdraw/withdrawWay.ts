/*
 * Leads a tap on a withdraw button to the right page. The tap makes sure of a login and a balance,
 * asks the server for the account's way to withdraw, and `follow` then chooses: a refusal, the new
 * page, one of two e-signs of their own, or a step picked by the balance's `electric_sign`.
 * `member` is the shared state: `getBalance` fills it, `follow` reads it and `updateSign` brings
 * it up to date.
 */
import { type MaybeRefOrGetter, ref, toValue } from 'vue'
import type { AuthAnswer } from '@/areas/account/vAuth.vue'
import type { BalanceRecord } from '@/common/api/funds'
import type { WithdrawInfo } from '@/common/api/withdraw'
import { ACCOUNT_TYPE, type AccountType, WITHDRAW_TYPE, type WithdrawType } from '@/common/fundsConstants'
import { pageAddress } from '@/common/method'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { useGoOn } from '@/components/action/goOn'
import { platform } from '@/platform'
import { signingPage } from './addresses'

export interface WithdrawHost {
  isShop: boolean
  /** The shop's account. */
  accountType?: 'shop' | 'zj' | 'wx'
  /** The page's login component. */
  auth: MaybeRefOrGetter<
    { getLogin(force: boolean): AuthAnswer; subscribe(topic: 'withdraw'): unknown } | null | undefined
  >
}

const LOADING = { loading: true }

/** What stands behind a withdraw button: it opens the page that the account's way to withdraw asks for. */
export function withdrawWay({ isShop, accountType, auth }: WithdrawHost) {
  const { $ajax, trust, store } = useApp()
  const goOn = useGoOn()
  const member = ref<BalanceRecord | null>(null)
  const shop = isShop ? '1' : ''

  function getBalance() {
    const path = isShop ? '/api/shop/account/balance' : '/api/vip/vip_balance'
    return $ajax(path, {}, LOADING).done(({ data }) => {
      // A missing `electric_sign` becomes 0, which `follow` uses as an index.
      if (data) member.value = { ...data, electric_sign: data.electric_sign ?? 0 }
    })
  }

  const bcWithCash = useAction(async ({ ask }) => {
    if (!member.value) {
      // `auth` is read at the tap, as the login component may not exist yet during setup.
      await ask(toValue(auth)?.getLogin(true))
      // Has to be awaited: `follow` picks its step from the `electric_sign` that this stores.
      await getBalance().promise()
    }
    toValue(auth)?.subscribe('withdraw')
    // Empty for a personal account; the shop's "zj" account sends { type: 'shop', account_type:
    // 'zj' }.
    const params = {
      ...((accountType || isShop) && { type: 'shop' as const }),
      ...(accountType && { account_type: accountType }),
    }
    const { data } = await $ajax('/api/bank/accountinfo/get', params, LOADING).promise()
    if (data) await follow(data)
  })

  function follow({ withdraw_type, new_cash_out, type, customer_type }: WithdrawInfo) {
    // The old page takes the money from the shop's own account. Any other is named by its type.
    const isOther = !!accountType && accountType !== 'shop'
    // Stands first, so that not even `new_cash_out` gets past it. Another account that is answered
    // with the common type is refused, or the wrong money would be taken.
    if (withdraw_type === WITHDRAW_TYPE.INVALID || (isOther && type === ACCOUNT_TYPE.COMMON))
      return platform.feedback.toast('暂不支持提现，请等待通知')
    if (new_cash_out || isOther) {
      const query = { type, at: customer_type, ...(isShop && { shop }) }
      return goOn(pageAddress('/pages_sub/account/withdraw', query))
    }
    if (withdraw_type === WITHDRAW_TYPE.PAY_YQH) return followCertificateSign(type)
    if (withdraw_type === WITHDRAW_TYPE.PAY_LHX) return followSalarySign(type)
    // The order is the meaning of `electric_sign`: 0 looks for a card, 1 withdraws, 2 signs, 3
    // asks again. A value beyond these does nothing.
    const steps = [manualPayment, withdraw, sign, updateSign]
    return steps[member.value?.electric_sign ?? 0]?.(type)
  }

  async function followCertificateSign(type: AccountType) {
    const { data } = await $ajax('/api/user/electric_sign/state', { sign_type: 1 }, LOADING).promise()
    const state = data?.state ?? null
    // No state is not the same as state 0: it opens nothing, while 0 and 1 lead to the form, 7 to
    // the withdrawal and the rest, such as 3, to the signing page.
    if (state === null) return
    if (state <= 1) bindCard(WITHDRAW_TYPE.PAY_YQH, type)
    else if (state === 7) withdraw()
    else goOn(signingPage(isShop))
  }

  async function followSalarySign(type: AccountType) {
    const { data } = await $ajax('/api/salary/electric_sign/status', {}, LOADING).promise()
    const signOnPlatform = () =>
      goOn({ url: pageAddress('/pages/home/webview', { src: trust(data?.url) }), replace: true })
    // 0, 3 and 4 all lead to the platform's page, the last two with a word on why. An unknown or
    // missing status does nothing.
    switch (data?.status) {
      case 0:
        return signOnPlatform()
      case 1:
        return withdraw()
      case 2:
        return bindCard(WITHDRAW_TYPE.PAY_LHX, type)
      case 3:
        platform.feedback.toast('电签未完成，请继续签约')
        return signOnPlatform()
      case 4:
        platform.feedback.toast('电签未通过，请重新签约')
        return signOnPlatform()
    }
  }

  const withdraw = () => goOn(pageAddress('/pages_four/member/withdraw_cash', { shop }))
  const sign = (type: AccountType) => bindCard(WITHDRAW_TYPE.GONGMAIL, type)

  async function manualPayment(type: AccountType) {
    const params = { accountType: type, customerType: isShop ? 'shop' : 'person' } as const
    const { data } = await $ajax('/api/bank/card/list/V2', params, { transfer: 'lower' }).promise()
    // One card is enough, whichever it is; an empty or missing list leads to binding one.
    if (data?.[0]) withdraw()
    else bindCard(WITHDRAW_TYPE.BANK, type)
  }

  async function updateSign(type: AccountType) {
    const { data } = await $ajax('/api/gongmall/electric_sign/update', {}, { type: 'post' }).promise()
    if (!data) return
    const electric_sign = data.electric_sign ?? 0
    // Kept, so that the next tap follows the new state: after a 1 it withdraws without asking
    // again.
    if (member.value) member.value.electric_sign = electric_sign
    // Anything but 1 counts as unsigned, a missing value included.
    if (electric_sign !== 1) sign(type)
    else if (store.companyType === 'commission') platform.feedback.toast('已签约')
    else withdraw()
  }

  const bindCard = (way: WithdrawType, type: AccountType) =>
    goOn(pageAddress('/pages_four/member/bind_card', { t: way, ac: type, shop, account_type: accountType }))

  return { member, getBalance, bcWithCash, withdraw, sign, manualPayment, updateSign }
}
