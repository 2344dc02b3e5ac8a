import { isPos } from '@/areas/order/rules'
import type PayDialog from '@/areas/pay/payDialog.vue'
import { POST_JSON } from '@/common/ajax/options'
import type { OrderRecord } from '@/common/api/order'
import { useApp } from '@/common/services'
import { type Steps, useAction } from '@/components/action/action'
import { usePolling } from '@/components/time/timers'
import { platform } from '@/platform'
import type { OrderView } from '../view'
import { type Desk, POST } from './desk'

export type PaySheet = Pick<InstanceType<typeof PayDialog>, 'initChoose' | 'getErrorPay' | 'payAction'>

/** Pays an unpaid order again, and makes sure of the outcome. */
export function usePayAction({ load }: Desk, sheet: () => PaySheet | null) {
  const { $ajax } = useApp()
  const { toast } = platform.feedback
  const poll = usePolling()

  async function loadAfresh() {
    await load.reload()
    return load.failure ? undefined : load.data
  }

  async function payFromPool({ ask }: Steps, order: OrderRecord, orderId: string, policyId: number) {
    const { payment, payment_detail, payment_process_type } = order
    const parm = { policyId, orderId, payment, payment_detail }
    const json = await $ajax('/api/policy/order/pay', parm, POST).promise()
    await ask(sheet()?.payAction({ json, payment_process_type, parm }))
  }

  async function payBySheet({ ask }: Steps, order: OrderRecord, order_id: string) {
    const goodsIds = (order.items ?? []).map(({ goods_id }) => goods_id).join(',')
    const obj = { businessType: 0, goodsIds, transType: isPos(order) ? 'shop_pos' : order.order_type }
    await ask(sheet()?.initChoose({ url: '/api/user/pay', obj, pt: order.payment_process_type }))
    await ask(sheet()?.getErrorPay(order, { url: '/api/order/pay/new', data: { order_id }, cfg: POST_JSON }))
  }

  /** One try of the confirmation: "fail" gives it up, any other rejection leads to the next. */
  async function checkPaid(order_id: string) {
    const order = await loadAfresh()
    // A newer load, as on the return from the provider's app, has taken this one's place.
    if (load.pending) throw 'again'
    if (order?.pay_state === 3) return
    if (order?.order_state !== 1 || order.pay_state !== 2) throw 'fail'
    const request = $ajax('/api/order/pay/state', { order_id }, { type: 'post', noAlert: true })
    throw await request.promise().then(
      () => 'again',
      () => 'fail',
    )
  }

  return useAction(async (steps, { orderId }: OrderView) => {
    steps.mask()
    const order = await loadAfresh()
    if (!order) return
    if (order.pay_state !== 3) {
      try {
        if (order.policy_id) await payFromPool(steps, order, orderId, order.policy_id)
        else await payBySheet(steps, order, orderId)
      } catch (reason) {
        if (reason && typeof reason === 'string') toast(reason)
        throw reason
      }
      await poll({ requestFn: () => checkPaid(orderId) })
    }
    toast('支付成功', { icon: 'success' })
  })
}
