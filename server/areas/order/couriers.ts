/*
 * Hands orders to couriers and follows the delivery to its end or back again. Assigning ships the
 * order and writes the courier into its notes, delivering completes it, and cancelling recalls it
 * and removes the courier. The couriers and the reasons for cancelling are fixed lists, while the
 * state of a delivery lives in the order. The endpoints check the caller's right through
 * findOrderTo before they touch an order.
 */
import { type Area, endpoint, id, optional, paged, paging, Refusal, text } from '../../endpoint'
import { now } from '../../model/clock'
import { completeOrder, type Order, recallOrder, shipOrder } from '../../model/orders'
import { findOwnShop } from '../../model/shops'
import type { Place } from '../../world'
import { findOrderTo } from './rights'

/**
 * A courier is known by uId and type together. The one with uId 0 does not belong to a shop's
 * staff, and the staff list below relies on that zero.
 */
const COURIERS = [
  { uId: 0, type: 'dada', name: '达达骑士 李强', phone: '13757100066' },
  { uId: 71, type: 'worker', name: '小郑', phone: '13757100071' },
  { uId: 72, type: 'worker', name: '阿芳', phone: '13757100072' },
]

/**
 * The ids run from 1 to 4 by position, so a reason put in the middle would renumber those after
 * it.
 */
const CANCEL_REASONS = ['没有配送员接单', '配送员没来取货', '顾客要求改期', '商品需要重新准备'].map(
  (cancelReason, index) => ({ cancelReasonId: index + 1, cancelReason }),
)

/**
 * Makes no check of rights, so a caller must bring an order that the user may assign.
 */
export function assignCourier(place: Place, order: Order, given: { uId: number; type: string }) {
  const found = COURIERS.find(({ uId, type }) => uId === given.uId && type === given.type)
  if (!found) throw new Refusal(404, '配送员不存在')
  // Ships after the courier has been found, so an unknown one leaves the order as it was. The note
  // comes last and is not written if shipping throws.
  shipOrder(place, order)
  order.notes.courier = { name: found.name, phone: found.phone, type: found.type, time: now(place) }
}

export const endpoints: Area = {
  'POST /api/order/courier/confirm_delivery': endpoint({
    params: { orderId: id() },
    answer(call) {
      // Marks the order's notes and leaves its state alone.
      findOrderTo(call, 'confirmDelivery', call.params.orderId).notes.isDeliveryConfirmed = true
    },
  }),
  'GET /api/worker/courier/list': endpoint({
    params: paging,
    answer(call) {
      // A caller without a shop of their own gets an empty list and no refusal. The phone numbers
      // are left out of the entries.
      const staff = findOwnShop(call) ? COURIERS.filter(({ uId }) => uId) : []
      const entries = staff.map(({ uId, type, name }) => ({ uId, type, name }))
      return paged(entries, call.params)
    },
  }),
  'POST /api/order/assign/courier': endpoint({
    params: { orderId: id(), uId: id(), type: text() },
    answer: (call) =>
      assignCourier(call, findOrderTo(call, 'assignCourier', call.params.orderId), call.params),
  }),
  'POST /api/order/courier/confirm_delivered': endpoint({
    params: { orderId: id() },
    answer: (call) => completeOrder(call, findOrderTo(call, 'endDelivery', call.params.orderId)),
  }),
  'GET /api/order/cancel_deliver_reason/list': endpoint({ answer: () => CANCEL_REASONS }),
  'POST /api/order/cancel_delivery': endpoint({
    params: { orderId: id(), cancelReasonId: id(), cancelReason: optional(text()) },
    answer(call) {
      const order = findOrderTo(call, 'endDelivery', call.params.orderId)
      recallOrder(call, order)
      // Removed once the recall has gone through. If the recall throws, an order still on its way
      // keeps its courier.
      order.notes.courier = undefined
    },
  }),
}
