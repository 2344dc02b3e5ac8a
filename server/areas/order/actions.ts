/*
 * Carries an order through the steps that follow its placing: cancelling, confirming, receiving,
 * resale, pick-up by code and discount. The endpoints that change an order get it from
 * findOrderTo, naming the right they need, and then call the order model. Two listeners on
 * timePassed move orders that wait for nobody's call, namely expired resales and pick-ups of cloud
 * stock. Cancelling and confirming touch several records, so they run through atomically after
 * their refusals have been settled.
 */
import { type Area, type Call, endpoint, id, number, oneOf, optional, Refusal, text } from '../../endpoint'
import { atomically } from '../../model/atomically'
import { ago, MINUTE, now } from '../../model/clock'
import {
  canBecome,
  cancelOrder,
  collectByHand,
  completeOrder,
  confirmOrder,
  discountOrder,
  findOrder,
  isPaid,
  type Order,
  orders,
  paymentOf,
  shipOrder,
  supplyLine,
  unpaidTogether,
} from '../../model/orders'
import { askProvider, settlePart, waitingPart } from '../../model/payments'
import { poolOf } from '../../model/pools'
import { timePassed } from '../../model/signal'
import { cloudStock, stockOf } from '../../model/stock'
import { me } from '../../people'
import type { Place } from '../../world'
import { codeOf } from './notes'
import { findOrderTo, isSplit } from './rights'
import { findOwnOrder, type Viewer } from './roles'

const relatedTo = (place: Place, { notes }: Order) =>
  (notes.relatedIds ?? []).map((one) => findOrder(place, one))
/** Who has taken it on ships it, whatever becomes of the order itself. */
const isOnItsWay = ({ state, notes }: Order) =>
  state === 'shipped' || state === 'completed' || !!notes.handedOn

/** Whoever cancels an unpaid order may not know that it has been paid. */
function checkUnpaid(place: Place, order: Order) {
  // The provider is asked about each order that is to be paid together with this one, before
  // isPaid looks. The other way round, a payment not yet reported would be missed and a paid order
  // cancelled as unpaid.
  for (const one of unpaidTogether(place, order)) askProvider(place, paymentOf(place, one))
  if (isPaid(place, order)) throw new Refusal(1, '订单已支付，请刷新后再操作')
}

/**
 * All refusals come before the first change. The related orders are judged as well, since they are
 * cancelled together with this one.
 */
function cancel(call: Call<{ order_id: number; sure?: number }>) {
  const order = findOrderTo(call, 'cancel', call.params.order_id)
  if (order.state === 'unpaid') checkUnpaid(call, order)
  const related = relatedTo(call, order)
  // A related order that somebody has taken on blocks the cancelling too, even if its own state is
  // still an early one.
  if (related.some(isOnItsWay)) throw new Refusal(1, '关联的订单已发货，不能取消')
  // An order that was split takes others with it, so the call must carry sure: 1. For an order
  // that was not split the parameter makes no difference.
  if (isSplit(call, order) && !call.params.sure) throw new Refusal(1, '请确认一并取消拆单的其余订单')
  atomically(call, () => {
    for (const one of [order, ...related]) {
      // Passes over an order that can no longer be cancelled, for instance one cancelled earlier,
      // so that it does not stop the others.
      if (!canBecome(one, 'cancelled')) continue
      cancelOrder(call, one)
      one.notes.cancelledBy = call.userId
    }
  })
}

const receive = (viewer: Viewer, orderId: number) =>
  completeOrder(viewer, findOrderTo(viewer, 'receive', orderId))

/** What a dealer who confirms a "reserve" order shifts out of the own cloud stock. The company has no limit. */
function shiftsOf(superior: Viewer, order: Order) {
  const from = cloudStock(superior.userId, order.poolId)
  // An empty list means that there is nothing to shift, so confirm goes on without looking at any
  // stock. A viewer without an agent record is the company.
  if (order.kind !== 'reserve' || !me(superior).agent) return []
  // Lines that already come out of this stock are left out. The lack is what the stock falls short
  // by: 10 ordered with 7 in stock gives 3, while zero or less means enough.
  return order.lines
    .filter((line) => line.from !== from)
    .map((line) => ({ line, from, lack: line.count - stockOf(superior, from, line.specId) }))
}

/**
 * Returns the shortages as texts, and an empty list when the order has been confirmed. A single
 * short line stops the whole order, and nothing has changed by then.
 */
export function confirm(superior: Viewer, order: Order): string[] {
  const shifts = shiftsOf(superior, order)
  const short = shifts.filter(({ lack }) => lack > 0)
  if (short.length) return short.map(({ line, lack }) => `${line.goodsName} ${line.specName} 缺${lack}件`)
  atomically(superior, () => {
    const payment = paymentOf(superior, order)
    // The part of the payment that still waits to be settled, if there is one. Without it the
    // steps for money are skipped and the goods alone are dealt with.
    const voucher = waitingPart(payment)
    // A dealer has got it in person, and the company on its account.
    if (voucher && me(superior).agent) collectByHand(superior, order)
    if (voucher) settlePart(superior, payment, voucher, 'paid')
    // The lines are moved to the dealer's own stock as their source before the order is confirmed.
    // The stock was checked above, so each line is covered when its shift is made.
    for (const { line, from } of shifts) supplyLine(superior, order, line, { from, reason: '移仓给成员' })
    confirmOrder(superior, order)
  })
  return []
}

/**
 * Ends the resale by confirming the order as an ordinary one. The note is cleared after that, so a
 * confirmation that throws leaves the resale in place.
 */
function keepGoods(place: Place, order: Order) {
  confirmOrder(place, order)
  order.notes.resale = undefined
}

timePassed.listen((place) => {
  for (const order of orders(place)) {
    const { resale } = order.notes
    // The deadline itself counts as passed. Orders that have left the waiting state are let alone,
    // whatever their notes say.
    if (order.state === 'waiting' && resale && now(place) >= resale.shipBy) keepGoods(place, order)
  }
})

/** No screen of the app confirms or ships a pick-up of cloud stock: the company's warehouse does, a step at a time. */
const WAREHOUSE_STEP = 10 * MINUTE

timePassed.listen((place) => {
  const pickUps = orders(place).filter(({ kind }) => kind === 'agent')
  // The two steps stand in the order in which they happen, so one pass can do both. The second
  // looks at the state and time that the first has left behind.
  for (const order of pickUps)
    for (const [state, step] of [
      ['waiting', confirmOrder],
      ['toShip', shipOrder],
    ] as const) {
      // A state that the order has not reached has no time and gives a huge number here, which is
      // harmless because the state is compared as well.
      const overdue = now(place) - (order.times[state] ?? 0) - WAREHOUSE_STEP
      // The step runs as of the moment it was due. An order waiting for 25 minutes is confirmed as
      // of 15 minutes ago; if that brings it to toShip, it is 5 minutes overdue there and is
      // shipped in the same pass.
      if (order.state === state && overdue >= 0) ago(place, overdue, () => step(place, order))
    }
})

export const endpoints: Area = {
  'GET /api/order/cancel_tips': endpoint({
    params: { orderId: id() },
    answer(call) {
      // Reports what cancelling would meet, with the same tests that cancel uses, and changes
      // nothing.
      const related = relatedTo(call, findOwnOrder(call, call.params.orderId))
      return {
        hasRelatedOrder: related.some((one) => canBecome(one, 'cancelled')),
        hasRelatedDeliveredOrder: related.some(isOnItsWay),
      }
    },
  }),
  'POST /api/order/cancel': endpoint({
    params: { order_id: id(), sure: optional(oneOf(1)) },
    answer: cancel,
  }),
  'POST /api/policy/order/cancel': endpoint({
    params: { order_id: id(), sure: optional(oneOf(1)), policyId: id(), orderId: id() },
    answer(call) {
      const { poolId } = findOrderTo(call, 'cancel', call.params.order_id)
      // An order with poolId 0 belongs to no policy and passes with any policyId. After this check
      // cancel looks the order up again and applies all its own rules.
      if (poolId && poolId !== call.params.policyId) throw new Refusal(400, '订单不属于该政策')
      cancel(call)
    },
  }),
  'POST /api/order/receive': endpoint({
    params: { order_id: id() },
    answer: (call) => receive(call, call.params.order_id),
  }),
  'POST /api/policy/order/receive': endpoint({
    params: { orderId: id(), policyId: optional(id()) },
    answer: (call) => receive(call, call.params.orderId),
  }),
  'POST /api/reserve/confirm': endpoint({
    params: { order_id: id() },
    answer(call) {
      const order = findOrderTo(call, 'confirm', call.params.order_id)
      // Having no pool counts as 0, so an order outside the pools is confirmed by a caller who has
      // none, and a pool's order by a caller in that same pool.
      if ((poolOf(call)?.id ?? 0) !== order.poolId) throw new Refusal(400, '订单不属于该政策')
      return confirm(call, order)
    },
  }),
  'POST /api/order/resale': endpoint({
    params: { orderId: id() },
    answer(call) {
      const { resale } = findOrderTo(call, 'resell', call.params.orderId).notes
      // Sets a mark in the order's own notes. Its state does not change here, and an order without
      // a resale is left as it is.
      if (resale) resale.isOffered = true
    },
  }),
  'POST /api/order/resale/deliver': endpoint({
    params: { orderId: id() },
    answer: (call) => keepGoods(call, findOrderTo(call, 'keep', call.params.orderId)),
  }),
  'POST /api/order/writeOff': endpoint({
    params: { orderId: id(), orderNo: text(), code: text() },
    answer(call) {
      const { orderId, orderNo, code } = call.params
      const order = findOrderTo(call, 'writeOff', orderId)
      // Both the number and the code must belong to the order that orderId names. The two mistakes
      // share one message, so the caller does not learn which was wrong.
      if (orderNo !== order.no || code !== codeOf(order)) throw new Refusal(1, '自提码不正确')
      completeOrder(call, order)
    },
  }),
  'POST /api/order/discount': endpoint({
    params: { orderId: id(), discount: number(0) },
    answer(call) {
      const { orderId, discount } = call.params
      discountOrder(call, findOrderTo(call, 'discount', orderId), discount)
    },
  }),
}
