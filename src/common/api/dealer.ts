import type { Flag, Id, Paging } from '.'

declare module '.' {
  interface Calls {
    'GET /api/agent/detail': { params: { user_id?: Id }; data: AgentRecord | null }
    /** Without `userId`: the user's own team. */
    'GET /api/agent/user/stat': {
      params: Paging & StatPeriod & { userId?: Id }
      data: TeamStatistics
    }
    'GET /api/user/agent/summary': { params: Paging; data: AgentSummary }
  }
}

declare module './home' {
  interface MineConfig {
    warehouse?: {
      /** The buttons of the stock manager. */
      manage?: Partial<Record<`hide${'Record' | 'Inventory' | 'InLib' | 'OutLib'}Btn`, Flag>>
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
      /** Where an applicant follows the company for news of the review: a link, else a picture of its code. */
      officialAccountLink?: string
      officialAccountImg?: string
      showCloudLevel?: number[]
      /** These four: the cloud warehouse's buttons for converting, ordering local stock, picking up, shifting. */
      showChangeSpec?: Flag
      showJHBtn?: Flag
      hideTiHuoBtn?: Flag
      hideYiCangBtn?: Flag
      hasPolicy?: Flag
      /** The team home has no row for those who want to join. */
      hideNewAgent?: Flag
      /** It shows the month's progress: to all, or to these levels. */
      showTeamPerformance?: Flag
      showPerformanceLevels?: number[]
      /** What the wallet calls applying for a recharge. */
      account?: { applyRechargeTxt?: string }
      /** The category tab offers both stock modes. */
      showGoodsNavbar?: Flag
      /** The price list bears the name of the agent who looks at it. */
      showWaterPrint?: Flag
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
  phone?: string
  shop_id?: number
  deposit?: {
    is_need_pay_deposit?: Flag
    /** Fen. */
    pay_deposit_amt?: number
    /** 1: it is paid through the company. */
    pay_way?: number
    account_type?: number
  } | null
}

/** What a dealer has sold and bought this month, in fen. */
export interface AgentSummary {
  shipping_order_amount?: number
  purchase_order_amount?: number
}

/** A pool of stock and funds. Amounts are in fen. */
export interface SellingPolicy {
  policyId: Id
  /** The store fills it from `name` where it is missing. */
  policyName?: string
  name?: string
  policyEnable?: Flag
  /** 0: the pool has no funds account to show. */
  rechargeShow?: Flag
  rechargeEnable?: Flag
  /** 1: it can still be recharged. */
  recharge?: number
  hasStock?: Flag
  isCredit?: Flag
  amtCredit?: number
  amtTotal?: number
  amtAvailable?: number
}

/** The two parts of a period's code, such as "fix" and 1. */
export interface StatPeriod {
  type: string
  day: number
}

/** What a dealer's team did in a period. Amounts are in fen. */
export interface TeamStatistics {
  sale_amt?: number
  order_num?: number
  buyer_num?: number
  new_member_num?: number
  active_member_num?: number
  member_num?: number
  /** What the dealer alone has bought. */
  purchase_amt?: number
}
