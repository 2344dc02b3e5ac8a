/*
 * Takes a seller through a delivery in the same city: confirming it, assigning a courier, marking
 * it delivered or cancelling it. The actions ask through the desk, wait for the server and then
 * reload the order through `succeed`. A failed request throws before that, so no success is shown.
 */
import { POST, POST_JSON } from '@/common/ajax/options'
import type { CourierEntry } from '@/common/api/order/detail'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import type { PickerItem } from '@/components/picker/pickerItems'
import { platform } from '@/platform'
import type { OrderView } from '../view'
import { type Desk, succeed } from './desk'

const DADA: CourierEntry = { name: '达达配送', type: 'dada', uId: 0 }

/** A courier, or a group of them; the picker never answers with a group. */
type Choice = PickerItem & Partial<CourierEntry>

/** The seller's steps of a delivery in the same city. */
export function useCourierActions(desk: Desk) {
  const { store, $ajax } = useApp()

  const confirmDelivery = useAction(async ({ ask }, { orderId }: OrderView) => {
    await ask(desk.confirm({ content: '是否确定配送？' }))
    await $ajax('/api/order/courier/confirm_delivery', { orderId }, POST).promise()
    await succeed(desk, '确认成功', 'success')
  })

  const assignCourier = useAction(async ({ ask }, { orderId }: OrderView) => {
    const { data } = await $ajax(
      '/api/worker/courier/list',
      { num: 100, page: 1 },
      { loading: true },
    ).promise()
    const staff = data ?? []
    // The constant is copied into the list, so the picker never holds the shared object itself.
    const groups = [
      { name: '达达配送', list: [{ ...DADA }] },
      { name: '店员配送', list: staff },
    ]
    // With Dada switched on, the list holds two groups and is never empty, even without staff. The
    // message below is therefore for shops without Dada that have no couriers of their own.
    const list: Choice[] = store.shop?.config?.logistics_dada ? groups : staff
    if (!list.length) return platform.feedback.toast('暂无配送')
    // A courier lacking an id or a type is sent with 0 and an empty text, so both fields are in
    // the body.
    const { name, uId = 0, type = '' } = await ask(desk.picker()?.show({ title: '选择配送', list }))
    await ask(desk.confirm({ content: `确定选择"${name}"？` }))
    await $ajax('/api/order/assign/courier', { uId, type, orderId }, POST_JSON).promise()
    await succeed(desk, '分配成功', 'success')
  })

  const confirmDelivered = useAction(async ({ ask }, { orderId }: OrderView) => {
    await ask(desk.confirm({ content: '是否确定已送达该订单的商品？', confirmText: '已送达' }))
    await $ajax('/api/order/courier/confirm_delivered', { orderId }, POST).promise()
    await succeed(desk, '确认成功')
  })

  const cancelDelivery = useAction(async ({ ask }, { orderId }: OrderView) => {
    const { data } = await $ajax('/api/order/cancel_deliver_reason/list', {}, { loading: true }).promise()
    // The picker shows `name`, so the reason is renamed for it; the id travels along and comes
    // back with the choice.
    const list = (data ?? []).map(({ cancelReasonId, cancelReason }) => ({
      name: cancelReason ?? '',
      cancelReasonId,
    }))
    // When the server offers no reasons, the picker is skipped and the delivery can still be
    // cancelled, with the id 0 and an empty reason.
    const { name: cancelReason, cancelReasonId } = list.length
      ? await ask(desk.picker()?.show({ title: '选择取消配送原因', list }))
      : { name: '', cancelReasonId: 0 }
    await ask(desk.confirm({ content: '是否确定取消配送？' }))
    await $ajax('/api/order/cancel_delivery', { orderId, cancelReasonId, cancelReason }, POST_JSON).promise()
    await succeed(desk, '取消成功')
  })

  return { confirmDelivery, assignCourier, confirmDelivered, cancelDelivery }
}
