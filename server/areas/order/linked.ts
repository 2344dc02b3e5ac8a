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
  type Supply,
  shipOrder,
  standingCount,
  supplyLine,
} from '../../model/orders'
import { findShop } from '../../model/shops'
import { timePassed } from '../../model/signal'
import { cloudStock, postStock } from '../../model/stock'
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

/** Who has placed the first order of the chain, and gets the parcel. */
function receiverOf(place: Place, order: Order): number {
  const source = sourceOf(place, order)
  return source ? receiverOf(place, source) : order.buyerId
}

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

/** The seller's own pieces take the place of those that the order has held. */
export function supplyOrder(place: Place, order: Order, supply: Supply) {
  const [buyersCloud, sellersCloud] = [receiverOf(place, order), sellerOf(place, order)].map((userId) =>
    cloudStock(userId, order.poolId),
  )
  for (const line of order.lines) {
    const { specId } = line
    const count = standingCount(line)
    const from = supply.hasLeft ? undefined : supply.from
    // What the buyer has put in of the own cloud stock is the seller's in exchange.
    if (line.from === buyersCloud)
      postStock(place, { from, to: sellersCloud, specId, count, reason: supply.reason, orderId: order.id })
    else supplyLine(place, order, line, supply)
  }
}

orderShipped.listen((place, order) => {
  const source = sourceOf(place, order)
  const [line] = order.lines
  if (!source || !line || !canBecome(source, 'shipped')) return
  if (order.kind === 'agent')
    supplyOrder(place, source, { from: line.from, hasLeft: true, reason: '云仓代发' })
  const parcels = parcelsOf(order).map(({ no, carrier, time }) => ({ no, carrier, time }))
  source.notes.parcels = parcels.length ? parcels : undefined
  shipOrder(place, source, order.delivery.way)
})

orderCompleted.listen((place, source) => {
  const shipper = shipperOf(place, source)
  if (shipper && canBecome(shipper, 'completed')) completeOrder(place, shipper)
})

/** Whoever pays a buyer back gets the same part back of what the goods have cost, and passes the pieces on. */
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
  for (const { line, count } of pieces.slice(0, returned.length))
    postStock(place, { from: line.from, specId: line.specId, count, reason: '转单退回', orderId: source.id })
  const ownPieces = pieces.map(({ own, count }) => ({ lineId: own.id, count }))
  refundOrder(place, shipper, {
    amount: worth ? Math.floor((cost * amount) / worth) : 0,
    returned: ownPieces.slice(0, returned.length),
    kept: ownPieces.slice(returned.length),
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
