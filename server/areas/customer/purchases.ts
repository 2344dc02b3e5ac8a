import { ago, DAY, dayText, now } from '../../model/clock'
import type { Customer } from '../../model/customers'
import { allGoods } from '../../model/goods'
import { completeOrder, isPaid, orders, paymentOf, placeOrder, shipOrder, takings } from '../../model/orders'
import { pay, settlePart } from '../../model/payments'
import { worldOpened } from '../../model/signal'
import { postStock, shopStock } from '../../model/stock'
import type { Place } from '../../world'
import { isSeller } from '../order/roles'

/** The newest first. Of their own customer a seller sees what they sold; of the company's, all. */
export const ordersOf = (place: Place, { userId, sellerId, belongType }: Customer) =>
  orders(place)
    .filter(
      (order) =>
        order.buyerId === userId && (belongType === 2 || isSeller({ ...place, userId: sellerId }, order)),
    )
    .sort((a, b) => b.placedTime - a.placedTime)

/** Counts the paid orders up to yesterday. */
export function purchasesOf(place: Place, customer: Customer) {
  const today = dayText(now(place))
  const paid = ordersOf(place, customer).filter(
    (order) => isPaid(place, order) && order.refunded < order.total && dayText(order.placedTime) < today,
  )
  const amount = takings(paid)
  return { lastTime: paid[0]?.placedTime, count: paid.length, amount }
}

/** The buyer's last digit, and the order's age in days. */
const SOLD_BY_STAFF = [
  [6, 3],
  [6, 11],
  [6, 19],
  [7, 14],
] as const

// The admin company's main user has no shop: these orders of the head shop are in their care.
worldOpened.listen((place: Place) => {
  const { companyId, config, people } = place.tenant
  if (config.app?.purpose !== 'admin') return
  for (const [at, [digit, days]] of SOLD_BY_STAFF.entries())
    ago(place, days * DAY, () => {
      const goods = allGoods(place)[at]
      const line = { specId: goods?.specs[0]?.id ?? 0, count: 1 + (at % 2) }
      postStock(place, { to: shopStock(goods?.shopId ?? 0), ...line, reason: '采购入库' })
      const order = placeOrder(place, {
        buyerId: companyId + digit,
        lines: [line],
        notes: { superiorId: companyId + 1 },
        delivery: { way: 'express', address: people[0]?.addresses[1] },
      })
      const payment = paymentOf(place, order)
      const part = pay(place, payment, { channel: 'wxpay' })
      if (part) settlePart(place, payment, part, 'paid')
      shipOrder(place, order)
      completeOrder(place, order)
    })
})
