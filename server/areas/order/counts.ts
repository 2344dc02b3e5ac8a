/*
 * Counts a list of orders by three states for display; orders in other states appear in no badge.
 */
import type { Order, OrderState } from '../../model/orders'

/** The badges of a personal centre. */
export function countOrders(list: Order[]) {
  const count = (wanted: OrderState) => list.filter(({ state }) => state === wanted).length
  return { to_pay: count('unpaid'), to_deliver: count('toShip'), delivered: count('shipped') }
}
