/*
 * Serves the record of an order to its owner, or to somebody whose team the buyer is in, and tells
 * which contents a paid order opens. The own-order endpoints go through ownRecord, so they give
 * the same record and the same refusals. The file also draws a code that leads to a page of the
 * app.
 */
import { type Area, endpoint, id, json, Refusal, text } from '../../endpoint'
import { findOrder, isPaid } from '../../model/orders'
import { originOf } from '../../origin'
import { drawCode } from '../../qrCode'
import { toOrderRecord } from './record'
import { findOwnOrder, isInTeam, type Viewer } from './roles'

/** What a paid order of the viewer's opens: its courses (2), or its lives (4). */
export function contentIdsOf(viewer: Viewer, orderId: number, virtualType: number): number[] {
  const order = findOwnOrder(viewer, orderId)
  // An unpaid or refunded order opens nothing, which is an empty list and not a refusal.
  if (!isPaid(viewer, order) || order.refunded) return []
  // A line of another type, or one without contents, adds an empty list. Lines with type 2 and
  // [5], and type 4 and [9], give [9] when 4 is asked for.
  return order.lines.flatMap(({ notes }) => (notes.virtualType === virtualType && notes.contentIds) || [])
}

const ownRecord = (viewer: Viewer, orderId: number) => toOrderRecord(viewer, findOwnOrder(viewer, orderId))

export const endpoints: Area = {
  'GET /api/order/detail': endpoint({
    params: { order_id: id() },
    answer: (call) => ownRecord(call, call.params.order_id),
  }),
  'GET /api/policy/order/detail': endpoint({
    params: { order_id: id() },
    answer: (call) => ownRecord(call, call.params.order_id),
  }),
  'GET /api/vip/vip_team/member_order_detail': endpoint({
    params: { order_id: id(), member_user_id: id() },
    answer(call) {
      const order = findOrder(call, call.params.order_id)
      // The order must be the named member's, and that member must be in the caller's team. Both
      // failures answer as if there were no such order, so its existence is not given away.
      if (order.buyerId !== call.params.member_user_id || !isInTeam(call, order.buyerId))
        throw new Refusal(404, '订单不存在')
      return toOrderRecord(call, order)
    },
  }),
  'GET /api/order/preacquaint': endpoint({
    params: { orderId: id() },
    // Gives the first life of the order, or undefined if it opens none.
    answer: (call) => ({ preacquaintId: contentIdsOf(call, call.params.orderId, 4)[0] }),
  }),
  'POST /api/qrcode/generate': endpoint({
    params: { pagePath: text(/^#?\/pages/), param: json<Record<string, string>>() },
    answer({ params, headers }) {
      // The path may start with #, as in "#/pages/x", and the parameters follow it after a
      // question mark. URLSearchParams escapes their values.
      const address = `${originOf(headers)}/${params.pagePath}?${new URLSearchParams(params.param)}`
      return { url: drawCode(address) }
    },
  }),
}
