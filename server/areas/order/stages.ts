import type { Order } from '../../model/orders'
import { isDealersOrder } from './roles'

const isPickedUp = ({ delivery }: Order) => delivery.way === 'selfTake'
const isShipped = ({ state }: Order) => state === 'shipped'

/** The tabs of the lists, which the badges count too. */
export const STAGES = {
  all: () => true,
  to_pay: ({ state }) => state === 'unpaid',
  to_confirm: (order) => order.state === 'waiting' && (isDealersOrder(order) || order.kind === 'agent'),
  to_deliver: (order) => order.state === 'toShip' && !isPickedUp(order),
  to_self_take: (order) => order.state === 'toShip' && isPickedUp(order),
  delivering: isShipped,
  delivered: isShipped,
  received: ({ state }) => state === 'completed',
} satisfies Record<string, (order: Order) => boolean>

/** The badges of a personal centre. */
export function countOrders(list: Order[]) {
  const count = (stage: keyof typeof STAGES) => list.filter(STAGES[stage]).length
  return { to_pay: count('to_pay'), to_deliver: count('to_deliver'), delivered: count('delivered') }
}
