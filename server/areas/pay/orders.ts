import type { PayAnswer, PayParams, UnionPayRecord } from '@/common/api/pay'
import { type Area, type Call, endpoint, id, Refusal } from '../../endpoint'
import { userAccount } from '../../model/accounts'
import { sum } from '../../model/amounts'
import {
  collectByHand,
  isPaid,
  type Order,
  ordersOfPayment,
  paidPartsOf,
  payApart,
  paymentOf,
} from '../../model/orders'
import {
  askProvider,
  type PaymentPart,
  type Share,
  settlePart,
  waitingPart,
  withdrawAttempt,
} from '../../model/payments'
import type { Place } from '../../world'
import { isTillSale } from '../order/notes'
import { findOwnOrder, isSeller } from '../order/roles'
import { charge, payParams, payStateOf, toPayAnswer } from './charge'
import { orderWays, type Payer, processTypeOf, tillWays, toEntry } from './ways'

export { payParams }

/** Under a pool the app shares out only the goods: the freight has an account of its own. */
function freightShare(place: Place, { poolId, buyerId, paymentId }: Order): Share | undefined {
  if (!poolId) return undefined
  const amount = sum(ordersOfPayment(place, paymentId), ({ freight }) => freight)
  return { channel: 'balance', account: userAccount(buyerId, 'freight'), amount }
}

/**
 * Pays an order as the call's `payParams` say. It refuses a wrong password or too small a balance: an endpoint
 * that places the order too joins both with `atomically`.
 */
export function payOrder(call: Call<PayParams>, order: Order): PayAnswer {
  const payment = paymentOf(call, order)
  const isAtTill = isTillSale(order)
  const lines = ordersOfPayment(call, payment.id).flatMap((one) => one.lines)
  const goodsIds = lines.map(({ goodsId }) => goodsId)
  const ways = isAtTill ? tillWays(call) : orderWays(call, order.poolId, { goodsIds, shopId: order.shopId })
  charge(call, payment, ways, call.params, freightShare(call, order))
  const part = waitingPart(payment)
  // The seller who has taken the money is the staff who confirm it.
  if (isAtTill && isSeller(call, order) && part?.channel === 'offline') {
    collectByHand(call, order)
    settlePart(call, payment, part, 'paid')
    order.notes.collection = { userId: call.userId, mark: call.params.payment_detail }
  }
  return { order_id: order.id, ...toPayAnswer(call, payment) }
}

const codesOf = ({ way, channel }: PaymentPart) => ({
  payment: way?.payment ?? channel,
  paymentDetail: way?.detail ?? channel,
  paymentProcessType: processTypeOf(channel),
})

const restOf = (place: Place, order: Order) =>
  order.total - sum(paidPartsOf(place, order), ({ amount }) => amount)

/** The paid parts, and the last attempt at the rest. */
function currentParts(place: Place, order: Order): PaymentPart[] {
  const payment = paymentOf(place, order)
  const attempt = payment.state !== 'paid' && payment.parts.findLast(({ state }) => state !== 'paid')
  return [...paidPartsOf(place, order), ...(attempt ? [{ ...attempt, amount: restOf(place, order) }] : [])]
}

/** What an order's record tells of its payment. */
export function payFieldsOf(place: Place, order: Order) {
  const parts = currentParts(place, order)
  const last = parts.at(-1)
  const codes = last && codesOf(last)
  return {
    pay_state: payStateOf(paymentOf(place, order)),
    payment: parts.length > 1 ? 'unionPay' : codes?.payment,
    payment_detail: parts.length > 1 ? 'unionPay' : codes?.paymentDetail,
    // Until it is paid, the payment sheet finds the way by this.
    payment_process_type: isPaid(place, order) ? last?.channel : codes?.paymentProcessType,
  }
}

const SHARE_STATES = { waiting: 0, paid: 1, failed: 2, cancelled: 2 }

function toShareRecord(payer: Payer, order: Order, part: PaymentPart): UnionPayRecord {
  const codes = codesOf(part)
  const way = orderWays(payer, order.poolId).find(({ detail }) => detail === codes.paymentDetail)
  const { name = '其他方式', amtAvailable, bindCardInfo } = way ? toEntry(payer, way) : {}
  return {
    name,
    ...codes,
    amtAvailable,
    bindCardInfo,
    amtPaid: part.amount,
    payState: SHARE_STATES[part.state],
  }
}

/** Pays an order that was placed earlier: that one alone. */
function payLater(call: Call<PayParams>, order: Order): PayAnswer {
  askProvider(call, paymentOf(call, order))
  payApart(call, order)
  return payOrder(call, order)
}

export const endpoints: Area = {
  'POST /api/order/pay/new': endpoint({
    params: { ...payParams, order_id: id() },
    answer: (call) => payLater(call, findOwnOrder(call, call.params.order_id)),
  }),
  'POST /api/policy/order/pay': endpoint({
    params: { ...payParams, policyId: id(), orderId: id() },
    answer(call) {
      const order = findOwnOrder(call, call.params.orderId)
      if (order.poolId !== call.params.policyId) throw new Refusal(400, '订单不属于该政策')
      return payLater(call, order)
    },
  }),
  'POST /api/order/pay/cancel': endpoint({
    params: { order_id: id() },
    answer(call) {
      const payment = askProvider(call, paymentOf(call, findOwnOrder(call, call.params.order_id)))
      if (payment.state === 'paid') throw new Refusal(1, '订单已支付')
      // Money that has gone offline can't be called back.
      if (waitingPart(payment)?.channel !== 'offline') withdrawAttempt(payment)
    },
  }),
  'POST /api/order/pay/state': endpoint({
    params: { order_id: id() },
    answer(call) {
      askProvider(call, paymentOf(call, findOwnOrder(call, call.params.order_id)))
    },
  }),
  'GET /api/order/unionPay/state': endpoint({
    params: { orderId: id() },
    answer(call) {
      const order = findOwnOrder(call, call.params.orderId)
      return {
        amount: restOf(call, order),
        unionPayResults: currentParts(call, order).map((part) => toShareRecord(call, order, part)),
      }
    },
  }),
}
