import type { Id } from '..'
import type { GoodsRecord } from '../goods'

declare module '..' {
  interface Calls {
    /** At most ten. `marketId` is the activity's `group_id`. */
    'GET /api/group_buying/opening_list': { params: { goodsId: Id; marketId: Id }; data: OpenTeam[] }
    /** The same of an over-group, by its `market_id`. */
    'GET /api/order/available/group/list': Calls['GET /api/group_buying/opening_list']
    'GET /api/group/info': { params: { og_id: Id; group_id: Id }; data: TeamDetail }
    /** `groupId` is the team's `og_id`. `auto`: the user has just paid. */
    'GET /api/over_group/info': { params: { marketId: Id; groupId: Id; auto?: 1 }; data: TeamDetail }
  }
}

declare module '../home' {
  interface MineConfig {
    group?: GroupSettings
  }
}

interface GroupSettings {
  /** Stands in place of the members' own pictures. */
  avatar?: string
  /** Heads the list of the group goods. */
  topimg?: string
  /** Of a shared team; "%price%", "%remain%" and "%name%" are filled in. */
  shareTitle?: string
}

export interface TeamDetail {
  goods?: GoodsRecord | null
  group?: {
    group_id?: number
    /** 0 forming, 1 formed, -1 failed. */
    state: -1 | 0 | 1
    n_total?: number
    n_remain?: number
    /** Seconds until it closes. */
    t_deadline?: number
    /** 2: the activity was stopped, or the user of an over-group wasn't drawn. Else the time ran out. */
    fail_type?: number
    /** 1: the user was drawn. */
    lottery_state?: number
  } | null
  /** In the order of their places. */
  participant?: TeamMember[] | null
  /** The user's own order in it. */
  user?: { order_id?: number } | null
}

export interface TeamMember {
  avatar?: string
  type?: 'leader' | (string & {})
}

/** A team that still has places. */
export interface OpenTeam {
  og_id: number
  /** Of its leader, as is the name. */
  avatar?: string
  nike_name?: string
  n_remain: number
  /** Seconds until it closes. */
  last_time?: number
}
