import type { Order } from '../../model/orders'
import { awaitsReceipt } from './rights'
import { isDealersOrder, isSeller, type Viewer } from './roles'

const isPickedUp = ({ delivery }: Order) => delivery.way === 'selfTake'
const isShipped = ({ state }: Order) => state === 'shipped'

/** Its superior acknowledges the money by confirming it. */
const isPaidByHand = (order: Order, viewer: Viewer) => isDealersOrder(order) && awaitsReceipt(viewer, order)

type Stage = (order: Order, viewer: Viewer) => boolean

const stages = {
  all: () => true,
  to_pay: (order, viewer) => order.state === 'unpaid' && !isPaidByHand(order, viewer),
  to_confirm: (order, viewer) =>
    (order.state === 'waiting' && (isDealersOrder(order) || order.kind === 'agent')) ||
    isPaidByHand(order, viewer),
  // A seller needn't ship what others ship.
  to_deliver: (order, viewer) =>
    order.state === 'toShip' && !isPickedUp(order) && !(order.notes.handedOn && isSeller(viewer, order)),
  to_self_take: (order) => order.state === 'toShip' && isPickedUp(order),
  delivering: isShipped,
  delivered: isShipped,
  received: ({ state }) => state === 'completed',
} satisfies Record<string, Stage>

/** The tabs of the lists, which the badges count too. */
export const STAGES: Record<keyof typeof stages, Stage> = stages

/** The badges of a personal centre. */
export function countOrders(viewer: Viewer, list: Order[]) {
  const count = (stage: 'to_pay' | 'to_deliver' | 'delivered') =>
    list.filter((order) => STAGES[stage](order, viewer)).length
  return { to_pay: count('to_pay'), to_deliver: count('to_deliver'), delivered: count('delivered') }
}
