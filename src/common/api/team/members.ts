import type { Flag, Id, Paging } from '..'
import type { ProfitPeriod, SalesFigures } from '../member'
import type { MemberContact } from '../member/home'
import type { OrderRecord } from '../order'

declare module '..' {
  interface Calls {
    'GET /api/vip/team/member': { params: { member_user_id: Id }; data: TeamMemberDetail }
    'GET /api/vip/team/member/orders': { params: Paging & { member_user_id: Id }; data: OrderRecord[] }
    /** Here and below, without `user_id`: the user's own team. */
    'GET /api/vip/team/sales_award': { params: { user_id?: Id }; data: TeamFigures }
    'GET /api/vip/team/under_members/board': {
      params: { user_id?: Id }
      data: Record<ProfitPeriod, TeamFigures>
    }
    /** The levels in a tab. `list_type` is the tab's index. */
    'GET /api/vip/team/directlyNumberList': {
      params: { list_type: number; user_id?: Id; operator_flag?: boolean }
      data: TeamLevel[]
    }

    /** The lists that a tab can name. */
    'GET /api/vip/team/under_members': { params: TeamQuery; data: TeamAnswer }
    'GET /api/vip/team/referr_members': { params: TeamQuery; data: TeamRow[] }
    'GET /api/vip/team/level_summary': { params: TeamQuery; data: TeamRow[] }

    /** The orders whose earnings aren't credited yet. */
    'GET /api/vip/vip_team/unarrived_orderlist_query': { params: Paging; data: OrderRecord[] }
    /** The parts that are empty don't count. */
    'GET /api/vip/award/statistics': {
      params: { year?: Id; month?: Id; day?: Id }
      data: { sale_achie?: SalesFigures }
    }
  }
}

declare module '../member/home' {
  interface VipTeamStatistics {
    rank_list?: TeamRank[]
  }
}

declare module '../member/settings' {
  interface MemberSettings {
    team?: {
      /** A text is a tab's title. */
      tab?: (string | Partial<TeamTabEntry>)[]
      /** On another member's page. */
      otherTab?: (string | Partial<TeamTabEntry>)[]
      hideTab?: Flag
      /** Also the company's own tabs can be filtered by level. */
      showLevel?: Flag
      /** No currency sign before a row's amount. */
      hideSign?: Flag
    }
    teamDataTab?: AccountCell[]
    teamMoreText?: string
    /** Inviter, WeChat id and phone: "Team" on one's own team page, "Other" on another member's. */
    hideTeamInvitor?: Flag
    hideOtherInvitor?: Flag
    showTeamPhone?: Flag
    showOtherPhone?: Flag
    /** Another member's page shows figures by period in place of its lists. */
    hideOtherTeamMember?: Flag
    hideOtherTeamData?: Flag
    /** Only a row with `see_under` opens its team. */
    hideTeamSeeMore?: Flag
    /** A row's head opens the team, not the member's orders. */
    hideTeamOrder?: Flag
    hidePurchasedOrder?: Flag
    hidePurchasedAmount?: Flag
    /** Rows count group purchases in place of orders. */
    showTeamGroupNum?: Flag
  }
}

export interface TeamTabEntry {
  title: string
  url: string
  /** 0 members, 1 recommended members, 2 a row a level; 3 and 4 are like 0 and 1, with figures. */
  list_type: number
  /** Goes with the list's request. */
  param?: Record<string, string | number | boolean | undefined>
  /** The dotted path from the answer's data to the rows. */
  transformData?: string
}

interface TeamQuery extends Paging {
  user_id?: Id
  query_str?: string
  vip_level?: Id
  /** 1: invited directly, 2: further down. */
  invite_type?: Id
  /** 1: members, 0: those who aren't yet. */
  member?: Flag
}

/** Amounts are in fen. */
export interface TeamFigures {
  n_members?: number
  amt_award?: number
  amt_sales?: number
}

/** A member, or a level with the figures of its members. Amounts are in fen. */
export interface TeamRow extends MemberContact, TeamFigures {
  user_id?: Id
  level?: number
  level_name?: string
  invite_type?: number
  invite_day?: string
  order_num?: number | null
  over_group_num?: number
  amt_total?: number
  order_count?: number
  amt_total_sales?: number
  see_under?: Flag
}

export interface TeamAnswer {
  members?: TeamRow[]
  invite_type_count?: { direct_invitation?: number; indirect_invitation?: number }
  mine?: TeamFigures
}

export interface TeamLevel {
  level_name?: string
  num?: number
  /** None: all levels. */
  vip_level?: Id | null
  /** The kind of operator, in a tab with `operator_flag`. */
  type?: Id | null
}

/** Who has brought the team's leader the most, in fen. */
export interface TeamRank {
  avatar?: string
  name?: string
  amt_award?: number
}

interface Contribution extends MemberContact {
  level_name?: string
  n_orders?: number
  /** Fen. */
  amt_profit?: number
}

interface TeamMemberDetail extends Contribution {
  rank_list?: TeamRank[]
  invitor?: MemberContact
  /** Its fields win over their namesakes above. */
  data?: Contribution
}
