/*
 * Types the calls by which an agent reviews consumers' applications, registers a consumer directly
 * and reads a ranking of shops by sales. Direct registration takes two calls: the check turns
 * personal details into a `user_id`, which the opening call then requires.
 */
import type { Id, Paging } from '..'
import type { GoodsRecord } from '../goods'

declare module '..' {
  interface Calls {
    /** `num`: the stock that can be used for registering consumers. */
    'GET /api/invite/consumer/apply_list': {
      data: { num?: number; list?: AgentConsumerApplication[] | null }
    }
    'GET /api/invite/consumer/apply_detail': {
      params: { orderId: Id; userId: Id }
      data: AgentConsumerApplication
    }
    /** `state` 1 confirms, 0 rejects. */
    'POST /api/invite/consumer/apply_review': { params: { orderId: Id; userId: Id; state: 0 | 1 } }
    'GET /api/help/open_vip/goods_list': { data: GoodsRecord[] }
    'GET /api/help/open_vip/check': {
      params: { phone: string; name: string; birthday?: string; gender: number }
      /**
       * It may be missing, so test it before opening.
       */
      data: { user_id?: number }
    }
    'POST /api/help/directly/open_vip': { params: { user_id: Id } }
    'GET /api/rank_list/shop_sales/all': { params: Paging; data: RankedShop[] }
  }
}

/**
 * Its `state` isn't the one a review sends: rejecting sends 0, yet a rejected record reads -1, and
 * 0 here still waits.
 */
export interface AgentConsumerApplication {
  userId: number
  orderId: number
  avatar?: string
  nickname?: string
  phone?: string
  tRegistered?: string
  /** 0 waits for the agent, 1 confirmed, -1 rejected. */
  state?: number
}

export interface RankedShop {
  shop_id?: number
  name?: string
  cover?: string
  /** Fen. */
  amt_sales?: number
}
