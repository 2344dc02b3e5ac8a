import { Refusal } from '../../endpoint'
import { groupBy } from '../../groupBy'
import { sum } from '../../model/amounts'
import { canBecome, isPaid, type Order, paymentOf, standingCount, unpaidTogether } from '../../model/orders'
import { paidParts, waitingPart } from '../../model/payments'
import { cloudsOf } from '../../model/pools'
import { stockOf } from '../../model/stock'
import type { Place } from '../../world'
import { hasBoughtLeft, hasCode, isTillSale } from './notes'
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
/** An order leaves the cloud stock whole or not at all, from its own pool if it has one. */
const isInCloud = (viewer: Viewer, { poolId, lines }: Order) =>
  cloudsOf(viewer, poolId).some((cloud) =>
    [...groupBy(lines, ({ specId }) => specId)].every(
      ([specId, own]) => stockOf(viewer, cloud, specId) >= sum(own, standingCount),
    ),
  )
const isInCity = ({ delivery, state }: Order, wanted: Order['state']) =>
  delivery.way === 'store' && state === wanted

/** What each side may do, and when. Both the record's flags and the actions' refusals come from here. */
const RIGHTS = {
  cancel: {
    // Only the seller cancels what the superior has confirmed, or what may have been paid by hand.
    buyer: (order, viewer) =>
      isCancellable(order, viewer) &&
      !(isDealersOrder(order) && order.state === 'toShip') &&
      !awaitsReceipt(viewer, order),
    seller: isCancellable,
  },
  receive: {
    // One that ships another order ends with that.
    buyer: (order) =>
      order.state === 'shipped' && !hasCode(order) && !isPartlyShipped(order) && !order.notes.sourceOrderId,
  },
  review: {
    // Of what was paid back there is nothing to tell.
    buyer: (order) => order.state === 'completed' && hasBoughtLeft(order),
  },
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
      hasCode(order) &&
      canBecome(order, 'completed') &&
      (order.isOnCredit || isPaid(viewer, order)) &&
      // Nothing is handed over while its money may go back.
      !order.lines.some(({ notes }) => notes.claimed),
  },
  ship: { seller: isToShip },
  shipFromCloud: { seller: (order, viewer) => isToShip(order, viewer) && isInCloud(viewer, order) },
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
