import type { Flag, Paging } from '..'
import type { GoodsRecord } from '../goods'
import type { RightsItem } from './settings'

declare module '..' {
  interface Calls {
    'GET /api/vip/vip_team/team_statistics': { data: VipTeamStatistics }
    'GET /api/vip/team/overview': { data: VipTeamOverview }
    'GET /api/vip/team/members': {
      /** `invite_type` 1: invited directly, 2: further down. `vip_level`: levels joined by commas. */
      params: Paging & { invite_type?: 1 | 2; vip_level?: string }
      data: InviteRecord[]
    }
    'GET /api/vip/policyset/vip_exclusive': { data: VipRights }
    'GET /api/vip/examine/notice': { data: { notice?: string } }
    'GET /api/vip/benefit/progress/marketBonus': { data: MarketBonusProgress }
    'GET /api/vip/award/settlement': { params: { type: SettlementPeriod }; data: VipSettlement }
    'GET /api/vip/progress': { data: VipProgress }

    /** `time`: the month, as "202603". */
    'GET /api/agent/award': { params: { time?: string }; data: PartnerAward }
    /** A tab's `param` chooses the list; here it names the `team`. */
    'GET /api/agent/award/sub': {
      params: Paging & { time?: string; team?: 'direct' | 'indirect' }
      data: PartnerAwardRow[]
    }
  }
}

export interface MemberContact {
  avatar?: string
  name?: string
  phone?: string
  wx?: string
}

export interface VipTeamStatistics {
  inviter_avatar?: string
  inviter_name?: string
  inviter_phone?: string
  /** The inviter's WeChat id comes under one of these two names. */
  inviter_wx?: string
  wx?: string
}

export interface LevelCount {
  level: number
  name?: string
  num?: number
}

export interface VipTeamOverview {
  overview?: {
    /** Those who joined today. */
    add_member_statistics?: LevelCount[]
    week_add_member_statistics?: LevelCount[]
    month_add_member_statistics?: LevelCount[]
    member_statistics?: LevelCount[]
    n_members?: number
    /** Those who joined in the present period. */
    n_members_period?: number
  }
  master?: MemberContact
  user?: MemberContact
}

export interface InviteRecord {
  avatar?: string
  name?: string
  level_name?: string
  invite_day?: string
}

export interface VipRights {
  policy_list?: RightsItem[]
  /** The gift packages: who buys one becomes a member. */
  goods_list?: GoodsRecord[]
}

/** Its figures are shown as they come. */
export interface MarketBonusProgress {
  /** The highest target is reached. */
  upperLimit?: Flag
  target?: number | string
  diff?: number | string
}

export type SettlementPeriod = 'today' | 'week' | 'month' | 'all'

/** Amounts are in fen. `status` 0: it has no target, 1: the target is missed, 2: it is met. */
export interface VipSettlement {
  details?: { award_name: string; amt_award?: number; status: number }[]
  summaries?: { name: string; value?: number; status: number }[]
  tips?: string
}

/** Its figures are shown as they come. */
interface VipProgress {
  current?: number
  /** By ascending `expected`, the figure at which each is reached. */
  levels?: { level?: number; name?: string; expected: number }[]
}

/** Its figures, and those of its rows, are shown as they come. */
interface PartnerAward {
  award?: string
  notice?: string
  fields?: { name: string; value?: number | string; tips?: string }[]
  text?: string
  /** `param`: the query that chooses the tab's list. */
  tabs?: { name: string; param?: string; total?: number | string }[]
}

export interface PartnerAwardRow {
  avatar?: string
  nickname?: string
  level_name?: string
  phone?: string
  amt_award?: number | string
  recent_sales?: number | string
}
