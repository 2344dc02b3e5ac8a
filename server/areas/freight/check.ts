/*
 * Compares, day by day, the freight that buyers paid a shop with what the carrier charges for the
 * same parcels. The amounts are worked out from the orders on each call; the confirmations are the
 * one thing stored here. All three endpoints start from parcelsByDay, so they agree on which days
 * and parcels count.
 */
import type { FeeCheckDay } from '@/common/api/freight/check'
import { type Area, endpoint, optional, paged, paging, Refusal, text } from '../../endpoint'
import { sum } from '../../model/amounts'
import { dayText, now, timeText } from '../../model/clock'
import { type Order, orders } from '../../model/orders'
import type { Shopper } from '../../model/purchases'
import { memory } from '../../world'
import { workingShop } from '../shelf/records'

/** The days that are confirmed, as "shop day". */
const settled = memory(() => new Set<string>())

/** What the carrier charges for a parcel, by its pieces. */
const carrierFee = ({ lines }: Order) => 300 + 150 * sum(lines, ({ count }) => count)

/** The parcels that the user's shop has sent before today, by day; the newest day first. */
function parcelsByDay(call: Shopper): Map<string, Order[]> {
  const { shop_id } = workingShop(call)
  // An order not yet shipped takes today as its day, so the filter for days before today drops it.
  const dayOf = ({ times }: Order) => dayText(times.shipped ?? now(call))
  const sent = orders(call)
    .filter(({ shopId, delivery }) => shopId === shop_id && delivery.way !== 'none' && delivery.address)
    .filter((order) => dayOf(order) < dayText(now(call)))
  // The sort is on texts, so it relies on dayText giving texts that sort by date. The Map keeps
  // this order, and the list endpoint answers in it.
  const days = [...new Set(sent.map(dayOf))].sort().reverse()
  return new Map(days.map((day) => [day, sent.filter((order) => dayOf(order) === day)]))
}

/**
 * The set is shared by the shops of a place, so the shop id in the key keeps one shop's
 * confirmation from settling another's day.
 */
const keyOf = (call: Shopper, date: string) => `${workingShop(call).shop_id} ${date}`

function toDay(call: Shopper, date: string, parcels: Order[]): FeeCheckDay {
  const paidFee = sum(parcels, ({ freight }) => freight)
  const actualFee = sum(parcels, carrierFee)
  // A tie counts as PAY. A parcel of 2 pieces costs 300 + 150 * 2 = 600: with 600 paid the day is
  // TO_PAY, with 1000 paid it is TO_REFUND.
  const way = actualFee >= paidFee ? 'PAY' : 'REFUND'
  const state = settled(call).has(keyOf(call, date)) ? (`${way}_COMPLETED` as const) : (`TO_${way}` as const)
  return { date, state, paidFee, actualFee, orderNum: parcels.length }
}

export const endpoints: Area = {
  'GET /api/logistics_fee/verification/list': endpoint({
    answer: (call) => [...parcelsByDay(call)].map(([date, parcels]) => toDay(call, date, parcels)),
  }),
  'POST /api/logistics_fee/verification/confirm': endpoint({
    params: { date: text() },
    answer(call) {
      const { date } = call.params
      // The date arrives as free text, so this lookup also turns away today, later days and days
      // without parcels.
      if (!parcelsByDay(call).has(date)) throw new Refusal(404, '当日没有待核对的运费')
      if (settled(call).has(keyOf(call, date))) throw new Refusal(1, '当日运费已核对')
      settled(call).add(keyOf(call, date))
    },
  }),
  'GET /api/logistics_fee/verification/detail': endpoint({
    params: { ...paging, date: text(), selectKey: optional(text()) },
    answer(call) {
      const { date, selectKey = '' } = call.params
      // A day without parcels gives an empty page here, not a refusal as in confirm.
      const rows = (parcelsByDay(call).get(date) ?? []).map((order) => ({
        orderNo: order.no,
        receiver: order.delivery.address?.name,
        createTime: timeText(order.placedTime),
        paidFee: order.freight,
        actualFee: carrierFee(order),
      }))
      return paged(
        rows.filter(({ orderNo, receiver = '' }) => `${orderNo} ${receiver}`.includes(selectKey)),
        call.params,
      )
    },
  }),
}
