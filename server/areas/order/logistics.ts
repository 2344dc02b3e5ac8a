import { type Area, endpoint, id, optional, Refusal, text } from '../../endpoint'
import { timeText } from '../../model/clock'
import { type Order, orders } from '../../model/orders'
import { toBriefLine } from './lines'
import type { Parcel } from './notes'
import { parcelsOf, tracesOf } from './parcels'
import { findOwnOrder, isParty, type Viewer } from './roles'

const track = (viewer: Viewer, order: Order, parcel: Parcel) => ({
  name: parcel.carrier,
  no: parcel.no,
  list: tracesOf(viewer, order, parcel).map(({ desc, time }) => ({ desc, time })),
})

function trackAfterSale(viewer: Viewer, id: number) {
  const order = orders(viewer).find(({ notes }) => notes.afterSaleParcels?.[id])
  if (!order || !isParty(viewer, order)) throw new Refusal(404, '售后单不存在')
  return (order.notes.afterSaleParcels?.[id] ?? []).map((parcel) => track(viewer, order, parcel))
}

const goodsIn = (order: Order, { lines }: Parcel) =>
  order.lines.flatMap((line) => {
    const count = lines ? lines.find(({ lineId }) => lineId === line.id)?.count : line.count
    return count ? toBriefLine(line, count) : []
  })

export const endpoints: Area = {
  'GET /api/order/logistics/list': endpoint({
    params: { order_id: optional(id()), service_id: optional(id()), no: optional(text()) },
    answer(call) {
      const { order_id, service_id, no } = call.params
      if (service_id) return trackAfterSale(call, service_id)
      if (!order_id && !no) throw new Refusal(400, '参数错误')
      const own = order_id ? [findOwnOrder(call, order_id)] : orders(call).filter((one) => isParty(call, one))
      const found = own.flatMap((order) => parcelsOf(order).map((parcel) => track(call, order, parcel)))
      // An order that was handed on shares its parcel with the one that shipped it.
      return no ? found.filter((parcel) => parcel.no === no).slice(0, 1) : found
    },
  }),
  'GET /api/multiple/delivery/record': endpoint({
    params: { orderId: id() },
    answer(call) {
      const order = findOwnOrder(call, call.params.orderId)
      return parcelsOf(order).map((parcel) => ({
        name: parcel.carrier,
        no: parcel.no,
        time: timeText(parcel.time),
        goods: goodsIn(order, parcel),
      }))
    },
  }),
}
