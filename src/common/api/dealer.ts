import type { Flag } from '.'

declare module '.' {
  interface Calls {
    'GET /api/agent/detail': { data: AgentRecord | null }
    'GET /api/policy/bank/allaccount': {
      data: { policyList?: SellingPolicy[] | null; amtAvailable?: number | null; amtTotal?: number | null }
    }
  }
}

declare module './home' {
  interface MineConfig {
    warehouse?: {
      jinhuo?: string
      dinghuo?: string
      yicang?: string
      tihuo?: string
      inviteBg?: string
      level?: unknown[]
      remark?: string
      showBtn?: Flag
      /** Dealers can invite others. */
      showInvite?: Flag
      showCloudLevel?: number[]
      hasPolicy?: Flag
      /** Orders offer no call to the superior or the member: to nobody, or not to these levels. */
      hideOrderLink?: Flag
      hideOrderLinkLevel?: number[]
    }
  }
}

/** The user's standing as a dealer. */
export interface AgentRecord {
  /** 0 until the first stock purchase is paid. */
  activated?: number
  level?: number
  level_name?: string
  name?: string
  shop_id?: number
  deposit?: unknown
}

/** A pool of stock and funds. Amounts are in fen. */
export interface SellingPolicy {
  policyId: number
  policyName?: string
  policyEnable?: Flag
  /** 0: the pool has no funds account to show. */
  rechargeShow?: number
  rechargeEnable?: Flag
  /** 1: it can still be recharged. */
  recharge?: number
  hasStock?: Flag
  isCredit?: Flag
  amtCredit?: number
  amtTotal?: number
  amtAvailable?: number
}

/** What a dealer's team did in a period. Amounts are in fen. */
export interface TeamStatistics {
  sale_amt?: number
  order_num?: number
  buyer_num?: number
  new_member_num?: number
  active_member_num?: number
  member_num?: number
}
