import type { Flag, Id, Paging } from '..'
import type { StatPeriod, TeamStatistics } from '../dealer'

interface TeamRows {
  /** `type`: the company's `invitor_stat`. Another member's list names them twice. */
  params: Paging & { queryStr?: string; level?: Id; type?: number; user_id?: Id; userId?: Id }
  data: TeamMemberRow[]
}

declare module '..' {
  interface Calls {
    'GET /api/team/homepage': { data: AgentTeamHome }
    /** By which relation the company counts its teams. */
    'GET /api/company/stat_type': { data: { invitor_stat?: Flag; parent_stat?: Flag } }
    /** The direct members and the whole team: 1 and 2 by superior, 3 and 4 by inviter. */
    'GET /api/agent/team/summary': { params: { type: number }; data: TeamSummary }
    'GET /api/agent/team/stat': { params: StatPeriod & { userId?: Id }; data: TeamStatistics }
    /** `time`: the month, as "2026-03". */
    'GET /api/process/rate': { params: { time: string }; data: MonthProgress }
    'GET /api/process/list': { params: { userId?: Id }; data: (MonthProgress & { time: string })[] }

    /** `type` 0: the levels of the team, 1: those of the referrals. */
    'GET /api/team/checklevel': { params: { user_id?: Id; type: number }; data: LevelTab[] }
    'GET /api/agent/team/users': TeamRows
    'GET /api/team/referrer/list': TeamRows
    'GET /api/team/member/detail': { params: { user_id: Id }; data: AgentMemberDetail }
  }
}

export interface AgentTeamHome {
  /** The mentor's. */
  name?: string
  pic?: string
  /** How many wait to join. */
  p_apply?: number
  /** A few of the referrals, and the number of all. */
  recommend?: TeamMemberRow[]
  p_recommend?: number
}

export interface TeamSummary {
  total?: number
  list?: { levelName?: string; percentage?: number; count?: number }[]
}

/** Amounts are in fen. */
export interface MonthProgress {
  /** The target is reached. */
  flag?: Flag
  current?: number
  /** The target. */
  end?: number
}

export interface LevelTab {
  level: Id
  name_level: string
}

export interface TeamMemberRow {
  user_id: Id
  name?: string
  name_level?: string
  pic?: string
  avatar?: string
  join_time?: string
}

/** What a member has bought in the last 7 and 30 days, in fen. */
interface RecentPurchases {
  seven?: number
  thirty?: number
}

export interface AgentMemberDetail extends TeamMemberRow, RecentPurchases {
  level?: number
  phone?: string
  shop_id?: Id
  performance?: RecentPurchases
}
