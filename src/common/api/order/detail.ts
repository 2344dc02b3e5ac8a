import type { Id, Paging } from '..'
import type { OrderRecord } from '.'

declare module '..' {
  interface Calls {
    'GET /api/order/detail': { params: { order_id: Id }; data: OrderRecord }
    'GET /api/policy/order/detail': Calls['GET /api/order/detail']
    'GET /api/vip/vip_team/member_order_detail': {
      params: { order_id: Id; member_user_id: Id }
      data: OrderRecord
    }
    /** The live that a ticket is for. */
    'GET /api/order/preacquaint': { params: { orderId: Id }; data: { preacquaintId?: Id } }
    /** The picture of a code that holds the page's path with these parameters. */
    'POST /api/qrcode/generate': {
      params: { pagePath: string; param: Record<string, Id | undefined> }
      data: { url?: string }
      changes: false
    }

    'GET /api/order/cancel_tips': { params: { orderId: Id }; data: CancelTips }
    /** `sure` 1: the orders that were split off with it go too. */
    'POST /api/order/cancel': { params: { order_id: Id; sure?: 1 } }
    'POST /api/policy/order/cancel': { params: { order_id: Id; sure?: 1; policyId: Id; orderId: Id } }
    /** Releases the security codes that are bound to its shipment. */
    'POST /api/antifake/unbindlogistics': { params: { orderId: Id } }
    'POST /api/order/receive': { params: { order_id: Id } }
    'POST /api/policy/order/receive': { params: { orderId: Id; policyId?: Id } }
    /** Answers with a text for each goods that the superior is short of; then nothing is confirmed. */
    'POST /api/reserve/confirm': { params: { order_id: Id }; data: string[] }
    'POST /api/order/resale': { params: { orderId: Id } }
    'POST /api/order/resale/deliver': { params: { orderId: Id } }
    'POST /api/order/writeOff': { params: { orderId: Id; orderNo: string; code: string } }
    /** `discount`: the fen to take off. */
    'POST /api/order/discount': { params: { orderId: Id; discount: number } }

    'POST /api/order/courier/confirm_delivery': { params: { orderId: Id } }
    'GET /api/worker/courier/list': { params: Paging; data: CourierEntry[] }
    'POST /api/order/assign/courier': { params: { orderId: Id; uId: Id; type: string } }
    'POST /api/order/courier/confirm_delivered': { params: { orderId: Id } }
    'GET /api/order/cancel_deliver_reason/list': { data: DeliveryCancelReason[] }
    'POST /api/order/cancel_delivery': { params: { orderId: Id } & DeliveryCancelReason }
  }
}

/** Of an order that took part in a promotion together with others, which are cancelled with it. */
export interface CancelTips {
  hasRelatedOrder?: boolean
  hasRelatedDeliveredOrder?: boolean
}

export interface CourierEntry {
  name: string
  /** 0 for the delivery service. */
  uId: Id
  /** "dada": the delivery service. */
  type: string
}

interface DeliveryCancelReason {
  cancelReasonId: number
  cancelReason?: string
}
