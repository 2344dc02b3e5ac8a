import type { Flag } from '.'

/** The signed-in user. */
export interface UserProfile {
  info: {
    user_id: number | string
    nickname?: string
    avatar?: string
    phone?: string
    /** 2: frozen. */
    user_state?: number
    /** "yyyy-MM-dd"; can be set once. */
    birthday?: string
    gender?: number
    /** The login account. */
    primary?: string
    invite_code?: string
    can_invite?: Flag
    regions?: unknown
    /** The WeChat id that the user tells others. */
    wx?: string
    open_user_id?: string
    open?: string
    union?: string
    vip_level?: number
    level_name?: string
    /** 0: the member programme waits for its activation. */
    vip_auth?: number
    /** 0: may not buy. */
    vip_allow_buy?: number
    invitor_user_id?: number | string | null
    invitor_nickname?: string
    invitor_avatar?: string
    /** An inviter must be bound. */
    invitor_required?: Flag
    /** The inviter of the launch is bound without asking. */
    invitor_default?: Flag
  }
  /** The user's role in the shop. */
  identity?: 'buyer' | 'seller' | 'clerk' | 'veeker'
  account?: {
    /** Fen. */
    amt_balance?: number
    amt_available?: number
    /** Yuan texts, added by the loader. */
    _balance?: string
    _available?: string
  }
  stations?: { un_read_total?: number }
  permission?: Permission
  /** The membership upgrade in progress. */
  progress?: { id?: number; current?: number; expected?: number; state?: number }
  order?: { to_pay?: number; to_deliver?: number; delivered?: number }
  /** The tenant that the user belongs to. */
  app_code?: string
}

export interface Permission {
  order: Flag
  operate: Flag
  invite: Flag
}

/** A person as goods that need a buyer's identity are ordered for. */
export interface RealNameRecord {
  realname_id: number
  username: string
  id_card: string
  /** The stored addresses of the identity card's two sides. */
  image_front?: string
  image_behind?: string
  /** Where the two can be seen; only the detail has them. */
  url_front?: string
  url_behind?: string
  is_default: 0 | 1
}
