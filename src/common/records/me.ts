import type { Flag } from './envelope'
import type { PeltoLayout } from './pelto'

/** An entry of a menu, or one number of a row of numbers. */
export interface MenuItem {
  name?: string
  /** Whatever `goPage` opens, or "kefu://" (customer service) or "openShop://" (the user's own shop). */
  url?: string
  img?: string
  /** A character of the icon font, for entries without a picture. */
  icon?: string
  /** The path of the entry's value; an empty one is what it starts from. */
  pn?: string
  /** What `pn` starts from, such as "userInfo". */
  parent?: string
  /** A server path whose answer `pn` starts from. */
  api?: string
  returnAll?: Flag
  /** Fen. */
  isMoney?: Flag
  unit?: string
  /** A dot in place of the number. */
  dot?: Flag
  isKefu?: Flag
  openShop?: Flag
  /** Who isn't bound to an inviter may go on. */
  noInvite?: Flag
  /** Who sees the entry; everybody when there is none. */
  identity?: string[]
}

export interface MenuTitle {
  name?: string
  url?: string
  showMore?: Flag
  moreText?: string
}

/** A head of the personal centre, for the users whom it fits. */
export interface MeHeadEntry {
  level?: number[]
  /** A path whose value decides when there are no levels. */
  show?: string
  showValue?: unknown
  content?: PeltoLayout
}

/** Which goods a block shows. */
export interface MeGoodsQuery {
  condition?: 'cat_id' | 'ids' | 'goods_type' | 'goods_tag'
  cat_id?: number | string
  ids?: (number | string)[]
  goods_type?: string
  goods_tag?: number | string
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

export interface MeConfig {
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

/** What a seller sees of the own shop. Amounts are in fen. */
export interface SellerProfile {
  info?: { level?: { name?: string } }
  account?: { amt_total?: number }
  order?: { to_pay?: number; to_deliver?: number; delivered?: number }
}

/** The code by which a shop recognises a member. */
export interface MemberCode {
  content: string
  /** Pictures, or the texts that the codes hold. */
  barCode?: string
  qrCode?: string
}
