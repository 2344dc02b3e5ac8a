import { type Area, endpoint, id, Refusal } from '../../endpoint'
import { MINUTE, now, timeText } from '../../model/clock'
import { paymentOf } from '../../model/orders'
import { CHANNELS } from '../../model/payments'
import { findPerson } from '../../people'
import { findOwnOrder } from '../order/roles'

const UNDER_WAY = 5
const REFUNDED = 6

/** An account has its money back at once; WeChat, Alipay and the bank take a while. */
const OUTSIDE_TAKES = 30 * MINUTE

export const endpoints: Area = {
  'GET /api/order/getRefundProgress': endpoint({
    params: { orderId: id() },
    answer(call) {
      const order = findOwnOrder(call, call.params.orderId)
      const { id: orderId, kind, refunded, times, notes } = order
      const time = times.cancelled ?? times.failed
      if (!time || !refunded) throw new Refusal(1, '该订单没有退款记录')
      const { avatar, nickname = '系统' } = findPerson(call, notes.cancelledBy)?.info ?? {}
      const isOutside = paymentOf(call, order).parts.some(
        (part) => part.refunded && CHANNELS[part.channel] !== 'account',
      )
      const arrival = isOutside ? time + OUTSIDE_TAKES : time
      return {
        ...{ orderId, orderType: kind, amtRefunded: refunded, avatar, nickname },
        reason: times.failed ? '活动未成功，自动退款' : '',
        state: now(call) < arrival ? UNDER_WAY : REFUNDED,
        ...{ cancelTime: timeText(time), actualTime: timeText(arrival) },
      }
    },
  }),
}
