import type { Flag, Id } from '..'

declare module '..' {
  interface Calls {
    'GET /api/app/config/template': { params: ConfigQuery; data: HomeConfig }
    'GET /api/company/business/config': { data: Record<string, unknown> }
    /** What a scanned code leads to. */
    'GET /api/qrcode/info': { params: { code: string }; data: { page?: string } }
  }
}

export type CompanyType = 'dealer' | 'agent' | 'commission' | 'social_mall' | 'admin' | 'live'

/** One tab of the home shell. */
export interface TabEntry {
  /** A pane's key (`pages/index/panes.ts`), "page_" and the id of a decorated page, or a path beginning with "/pages". */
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
interface ModuleSwitch {
  on: boolean
  config: { term: string; moduleKey: string }
}

export interface ConfigQuery {
  templateId?: Id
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
    /** `allowPreview`: who isn't approved yet may look around. */
    vipAudit?: { enable?: Flag; allowPreview?: Flag }
  }
}

export interface GuideImage {
  url?: string
  /** A page to open. */
  link?: string
}

/** The tenant's feature settings. An area adds the groups that it reads from its own file. */
export interface MineConfig {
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
    /** Users are served by the shop near them, and can switch to another. */
    mutipleShop?: Flag
    /** Who sees the member code: everybody, or some levels. */
    showMineCode?: Flag | number[]
    /** Sellers manage their goods. */
    canManage?: Flag
    /** Takes stock tools out of the goods list's menu. */
    goods?: { hideInventory?: Flag; hideTransfer?: Flag; hideStoreRecord?: Flag }
    amapKey1?: string
    amapKey2?: string
  }
  /** The colours are those of a decorated page's title; they count only together. */
  home?: { hideTabColor?: Flag; topBgColor?: string; topFontColor?: string }
  /** The tabs that the owner of an agent shop sees as its seller and as a buyer. */
  tabs?: { seller?: string[]; buyer?: string[] }
  /** Pictures of the empty state, by its kind. */
  defaultIcon?: Record<string, string>
}
