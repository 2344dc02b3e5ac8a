import type { Id, Paging } from '..'

declare module '..' {
  interface Calls {
    'GET /api/radar/action/list': { params: Paging & { customer_id?: Id; last_id?: Id }; data: RadarAction[] }
    'GET /api/radar/action/list_external': Calls['GET /api/radar/action/list']
    'GET /api/radar/group/action/list': { params: Paging & { last_id?: Id }; data: GroupRadar[] }
    'GET /api/radar/group/action/detail': { params: { group_id?: Id }; data: GroupVisits }
  }
}

/** One visit. */
export interface RadarAction {
  act_id: Id
  /** None: the visitor is no customer. */
  customer_id?: Id
  alias?: string
  avatar?: string
  /** What the visitor did. */
  desc?: string
  /** The heading that it stands under. */
  time?: string
  t_visit?: string
}

/** A chat group into which the shop was shared. */
export interface GroupRadar {
  g_id: Id
  group_id: Id
  t_share?: string
  avatar?: string[] | null
  /** Its recent visitors. */
  num?: number
}

interface GroupVisits extends GroupRadar {
  list?: RadarAction[] | null
}
