import type { PayRequest, WaysRequest } from '@/areas/pay/types'
import { POST, POST_JSON } from '@/common/ajax/options'
import type { OrderRecord } from '@/common/api/order'
import { isPos } from './rules'

/** How an order that exists is paid: the ways on offer, and the call. A selling pool has its own of both. */
export function payingOf(order: OrderRecord): [WaysRequest, PayRequest] {
  const { order_id, policy_id: policyId, payment_process_type: pt, shop } = order
  const goodsIds = (order.items ?? []).map(({ goods_id }) => goods_id).join(',')
  const transType = isPos(order) ? 'shop_pos' : order.order_type
  const obj = { businessType: 0, goodsIds, transType, shopId: shop?.shop_id }
  if (policyId)
    return [
      { url: '/api/policy/pay', obj: { ...obj, policyId }, pt },
      {
        url: '/api/policy/order/pay',
        data: { policyId, orderId: order_id },
        cfg: POST,
      },
    ]
  return [
    { url: '/api/user/pay', obj, pt },
    { url: '/api/order/pay/new', data: { order_id }, cfg: POST_JSON },
  ]
}
