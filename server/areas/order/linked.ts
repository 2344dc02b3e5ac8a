import { sum } from '../../model/amounts'
import { HOUR, now } from '../../model/clock'
import {
  canBecome,
  completeOrder,
  confirmOrder,
  findOrder,
  type Order,
  type OrderKind,
  type OrderNotes,
  orderCancelled,
  orderCompleted,
  orderPlaced,
  orderRefunded,
  orderShipped,
  orders,
  refundOrder,
  shipOrder,
  supplyLine,
} from '../../model/orders'
import { findShop } from '../../model/shops'
import { timePassed } from '../../model/signal'
import { cloudStock, type Holder, postStock } from '../../model/stock'
import type { Place } from '../../world'
import { stands } from './lines'
import { parcelsOf, sendParcel } from './parcels'
import { sellerOf } from './roles'
import { worthOf } from './worth'

// An order may be shipped by another one, which its seller has placed: with the superior, with the company, or for
// the warehouse, out of the seller's cloud stock. From then on the two share their way and their end.

const HANDED_ON: Partial<Record<OrderKind, OrderNotes['handedOn']>> = {
  transfer: 'transfer',
  common: 'consignment',
  agent: 'cloud',
}

const COMPANY_SHIPS_AFTER = HOUR

const sourceOf = (place: Place, { notes }: Order) =>
  notes.sourceOrderId ? findOrder(place, notes.sourceOrderId) : undefined

/** Somebody else has taken it on: the superior, or the company. */
export const isHandedOn = ({ notes }: Order) => !!notes.handedOn && notes.handedOn !== 'cloud'

/** The order by which this one is shipped. */
export const shipperOf = (place: Place, { id }: Order) =>
  orders(place).find((one) => one.notes.sourceOrderId === id && stands(one))

orderPlaced.listen((place, order) => {
  const source = sourceOf(place, order)
  if (source) source.notes.handedOn = HANDED_ON[order.kind]
})

orderCancelled.listen((place, order) => {
  const source = sourceOf(place, order)
  if (!source) return
  const hasOwnPieces = source.notes.handedOn === 'cloud'
  source.notes.handedOn = undefined
  for (const { from, specId, count } of hasOwnPieces ? [] : order.lines)
    postStock(place, { from, specId, count, reason: '订单出库', orderId: source.id })
})

/** The pieces out of the cloud take the place of those that the order has held. */
function supplyFromCloud(place: Place, source: Order, cloud: Holder) {
  const buyersCloud = cloudStock(source.buyerId, source.poolId)
  for (const line of source.lines) {
    const [specId, count, reason] = [line.specId, line.count, '云仓代发']
    // What the buyer has put in of the own cloud stock is the seller's in exchange.
    if (line.from === buyersCloud) postStock(place, { to: cloud, specId, count, reason, orderId: source.id })
    else supplyLine(place, source, line, { from: cloud, hasLeft: true, reason })
  }
}

orderShipped.listen((place, order) => {
  const source = sourceOf(place, order)
  const [supply] = order.lines
  if (!source || !supply || !canBecome(source, 'shipped')) return
  if (order.kind === 'agent') supplyFromCloud(place, source, supply.from)
  const parcels = parcelsOf(order).map(({ no, carrier, time }) => ({ no, carrier, time }))
  source.notes.parcels = parcels.length ? parcels : undefined
  shipOrder(place, source, order.delivery.way)
})

orderCompleted.listen((place, source) => {
  const shipper = shipperOf(place, source)
  if (shipper && canBecome(shipper, 'completed')) completeOrder(place, shipper)
})

/** Whoever pays a buyer back gets the same part back of what the goods have cost. The pieces return but once. */
orderRefunded.listen((place, source, { amount, returned = [], kept = [] }) => {
  const shipper = shipperOf(place, source)
  if (!shipper || shipper.kind === 'agent') return
  const pieces = [...returned, ...kept].flatMap(({ lineId, count }) => {
    const at = source.lines.findIndex(({ id }) => id === lineId)
    const [line, own] = [source.lines[at], shipper.lines[at]]
    return line && own ? { line, own, count } : []
  })
  const worth = sum(pieces, ({ line, count }) => worthOf(source, line, count))
  const cost = sum(pieces, ({ own, count }) => worthOf(shipper, own, count))
  refundOrder(place, shipper, {
    amount: worth ? Math.floor((cost * amount) / worth) : 0,
    kept: pieces.map(({ own, count }) => ({ lineId: own.id, count })),
  })
})

const isForCompany = (place: Place, order: Order) =>
  !!order.notes.sourceOrderId &&
  order.kind !== 'agent' &&
  sellerOf(place, order) === Number(findShop(place).user_id)

timePassed.listen((place) => {
  for (const order of orders(place)) {
    if (!isForCompany(place, order) || now(place) < order.placedTime + COMPANY_SHIPS_AFTER) continue
    if (order.state === 'waiting') confirmOrder(place, order)
    if (order.state === 'toShip') sendParcel(place, order)
  }
})
