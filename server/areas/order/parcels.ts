import { sum } from '../../model/amounts'
import { operation } from '../../model/atomically'
import { HOUR, now, timeText } from '../../model/clock'
import { type Order, type OrderItem, shipOrder } from '../../model/orders'
import type { Place } from '../../world'
import type { Parcel } from './notes'

export const CARRIERS = Object.entries({
  SF: '顺丰速运',
  ZTO: '中通快递',
  YTO: '圆通速递',
  YD: '韵达快递',
  STO: '申通快递',
  JTSD: '极兔速递',
  JD: '京东物流',
  EMS: '邮政EMS',
}).map(([code, name]) => ({ code, name }))

/** With the waybill that was printed for the order. */
export const usualParcel = ({ id }: Order, time: number, index = 0): Parcel => ({
  no: `SF${1_400_000_000_000 + id * 7919 + index}`,
  carrier: '顺丰速运',
  time,
})

/** The oldest first. An order that was shipped without a word of its parcels went in one. */
export function parcelsOf(order: Order): Parcel[] {
  const { notes, times, delivery } = order
  return (
    notes.parcels ?? (times.shipped && delivery.way === 'express' ? [usualParcel(order, times.shipped)] : [])
  )
}

export const shippedCount = (order: Order, line: OrderItem) =>
  sum(parcelsOf(order), ({ lines }) =>
    lines ? (lines.find(({ lineId }) => lineId === line.id)?.count ?? 0) : line.count,
  )

/** With its first parcel an order is shipped. */
export const sendParcel = operation((place, order: Order, given: Partial<Parcel> = {}) => {
  const before = parcelsOf(order)
  order.notes.parcels = [...before, { ...usualParcel(order, now(place), before.length), ...given }]
  if (order.state !== 'shipped') shipOrder(place, order)
})

/** What the carrier has told so far, the newest first. `state` is its code: 1 on its way, 2 stuck, 3 signed for. */
export function tracesOf(place: Place, order: Order, parcel: Parcel) {
  const city = order.delivery.address?.city ?? ''
  const road: [hours: number, state: number, desc: string][] = [
    [0, 1, `${parcel.carrier}已收取快件`],
    [3, 1, '快件已到达【杭州萧山转运中心】，如有疑问请致电0571-88886666'],
    parcel.isStuck
      ? [9, 2, '因天气原因，快件将延迟送达，请耐心等待']
      : [18, 1, `【${city}】快递员王师傅正在为您派送，电话13757100088`],
  ]
  // The parcels of an after-sale leave when their order has long been completed.
  const { completed: end = 0 } = order.times
  const completed = end >= parcel.time ? end : undefined
  const traces = road
    .map(([hours, state, desc]) => ({ time: parcel.time + hours * HOUR, state, desc }))
    .filter(({ time }) => time <= (completed ?? now(place)))
  if (completed) traces.push({ time: completed, state: 3, desc: '您的快件已签收，感谢使用' })
  return traces.reverse().map((trace) => ({ ...trace, time: timeText(trace.time) }))
}
