import { type Area, endpoint, id, Refusal } from '../../endpoint'
import { timeText } from '../../model/clock'
import { findPerson } from '../../people'
import { findOwnOrder } from '../order/roles'

const REFUNDED = 6

export const endpoints: Area = {
  'GET /api/order/getRefundProgress': endpoint({
    params: { orderId: id() },
    answer(call) {
      const { id: orderId, kind, refunded, times, notes } = findOwnOrder(call, call.params.orderId)
      const time = times.cancelled ?? times.failed
      if (!time || !refunded) throw new Refusal(1, '该订单没有退款记录')
      const { avatar, nickname = '系统' } = findPerson(call, notes.cancelledBy)?.info ?? {}
      return {
        ...{ orderId, orderType: kind, amtRefunded: refunded, avatar, nickname },
        reason: times.failed ? '活动未成功，自动退款' : '',
        // The money goes back at the moment of cancelling.
        ...{ state: REFUNDED, cancelTime: timeText(time), actualTime: timeText(time) },
      }
    },
  }),
}
