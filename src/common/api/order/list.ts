import type { Id, Paging, PathOf } from '..'
import type { OrderRecord } from '.'

interface OrderList {
  params: Paging & OrderFilter
  data: OrderRecord[]
}

interface OrderLists {
  /** The user's own orders; those in groups with resale; those of them that were drawn. */
  'GET /api/order/list': OrderList
  'GET /api/over/order/group/list': OrderList
  'GET /api/order/resale/list': OrderList
  /** Of those whom the user has invited. */
  'GET /api/vip/team/orders': OrderList
  /** What the user's shop has sold; what it delivers itself. */
  'GET /api/agent/order/list': OrderList
  'GET /api/order/deliver/list': OrderList
  /** What a dealer's members have ordered; what the dealer has passed on to the superior. */
  'GET /api/reserve/list': OrderList
  'GET /api/order/transfer/list': OrderList

  'GET /api/policy/order/list': OrderList
  'GET /api/policy/order/reserve/list': OrderList
  'GET /api/policy/order/transfer/list': OrderList
}

declare module '..' {
  interface Calls extends OrderLists {}
}

export type OrderListPath = PathOf<keyof OrderLists>

/** Each list knows some of these. */
export interface OrderFilter {
  /** Not the order's type, but how far it has come: "all", "to_pay" and so on. */
  order_type?: string
  orderType?: string
  /** A part of the order's number, the receiver's phone or a goods' name. */
  query_str?: string
  queryStr?: string
  /** None: all pools. */
  policyId?: Id
  market_type?: 'group' | 'crowd'
  /** 0 under way, 1 succeeded, -1 failed. */
  market_state?: number
  groupState?: string
  resaleState?: string
  /** Only sales at a till, by their `pay_state`. */
  type?: 'shop_pos'
  pay_state?: string
  query_team?: boolean
  app_type?: 'agent'
}
