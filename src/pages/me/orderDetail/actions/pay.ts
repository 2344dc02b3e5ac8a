/*
 * Starts a new payment for an order that still owes one. The order is loaded afresh, an attempt
 * that may have begun is withdrawn, the sheet asks for a way to pay and takes the payment, and the
 * order is loaded again to tell how it ended. From the view only the id is taken, so decisions
 * rest on loaded records. `sheet` is a function because the dialog is looked up at the moment of
 * use and may be null.
 */
import { payingOf } from '@/areas/order/paying'
import { tellEnd } from '@/areas/pay/modal/channels'
import type PayDialog from '@/areas/pay/payDialog.vue'
import type { IsAgreed } from '@/areas/pay/types'
import { isOffline } from '@/areas/pay/ways'
import { getSum } from '@/common/filters/money'
import { orderPayment, orderSubject, STILL_OPEN } from '@/common/payments'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { platform } from '@/platform'
import type { OrderView } from '../view'
import type { Desk } from './desk'

export type PaySheet = Pick<InstanceType<typeof PayDialog>, 'initChoose' | 'getErrorPay'>

/** Pays an unpaid order again. */
export function usePayAction({ load }: Desk, sheet: () => PaySheet | null) {
  const { payments, warehouse } = useApp()
  const { toast } = platform.feedback

  async function loadAfresh() {
    await load.reload()
    // A recorded failure becomes a rejection, so no caller decides on data left by a load that
    // failed.
    if (load.failure) throw load.failure
    return load.data
  }

  /** The seller may have set another price since, and another phone may have paid it. */
  async function mayStillPay(isAgreed: IsAgreed) {
    const order = await loadAfresh()
    if (!order) return false
    const state = orderPayment(order)
    if (state === 'paid') toast('订单已支付')
    if (state === 'closed') tellEnd(state)
    if (state === 'paid' || state === 'closed') return false
    if (isAgreed(order.amt_total ?? 0)) return true
    toast(`订单金额已变为¥${getSum(order.amt_total)}，请确认后再支付`)
    return false
  }

  return useAction(async ({ ask, mask }, { orderId }: OrderView) => {
    mask()
    const order = await loadAfresh()
    if (!order || (order.pay_state === 2 && isOffline(order))) return
    const subject = orderSubject(orderId)
    const held = orderPayment(order)
    // An open payment is withdrawn regardless, a due one only if `payments` finds an attempt under
    // this subject. Other states pass through as they stand.
    const mayHaveBegun = held === 'open' || (held === 'due' && payments.find(subject))
    const state = mayHaveBegun ? await payments.withdraw(orderId) : held
    if (state === 'open') return toast(STILL_OPEN)
    if (state === 'unpaid' || state === 'due') {
      // A pool's freight has an account of its own, which the sheet knows by the pool.
      if (order.policy_id) await warehouse.requirePolicy({ tells: true })
      const [ways, request] = payingOf(order)
      await ask(sheet()?.initChoose(ways))
      try {
        await ask(sheet()?.getErrorPay(order, { ...request, mayGo: mayStillPay }))
      } catch (reason) {
        if (reason && typeof reason === 'string') toast(reason)
        // The reload comes before the rethrow, so the page is brought up to date although nothing
        // below runs.
        await load.reload()
        throw reason
      }
      await payments.ask(subject)
    }
    // The sheet has finished, so a failed load mustn't fail the action: `now` stays undefined,
    // neither end matches and `begin` takes over.
    const now = await loadAfresh().catch(() => undefined)
    const end = now && orderPayment(now)
    if (end === 'paid') return toast('支付成功', { icon: 'success' })
    if (end === 'closed') return tellEnd(end)
    // The server has yet to hear of it. The page goes on asking.
    payments.begin({ subject, name: { order: orderId }, isTold: true })
  })
}
