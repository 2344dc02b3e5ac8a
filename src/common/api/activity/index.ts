import type { Flag, Id } from '..'

// The activities that a goods is sold through, as blocks of its record. Amounts are in fen.

/** 0 not started, 1 running, 2 ended. */
export type ActivityState = 0 | 1 | 2

export type LimitPeriod = 'unlimited' | 'permanent' | 'daily' | 'weekily' | 'monthly'

/** How many pieces one user may buy in a period. */
export interface PurchaseLimitFields {
  limited_type?: LimitPeriod
  n_limited?: number | null
  n_purchased?: number
  /** What is left of the limit. */
  can_buy_num?: number
}

interface Timed {
  state: ActivityState
  /** The start, in milliseconds. */
  t_begin?: number
  /** Milliseconds to the start, or while it runs to the end. */
  count_down?: number
}

/** A spec's terms in an activity. */
export interface ActivitySpec {
  spec_id: number
  price: number
  profit?: number | string
  /** The activity's own stock. */
  n_available?: number
  poster_price?: number
}

export interface GroupSpec {
  spec_id: number
  group_price: number
  profit?: number | string
}

/** A flash sale. */
interface SeckillActivity extends Omit<Timed, 'state'> {
  /** Lists tell an ended one by 3. */
  state: ActivityState | 3
  seckill_id?: number
  /** A wide picture for big cells. */
  pic?: string
  spec: ActivitySpec[]
  /** 1: a user may buy `n_limit` pieces. */
  is_limited?: Flag
  n_limit?: number | null
  n_purchased?: number
  can_buy_num?: number
}

export interface CrowdActivity {
  /** -1 ended, 0 not started, 1 running, 2 succeeded. */
  state: -1 | 0 | 1 | 2
  crowd_id?: number
  /** The start, in milliseconds. */
  t_begin?: number
  /** Seconds left. */
  remain?: number
  /** What has been raised. */
  crowd_amount?: number
  min_amount?: number
  /** The share of `min_amount` that is the target, in ten-thousandths; 0 or missing: all of it. */
  percent?: number
  /** All supporters, and those who paid in full. */
  join_count?: number
  all_count?: number
  /** 0 in full only, 1 with `part_support_amount` only, 2 either way. */
  support_type?: number
  part_support_amount?: number
  all_amount_desc?: string
  part_amount_desc?: string
  /** `is_support` marks the spec under which a partial support is ordered. */
  spec?: { spec_id: number; crowd_price: number; is_support?: Flag; profit?: number | string }[]
}

interface TeamActivity extends Timed, PurchaseLimitFields {
  /** The size of a team. */
  num?: number
  spec: GroupSpec[]
  /** Set by the app: "single" buys alone, at the plain price. */
  group_type?: 'single'
  /** Set by the app: the open team that the purchase joins. */
  og_id?: Id
}

interface GroupActivity extends TeamActivity {
  group_id?: number
  /** Hours in which a team must fill. */
  duration?: number
  /** Open teams are listed for anybody to join. */
  show_other_team?: Flag
}

/** Only some of a full team get the goods. Here a limit of -1 is none. */
interface OverGroupActivity extends TeamActivity {
  market_id?: number
  permit_purchased_separately?: Flag
  /** The most pieces in one order. */
  n_single_limited?: number
}

/** A price for those who come through the link of a sharer. */
interface ShareActivity extends Timed, PurchaseLimitFields {
  gb_id?: number
  /** Here in seconds. */
  count_down?: number
  /** The sharer's group, without which the price doesn't hold: its last visitors, and how many came. */
  group?: { group_id: number; avators?: string[] | null; num?: number | null } | null
  /** The user may share the price. */
  has_auth?: Flag
  spec?: ActivitySpec[]
}

export interface NewUserActivity extends Timed {
  /** 0: others can't buy the goods at all. */
  allow_all?: Flag
  spec_list: ActivitySpec[]
}

export interface ActivityBlocks {
  seckill?: SeckillActivity | null
  crowd?: CrowdActivity | null
  group?: GroupActivity | null
  over_group?: OverGroupActivity | null
  share?: ShareActivity | null
  new_user_act?: NewUserActivity | null
  /** A limit that several goods share. */
  mutex_goods_act?: PurchaseLimitFields | null
}
