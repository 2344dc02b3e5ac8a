import type { Flag } from '..'
import type { MenuItem, PeltoLayout } from '../layout'
import type { GoodsChoice } from './decoration'

/** A head of the personal centre, for the users whom it fits. */
export interface MeHeadEntry {
  level?: number[]
  /** A path whose value decides when there are no levels. */
  show?: string
  showValue?: unknown
  content?: PeltoLayout
}

/** Which goods a block shows. */
export interface MeGoodsQuery extends GoodsChoice {
  title?: string
  /** The cell kind of the goods grid. */
  col?: number
}

/** One block of the personal centre. */
export interface MeBlock {
  /** "order", "recharge", "banner", "icons", "good" or "pelto". */
  type: string
  level?: number[]
  /** Without levels: 1 for VIP users, 2 for the others. */
  vipRole?: number
  noPadding?: Flag
  imgs?: { src: string; url?: string }[]
  list?: MenuItem[]
  col?: number
  /** A vertical list, unless it is false. */
  isV?: Flag
  title?: string
  moreLink?: string
  showMore?: Flag
  more?: string
  textColor?: string
  query?: MeGoodsQuery
  content?: PeltoLayout
}

declare module '.' {
  interface MineConfig {
    meHead?: {
      vipCard?: Flag
      pelto?: MeHeadEntry[]
      topBgColor?: string
      topBgColorVip?: string
      colorIsBlack?: Flag
      showLevel?: Flag
      showCode?: Flag
      showInvite?: Flag
      memberBtn?: Flag
      hideAccount?: Flag
    }
    meBuyer?: { data?: MenuItem[]; card?: MenuItem }
    meSeller?: {
      data?: MenuItem[]
      list?: { title?: string; url?: string; list?: MenuItem[]; identity?: string[] }[]
      accountIdentity?: string[]
      tkbIdentity?: string[]
    }
    meBlock?: MeBlock[]
    /** Sellers manage their goods. */
    meAgentMG?: Flag
    /** The members' data has to be synchronised every `cycle` hours. */
    memberAuth?: { cycle?: number; content?: string; force?: Flag }
  }
}
