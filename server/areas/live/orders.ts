/*
 * Ties orders to lives. Importing the module registers two listeners: placing an order files an
 * unpaid sale with the live or playback it came from and marks its ticket lines, and paying turns
 * that sale to paid. The marks in the notes are what hasTicket and cancelPreview later recognise a
 * ticket by.
 */
import { sum } from '../../model/amounts'
import { operation } from '../../model/atomically'
import { findGoods } from '../../model/goods'
import { type Audience, lives, type Preview, previews } from '../../model/lives'
import {
  cancelOrder,
  isPaid,
  type OrderItem,
  orderPaid,
  orderPlaced,
  orders,
  paymentOf,
  refundOrder,
  standingCount,
} from '../../model/orders'
import { askProvider } from '../../model/payments'
import type { Shopper } from '../../model/purchases'
import type { Place } from '../../world'
import { worthOf } from '../order/worth'

export const SCENES = { live: 1, playback: 2 }

const TICKET = 4

declare module '../../model/orders' {
  interface OrderNotes {
    /** The live or the playback that the buyer came from. */
    foreignId?: number
  }
}

/**
 * Lives and playbacks are searched together by id, so the two must not share numbers. A live
 * without a playback adds nothing to the list.
 */
const audienceOf = (place: Place, foreignId?: number): Audience | undefined =>
  lives(place)
    .flatMap((live) => [live, live.playback ?? []].flat())
    .find(({ id }) => id === foreignId)

orderPlaced.listen((place, { id, total, notes, lines }) => {
  audienceOf(place, notes.foreignId)?.sales.push({ orderId: id, amount: total, isPaid: false })
  for (const line of lines) {
    // Goods that serve as a preview's ticket are recognised by their id. Object.assign adds the
    // marks and keeps the line's other notes.
    const preview = previews(place).find(({ ticket }) => ticket?.goodsId === line.goodsId)
    if (preview) Object.assign(line.notes, { virtualType: TICKET, contentIds: [preview.id] })
  }
})

orderPaid.listen((place, { id, notes }) => {
  // Orders that came from no live have no sale and are passed over.
  const sale = audienceOf(place, notes.foreignId)?.sales.find(({ orderId }) => orderId === id)
  if (sale) sale.isPaid = true
})

const isTicketFor =
  ({ id }: Preview) =>
  ({ notes }: OrderItem) =>
    notes.virtualType === TICKET && !!notes.contentIds?.includes(id)

/** Nobody needs one for a free live, nor an anchor for their own. */
export const hasTicket = (viewer: Shopper, preview: Preview) =>
  !preview.ticket ||
  preview.anchorId === viewer.userId ||
  orders(viewer).some(
    (order) =>
      order.buyerId === viewer.userId &&
      order.lines.some(isTicketFor(preview)) &&
      isPaid(viewer, order) &&
      !order.refunded,
  )

/** Whoever has bought a ticket gets its price back, and nobody can buy another one. */
export const cancelPreview = operation((place, preview: Preview) => {
  preview.isCancelled = true
  // Keeps the ticket from being bought again once the orders below are settled.
  if (preview.ticket?.goodsId) findGoods(place, preview.ticket.goodsId).isOnSale = false
  for (const order of orders(place)) {
    // Lines with nothing left standing are skipped, so tickets already returned aren't paid back
    // twice.
    const tickets = order.lines.filter((line) => isTicketFor(preview)(line) && standingCount(line))
    if (!tickets.length) continue
    // Has to stay ahead of the isPaid test, which decides between cancelling and refunding.
    askProvider(place, paymentOf(place, order))
    if (!isPaid(place, order)) {
      // An unpaid order is cancelled as a whole, with any other goods in it.
      cancelOrder(place, order)
      continue
    }
    // Covers the tickets alone: an order with a ticket and another item at 990 each gets 990 back.
    refundOrder(place, order, {
      amount: sum(tickets, (line) => worthOf(order, line, standingCount(line))),
      returned: tickets.map((line) => ({ lineId: line.id, count: standingCount(line) })),
    })
  }
})
