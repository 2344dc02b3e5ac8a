/*
 * Lets the viewer of an order phone its shop or orderer, or write to customer service about it. A
 * missing phone number gives a message instead of a call.
 */
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { platform } from '@/platform'
import type { OrderView } from '../view'

/** Calls a number that the order may lack. */
export function useCall() {
  const { telphone } = useApp()
  return (phone?: string) => (phone ? telphone(phone) : platform.feedback.toast('缺少号码'))
}

export function useContactActions() {
  const { store, goKefuForApp } = useApp()
  const call = useCall()

  return {
    callShop: useAction((_, { order }: OrderView) => call(order.shop?.phone)),
    callOrderer: useAction((_, { order }: OrderView) => call(order.orderer?.phone)),
    askService: useAction((_, { order, orderId }: OrderView) => {
      // Spread after the stored session, these fields replace its own of the same name. An
      // undefined `_phone` is left out by `JSON.stringify`.
      const about = { order_id: orderId, note: `订单:${order.order_no ?? ''}`, _phone: order.shop?.phone }
      goKefuForApp(JSON.stringify({ ...store.kefuSession, ...about }))
    }),
  }
}
