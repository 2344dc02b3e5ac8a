import { type Audience, lives, type Preview, previews } from '../../model/lives'
import { isPaid, orderPaid, orderPlaced, orders } from '../../model/orders'
import type { Shopper } from '../../model/purchases'
import type { Place } from '../../world'

export const SCENES = { live: 1, playback: 2 }

const TICKET = 4

declare module '../../model/orders' {
  interface OrderNotes {
    /** The live or the playback that the buyer came from. */
    foreignId?: number
  }
}

const audienceOf = (place: Place, foreignId?: number): Audience | undefined =>
  lives(place)
    .flatMap((live) => [live, live.playback ?? []].flat())
    .find(({ id }) => id === foreignId)

orderPlaced.listen((place, { id, total, notes, lines }) => {
  audienceOf(place, notes.foreignId)?.sales.push({ orderId: id, amount: total, isPaid: false })
  for (const line of lines) {
    const preview = previews(place).find(({ ticket }) => ticket?.goodsId === line.goodsId)
    if (preview) Object.assign(line.notes, { virtualType: TICKET, contentIds: [preview.id] })
  }
})

orderPaid.listen((place, { id, notes }) => {
  const sale = audienceOf(place, notes.foreignId)?.sales.find(({ orderId }) => orderId === id)
  if (sale) sale.isPaid = true
})

/** Nobody needs one for a free live, nor an anchor for their own. */
export const hasTicket = (viewer: Shopper, { id, ticket, anchorId }: Preview) =>
  !ticket ||
  anchorId === viewer.userId ||
  orders(viewer).some(
    (order) =>
      order.buyerId === viewer.userId &&
      order.lines.some(({ notes }) => notes.virtualType === TICKET && notes.contentIds?.includes(id)) &&
      isPaid(viewer, order) &&
      !order.refunded,
  )
