/*
 * Tells how far the refund of a cancelled, failed or expired order has come. refundOf derives this
 * from the order's times and its payment, unless an ending has been recorded for the order, which
 * then takes precedence. The errands let a provider record such an ending, and the endpoint reads
 * the result for the order's owner.
 */
import { type Area, endpoint, id, Refusal } from '../../endpoint'
import { companyAccount, OUTSIDE, postMoney } from '../../model/accounts'
import { yuanText } from '../../model/amounts'
import { MINUTE, now, timeText } from '../../model/clock'
import { isPaidBackInside, type Order, orders, paymentOf } from '../../model/orders'
import { CHANNELS } from '../../model/payments'
import { findPerson } from '../../people'
import { errandsWanted } from '../../providers'
import { memory, type Place } from '../../world'
import { findOwnOrder } from '../order/roles'

const STATES = { failed: 0, underWay: 5, refunded: 6 } as const

/** An account has its money back at once; WeChat, Alipay and the bank take a while. */
const OUTSIDE_TAKES = 30 * MINUTE

/** By order: how and when the provider has ended a refund. One that nobody ends arrives by itself. */
const endings = memory(() => new Map<number, { state: 'failed' | 'refunded'; time: number }>())

function refundOf(place: Place, order: Order) {
  // The first of these times that is set counts as the start. Without one, or with nothing
  // refunded, there is no refund to tell of.
  const begun = order.times.cancelled ?? order.times.failed ?? order.times.expired
  if (!begun || !order.refunded) return undefined
  const { parts, paidTime = 0 } = paymentOf(place, order)
  // Stays undefined if the money goes back to an account, and then the refund is over the moment
  // it begins.
  const outside = parts.find(
    (part) => part.refunded && CHANNELS[part.channel].endedBy !== 'account' && !isPaidBackInside(order),
  )
  // The payer's money may have come after the order's end.
  const time = outside ? Math.max(begun, paidTime) + OUTSIDE_TAKES : begun
  // An order ended at 12:00 whose payment came at 12:10 is under way until 12:40.
  const state = now(place) < time ? ('underWay' as const) : ('refunded' as const)
  // Spread last, so that a recorded ending replaces both the derived state and its time.
  return { begun, outside, ...(endings(place).get(order.id) ?? { state, time }) }
}

// What a provider couldn't pay back lies with the company, until its staff send it again.
errandsWanted.listen((place, errands) => {
  for (const order of orders(place)) {
    const refund = refundOf(place, order)
    if (!refund?.outside || refund.state === 'refunded') continue
    const { id, refunded: amount } = refund.outside
    // Fixed when the errand is listed: a failed refund can only be sent again, not fail twice in a
    // row.
    const hasFailed = refund.state === 'failed'
    errands.push({
      id,
      title: `原路退款 · ${order.no} ${yuanText(amount)}`,
      orderIds: [],
      choices: hasFailed ? { refunded: '重新退款' } : { refunded: '退款到账', failed: '退款失败' },
      end(outcome) {
        const state = outcome === 'failed' ? 'failed' : 'refunded'
        // A failure brings the amount in from outside to the company, and sending it again takes
        // the same amount out, so the two postings cancel out. A refund that arrives at the first
        // try posts nothing here.
        if (state === 'failed')
          postMoney(place, { from: OUTSIDE, to: companyAccount(), amount, reason: '退款失败' })
        if (hasFailed) postMoney(place, { from: companyAccount(), to: OUTSIDE, amount, reason: '重新退款' })
        endings(place).set(order.id, { state, time: now(place) })
      },
    })
  }
})

export const endpoints: Area = {
  'GET /api/order/getRefundProgress': endpoint({
    params: { orderId: id() },
    answer(call) {
      const order = findOwnOrder(call, call.params.orderId)
      const { id: orderId, kind, refunded, times, notes } = order
      const refund = refundOf(call, order)
      if (!refund) throw new Refusal(1, '该订单没有退款记录')
      const { avatar, nickname = '系统' } = findPerson(call, notes.cancelledBy)?.info ?? {}
      // While the refund is under way, actualTime is the time at which it is expected.
      return {
        orderId,
        orderType: kind,
        amtRefunded: refunded,
        avatar,
        nickname,
        reason: times.failed ? '参与失败，自动退款' : '',
        state: STATES[refund.state],
        cancelTime: timeText(refund.begun),
        actualTime: timeText(refund.time),
      }
    },
  }),
}
