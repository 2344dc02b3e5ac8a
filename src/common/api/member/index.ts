import type { Id } from '..'

declare module '..' {
  interface Calls {
    'GET /api/vip/index': { data: MemberCentre }
    'GET /api/vip/sale/statistics': { data: Record<ProfitPeriod, SalesFigures> }
    'GET /api/vip/code/get_code': { data: MemberCode }
    'POST /api/vip/auth_sync': { data: null }
    /** Completes the membership upgrade in progress. */
    'POST /api/vip/progress/confirm': { params: { id: Id } }
    'POST /api/user/wxinfo/update': { params: { wx_id: string } }
    'GET /api/integral/get': { data: { points: number } }
    'GET /api/team/superior': { data: Superiors | null }
    'GET /api/team/referrer/search': { params: { phone: string }; data: Recommender }
    'POST /api/team/referrer/bind': { params: { user_id: Id } }
  }
}

/** The code by which a shop recognises a member. */
export interface MemberCode {
  content: string
  /** Pictures, or the texts that the codes hold. */
  barCode?: string
  qrCode?: string
}

/** Amounts are in fen. */
export interface MemberCentre {
  info?: { level_name?: string; vip_level?: number; wx?: string }
  statistic?: {
    amt_daily_profit?: number
    amt_curmonth_profit?: number
    amt_curmonth_sales?: number
    amt_account?: number
    amt_withdraw?: number
  }
  team?: { member_total?: number; member_avatars?: (string | undefined)[] }
}

export type ProfitPeriod = 'today' | 'curr_week' | 'curr_month' | 'all'

/** Amounts are in fen. */
export interface SalesFigures {
  profit: number
  count: number
  amt_total: number
}

/** The people above an agent. */
export interface Superiors {
  superior_name?: string
  superior_phone?: string
  superior_pic?: string
  inviter_name?: string
  referral_user_id?: Id | null
  referral_user_name?: string
}

/** An agent who may have recommended the user. */
export interface Recommender {
  user_id: Id
  name?: string
  avatar?: string
  phone?: string
  level_name?: string
}
