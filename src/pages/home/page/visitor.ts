import type { Failure } from '@/common/api'
import type { AgentRecord } from '@/common/api/dealer'
import type { Deferred } from '@/common/deferred'
import { getYuan } from '@/common/filters/money'
import { pageAddress } from '@/common/method'
import { CONFIRMING, rechargeSubject } from '@/common/payments'
import { useApp } from '@/common/services'
import { isLoginMissing, loginInPlace } from '@/common/store/login'
import type { ModalOptions } from '@/components/dialog/vModal.vue'
import { platform } from '@/platform'
import { useHostPage } from '@/platform/pages'

/** Shows a dialog of the page, as long as there is one. */
export type Ask = (options: ModalOptions) => Pick<Deferred, 'done'> | undefined

/** Companies that have nothing to show to a stranger. */
const CLOSED = ['dealer', 'commission', 'admin']
/** The way of paying a deposit that the app can't offer. */
const THROUGH_COMPANY = 1

/** Replaces the page. Behind another one it does nothing: that one would be replaced. */
export function useRedirect() {
  const page = useHostPage()
  return (address: string) => {
    if (platform.pages.current() === page) platform.pages.redirectTo(address)
  }
}

/** Finds out who looks at the page, and holds up those who may not go on. `greet` opens the entry popup. */
export function useVisitor(ask: Ask, greet: () => void) {
  const services = useApp()
  const { store, token, warehouse, payments, goPage } = services
  const redirect = useRedirect()

  async function enterPick({ deposit, level_name }: AgentRecord): Promise<void> {
    if (!deposit?.is_need_pay_deposit) return
    const subject = rechargeSubject(deposit.account_type ?? 0)
    const state = payments.find(subject) && (await payments.ask(subject))
    if (state === 'paid') return enterPick(await warehouse.getAgent(true))
    const yuan = getYuan(deposit.pay_deposit_amt)
    const due = `您当前等级是${level_name ?? ''}，还需缴纳${yuan}元保证金，以激活代理资格和权限`
    if (deposit.pay_way === THROUGH_COMPANY) {
      ask({ force: true, content: `${due}，请联系公司进行充值。`, confirmText: '知道了' })?.done(() =>
        getInfo(),
      )
    } else {
      const recharge = pageAddress('/pages_sub/account/recharge', {
        type: deposit.account_type,
        disabled: 1,
        m: yuan,
      })
      const dialog =
        state === 'open'
          ? { content: `您的保证金${CONFIRMING}，请勿重复缴纳`, confirmText: '去查看', cancelText: '知道了' }
          : { force: true, content: `${due}。`, confirmText: '去缴纳' }
      ask(dialog)?.done(() => goPage(recharge))
    }
  }

  async function admitDealer() {
    if (!store.userInfo?.info.phone) return redirect(loginInPlace())
    await enterPick(await warehouse.getAgent(true))
    await warehouse.getAccountPolicyList(true)
  }

  /** Never rejects: without a profile the page goes on for a visitor. */
  async function getInfo({ force = false, popup = false } = {}) {
    // Who is let in depends on the company, which may be known after the user.
    const company = store.getHomeConfig().catch(() => {})
    try {
      await store.getProfile(force)
    } catch (failure) {
      if (store.userInfo) return
      if (popup) greet()
      await company
      // A server that is slow or down has ended nobody's login.
      if (CLOSED.includes(store.companyType) && isLoginMissing(services, failure as Failure))
        token.logout({ isForced: true })
      return
    }
    if (popup) greet()
    await company
    if (store.companyType === 'dealer') await admitDealer().catch(() => {})
  }

  return { getInfo }
}
