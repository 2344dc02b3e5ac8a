import type { Id } from '.'

declare module '.' {
  interface Calls {
    /** At most ten. `marketId` is the activity's `group_id`. */
    'GET /api/group_buying/opening_list': { params: { goodsId: Id; marketId: Id }; data: OpenTeam[] }
    /** The same of an over-group, by its `market_id`. */
    'GET /api/order/available/group/list': Calls['GET /api/group_buying/opening_list']
  }
}

declare module './home' {
  interface MineConfig {
    group?: GroupSettings
  }
}

export interface GroupSettings {
  /** Stands in place of the members' own pictures. */
  avatar?: string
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
