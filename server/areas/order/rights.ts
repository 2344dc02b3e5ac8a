import { Refusal } from '../../endpoint'
import { canBecome, isPaid, type Order, paymentOf, unpaidTogether } from '../../model/orders'
import { paidParts, waitingPart } from '../../model/payments'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { hasCode, isTillSale } from './notes'
import { shippedCount } from './parcels'
import { findOwnOrder, isBuyer, isDealersOrder, isSeller, type Viewer } from './roles'

type Rule = (order: Order, viewer: Viewer) => boolean

/** It was paid offline, and its seller hasn't acknowledged that yet. */
export const awaitsReceipt = (place: Place, order: Order) =>
  order.state === 'unpaid' && waitingPart(paymentOf(place, order))?.channel === 'offline'

/** Until they are paid, the orders of one checkout are cancelled together. */
export const isSplit = (place: Place, order: Order) =>
  order.state === 'unpaid' && unpaidTogether(place, order).length > 1

export const isInGroup = ({ kind, state }: Order) =>
  state === 'waiting' && ['group', 'over_group', 'crowd'].includes(kind)

export const isPartlyShipped = (order: Order) =>
  !!order.notes.parcels && order.lines.some((line) => shippedCount(order, line) < line.count - line.returned)

const isCancellable: Rule = (order) =>
  canBecome(order, 'cancelled') && !isInGroup(order) && !order.notes.handedOn
const isToShip: Rule = ({ state, delivery, notes }) =>
  state === 'toShip' && delivery.way === 'express' && !notes.handedOn
const isInCity = ({ delivery, state }: Order, wanted: Order['state']) =>
  delivery.way === 'store' && state === wanted
const hasCloudStock = (viewer: Viewer) =>
  viewer.tenant.config.app?.purpose === 'agent' || !!findPerson(viewer, viewer.userId)?.agent

/** What each side may do, and when. Both the record's flags and the actions' refusals come from here. */
const RIGHTS = {
  cancel: {
    // What the superior has confirmed, only the superior can cancel.
    buyer: (order, viewer) =>
      isCancellable(order, viewer) && !(isDealersOrder(order) && order.state === 'toShip'),
    seller: isCancellable,
  },
  receive: { buyer: (order) => order.state === 'shipped' && !hasCode(order) && !isPartlyShipped(order) },
  resell: { buyer: ({ state, notes }) => state === 'waiting' && notes.resale?.isOffered === false },
  keep: { buyer: ({ state, notes }) => state === 'waiting' && !!notes.resale },
  confirm: {
    seller: (order, viewer) =>
      isDealersOrder(order) && (order.state === 'waiting' || awaitsReceipt(viewer, order)),
  },
  discount: {
    seller: (order, viewer) =>
      order.state === 'unpaid' && !isTillSale(order) && !paidParts(paymentOf(viewer, order)).length,
  },
  writeOff: {
    seller: (order, viewer) =>
      hasCode(order) && canBecome(order, 'completed') && (order.isOnCredit || isPaid(viewer, order)),
  },
  ship: { seller: isToShip },
  shipFromCloud: { seller: (order, viewer) => isToShip(order, viewer) && hasCloudStock(viewer) },
  transfer: { seller: (order, viewer) => isToShip(order, viewer) && isDealersOrder(order) },
  consign: {
    seller: (order, viewer) => isToShip(order, viewer) && viewer.tenant.config.app?.purpose === 'social_mall',
  },
  confirmDelivery: { seller: (order) => isInCity(order, 'toShip') && !order.notes.isDeliveryConfirmed },
  assignCourier: { seller: (order) => isInCity(order, 'toShip') && !!order.notes.isDeliveryConfirmed },
  endDelivery: { seller: (order) => isInCity(order, 'shipped') && !!order.notes.courier },
} satisfies Record<string, { buyer?: Rule; seller?: Rule }>

export type Right = keyof typeof RIGHTS

function rulesOf(viewer: Viewer, right: Right, order: Order): Rule[] {
  const { buyer, seller }: { buyer?: Rule; seller?: Rule } = RIGHTS[right]
  return [isBuyer(viewer, order) && buyer, isSeller(viewer, order) && seller].filter((rule) => !!rule)
}

export const may = (viewer: Viewer, right: Right, order: Order) =>
  rulesOf(viewer, right, order).some((rule) => rule(order, viewer))

/** The order that an action is about; refuses whoever may not do that to it now. */
export function findOrderTo(viewer: Viewer, right: Right, orderId: number): Order {
  const order = findOwnOrder(viewer, orderId)
  if (!rulesOf(viewer, right, order).length) throw new Refusal(403, '没有权限')
  if (!may(viewer, right, order)) throw new Refusal(1, '当前订单状态不允许此操作')
  return order
}
