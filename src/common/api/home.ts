import type { Flag } from '.'
import type { MeConfig } from './me'

export type CompanyType = 'dealer' | 'agent' | 'commission' | 'social_mall' | 'admin' | 'live'

/** One tab of the home shell. */
export interface TabEntry {
  /** A pane key, "page_" and the id of a decorated page, or a page path beginning with "/pages". */
  url: string
  name: string
  def?: Flag
  /** 1-based. */
  sort?: number
  /** Drawn as a raised round button. */
  is_stress?: Flag
  icon_def?: string
  icon_sel?: string
}

/** A switch of one of the tenant's modules. */
export interface ModuleSwitch {
  on: boolean
  config: { term: string; moduleKey: string }
}

/** The tenant's configuration. */
export interface HomeConfig {
  templateId?: number
  app?: { purpose?: CompanyType }
  /** Six hexadecimal digits. */
  skin?: { color?: string }
  mine?: MineConfig
  /** Laid over `mine`. */
  newMine?: MineConfig
  tab?: TabEntry[]
  config?: {
    moduleControl?: ModuleSwitch[]
    vipAudit?: { enable?: Flag }
  }
}

export interface GuideImage {
  url?: string
  /** A page to open. */
  link?: string
}

/**
 * The tenant's feature settings. Each group belongs to an area; an area adds the keys that it reads.
 */
export interface MineConfig extends MeConfig {
  /** The address of the customer-service page. */
  kefu?: string
  kefuUseH5?: Flag
  kefuMess?: string
  qiyu?: { appid?: string; key?: string }
  appSwipe?: {
    swipe?: GuideImage[] | null
    load?: GuideImage[] | null
    hideTiaoSwipe?: Flag
    hideTiao?: Flag
  }
  agent?: {
    /** The only shop of the tenant. */
    shopId?: number
    /** Who sees the member code: everybody, or some levels. */
    showMineCode?: Flag | number[]
    /** Sellers manage their goods. */
    canManage?: Flag
    amapKey1?: string
    amapKey2?: string
  }
  warehouse?: {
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
    showCloudLevel?: number[]
    hasPolicy?: Flag
  }
  /**
   * `masterName`: the company's word for the mentor. `tag`: pictures of the level, by the value at a path of
   * the user's profile.
   */
  member?: {
    masterName?: string
    /** The title of the share card that invites members. */
    inviteTitle?: string
    tag?: { key: string; val: Record<string, string> }[]
  }
  share?: { shareId?: string; imgs?: Partial<ShareImages> }
  category?: { addNumberToCart?: Flag }
  login?: {
    official?: { key?: string; text?: string }
    agree?: { name: string; url: string }[]
    logo?: string
    /** The user logs in to one of several brands. */
    multiBrand?: Flag
    /** The user can choose the country of the phone. */
    isoCode?: Flag
    /** Accounts with passwords only. */
    onlyPass?: Flag
    /** The password way comes first. */
    passAdvance?: Flag
    /** Another login page. */
    otherLogin?: { name: string; url: string }
  }
  account?: {
    hidePhoneChange?: Flag
    /** Also: no login by password. */
    hidePass?: Flag
    hidePayPass?: Flag
    hideBank?: Flag
    hidePrivacy?: Flag
    showDeregister?: Flag
  }
  /** `idRequiredCard`: a real-name record needs pictures of the identity card. */
  real?: { idRequiredCard?: Flag }
  home?: { hideTabColor?: Flag }
  /** The tabs that the owner of an agent shop sees as its seller and as a buyer. */
  tabs?: { seller?: string[]; buyer?: string[] }
  /** Pictures of the empty state, by its kind. */
  defaultIcon?: Record<string, string>
}

/** The icons of the share sheet. */
export interface ShareImages {
  wx: string
  post: string
  peng: string
  save: string
  download: string
}
