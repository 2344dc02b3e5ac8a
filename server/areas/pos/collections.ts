/*
 * Lists the sales whose money a store's staff collected offline, filtered by time, collector and
 * means, and plants samples when an admin place opens. Such a sale is known by `notes.collection`
 * on its order, so the listing goes through the orders and takes the time from each one's payment.
 * The samples are ordered, paid and settled through the model's own calls, at set hours in the
 * past.
 */
import type { OfflineMark } from '@/common/api/pos'
import { type Area, endpoint, id, oneOf, optional, paged, paging, text } from '../../endpoint'
import { OUTSIDE } from '../../model/accounts'
import { sum } from '../../model/amounts'
import { ago, HOUR, timeText } from '../../model/clock'
import { allGoods } from '../../model/goods'
import { orders, paymentOf, placeOrder } from '../../model/orders'
import { pay, settlePart } from '../../model/payments'
import { shops } from '../../model/shops'
import { worldOpened } from '../../model/signal'
import { postStock, shelfOf } from '../../model/stock'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { findWorkplaceFor, guidesOf } from '../store/guides'
import { WALK_IN } from './sales'

const MARKS: OfflineMark[] = ['cash', 'selfWxPay', 'selfAliPay', 'selfPosPay']
/**
 * Oldest first. The position also picks the goods, the cashier and the mark: position 5 takes the
 * sixth goods and `MARKS[1]`, as 5 % 4 is 1.
 */
const HOURS_AGO = [100, 50, 26, 24, 1, 0]

/** Its piece is bought in first, so that the stock on sale stays as it was. */
function plantCollection(place: Place, shopId: number, at: number) {
  const goods = allGoods(place)[at]
  const specId = goods?.specs[0]?.id
  const guides = guidesOf(place, shopId)
  const cashierId = guides[at % guides.length]?.userId
  // A store without guides ends here as well: `at % 0` is NaN, which finds nobody.
  if (!goods?.isOnSale || !specId || !cashierId) return
  postStock(place, { to: shelfOf(place, shopId, goods), specId, count: 1, reason: '采购入库' })
  const order = placeOrder(place, {
    buyerId: WALK_IN,
    shopId,
    payee: OUTSIDE,
    lines: [{ specId, count: 1 }],
    delivery: { way: 'none' },
    notes: { source: 'till', cashierId, collection: { userId: cashierId, mark: MARKS[at % MARKS.length] } },
  })
  const payment = paymentOf(place, order)
  const part = pay(place, payment, { channel: 'offline' })
  if (part) settlePart(place, payment, part, 'paid')
}

worldOpened.listen((place) => {
  if (place.tenant.config.app?.purpose !== 'admin') return
  for (const { shop_id } of shops(place).slice(0, 2))
    for (const [at, hours] of HOURS_AGO.entries())
      ago(place, hours * HOUR, () => plantCollection(place, shop_id, at))
})

/**
 * Times of this fixed width sort as text in the order of time, which the range check and the sort
 * below rely on.
 */
const time = text(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/)

export const endpoints: Area = {
  'POST /api/shop/pos/collection/records': endpoint({
    params: {
      ...paging,
      beginTime: time,
      endTime: time,
      collectUserId: optional(id()),
      offlinePaymentType: optional(oneOf(...MARKS)),
    },
    ignored: ['last_id'],
    answer(call) {
      const { beginTime, endTime, collectUserId, offlinePaymentType } = call.params
      const { shopId } = findWorkplaceFor(call, 'collections')
      const records = orders(call).flatMap((order) => {
        const { collection } = order.notes
        if (!collection || order.shopId !== shopId) return []
        // An unpaid order counts as paid at time 0, so a range that starts later leaves it out.
        const payTime = timeText(paymentOf(call, order).paidTime ?? 0)
        // The end is exclusive: a payment at exactly `endTime` belongs to the next range.
        const isWanted =
          payTime >= beginTime &&
          payTime < endTime &&
          (!collectUserId || collection.userId === collectUserId) &&
          (!offlinePaymentType || collection.mark === offlinePaymentType)
        if (!isWanted) return []
        return {
          orderId: order.id,
          orderNo: order.no,
          payAmt: order.total,
          payTime,
          payerAvatar: findPerson(call, order.buyerId)?.info.avatar,
          collectNickName: findPerson(call, collection.userId)?.info.nickname,
          offlinePaymentType: collection.mark,
        }
      })
      // Newest first; the order id decides between payments of the same second.
      records.sort((a, b) => b.payTime.localeCompare(a.payTime) || b.orderId - a.orderId)
      // Count and sum cover the matches of every page: 12 matches in pages of 10 give a count of
      // 12 beside 10 records.
      const amtTotal = sum(records, ({ payAmt }) => payAmt)
      return { count: records.length, amtTotal, collectRecords: paged(records, call.params).data }
    },
  }),
}
