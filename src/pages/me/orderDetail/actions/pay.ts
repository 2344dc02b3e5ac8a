import { isPos } from '@/areas/order/rules'
import type PayDialog from '@/areas/pay/payDialog.vue'
import type { PayRequest, WaysRequest } from '@/areas/pay/types'
import { POST_JSON } from '@/common/ajax/options'
import type { OrderRecord } from '@/common/api/order'
import { orderSubject, STILL_OPEN } from '@/common/payments'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { platform } from '@/platform'
import type { OrderView } from '../view'
import { type Desk, POST } from './desk'

export type PaySheet = Pick<InstanceType<typeof PayDialog>, 'initChoose' | 'getErrorPay'>

/** A selling pool has ways and a call of its own. */
function requestsFor(order: OrderRecord, order_id: string): [WaysRequest, PayRequest] {
  const { policy_id: policyId, payment_process_type: pt } = order
  const goodsIds = (order.items ?? []).map(({ goods_id }) => goods_id).join(',')
  const obj = { businessType: 0, goodsIds, transType: isPos(order) ? 'shop_pos' : order.order_type }
  if (policyId)
    return [
      { url: '/api/policy/pay', obj: { ...obj, policyId }, pt },
      { url: '/api/policy/order/pay', data: { policyId, orderId: order_id }, cfg: POST },
    ]
  return [
    { url: '/api/user/pay', obj, pt },
    { url: '/api/order/pay/new', data: { order_id }, cfg: POST_JSON },
  ]
}

/** Pays an unpaid order again. */
export function usePayAction({ load }: Desk, sheet: () => PaySheet | null) {
  const { payments, warehouse } = useApp()
  const { toast } = platform.feedback

  async function loadAfresh() {
    await load.reload()
    return load.failure ? undefined : load.data
  }

  return useAction(async ({ ask, mask }, { orderId }: OrderView) => {
    mask()
    const order = await loadAfresh()
    if (!order) return
    const subject = orderSubject(orderId)
    const hasBegun = order.pay_state === 2 || !!payments.find(subject)
    const state = order.pay_state === 3 ? 'paid' : hasBegun ? await payments.withdraw(orderId) : 'unpaid'
    if (state === 'open') return toast(STILL_OPEN)
    if (state === 'unpaid') {
      // A pool's freight has an account of its own, which the sheet knows by the pool.
      if (order.policy_id) await warehouse.getPolicy()
      const [ways, request] = requestsFor(order, orderId)
      await ask(sheet()?.initChoose(ways))
      try {
        await ask(sheet()?.getErrorPay(order, request))
      } catch (reason) {
        if (reason && typeof reason === 'string') toast(reason)
        await load.reload()
        throw reason
      }
      await payments.ask(subject)
    }
    if ((await loadAfresh())?.pay_state === 3) return toast('支付成功', { icon: 'success' })
    // The server has yet to hear of it. The page goes on asking.
    payments.begin({ subject, name: { order: orderId }, isTold: true })
  })
}
