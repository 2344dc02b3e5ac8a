import type { Flag } from '.'

/** Design units, of which the screen's width holds 750. A text with "%" is a share of the enclosing box. */
export type PeltoSize = number | string

/** For whom, or in which state, a record is drawn. Only the first of these that is given counts. */
export interface PeltoRule {
  /** A path whose value decides, or the `clickIndex` that has to be chosen. */
  show?: string | number
  /** What the value has to be; without one it only has to be set. */
  showVal?: unknown
  showValue?: unknown
  level?: number[]
  /** For the owner of an agent shop: "seller" leads to the seller's view, anything else back. */
  goShop?: string
  identity?: string[]
}

/** Where a record's value comes from. */
export interface PeltoBinding extends PeltoRule {
  type?: string
  pn?: string
  /** What `pn` starts from, such as "userInfo". */
  parent?: string
  /** A server path whose answer `pn` starts from. */
  api?: string
  returnAll?: Flag
  /** The paths of a numerator and a denominator. */
  pnChu?: [string, string]
  /** The value isn't drawn; it serves the show rule and the address. */
  noRead?: Flag
}

export interface PeltoFormat {
  /** Fen. */
  isMoney?: Flag
  unit?: string
  /** A text in which "%fix%" stands for the value. */
  fix?: string
  /** The name of a display filter. */
  filter?: string
}

export interface PeltoDialog {
  title?: string
  /** Plain text. */
  content?: string
  /** Marked-up text, in place of the plain one. */
  rich?: string
  cancelText?: string
  confirmText?: string
  /** Server paths whose answers fill the text's placeholders. */
  api?: string | string[]
  /** What stands in place of missing values, by name. */
  def?: Record<string, string>
}

/** What a tap does. Only the first of these that is given counts. */
export interface PeltoAction {
  clickIndex?: number | string
  login?: Flag
  url?: string
  invitorWx?: Flag
  showChangShen?: Flag
  modal?: PeltoDialog
  tip?: string
  goShop?: string
  /** The layout's own action doesn't run either. */
  stopClick?: Flag
}

interface PeltoLook {
  size?: PeltoSize
  bold?: Flag
  color?: string
  bgc?: string
  brw?: PeltoSize
  brc?: string
  radius?: PeltoSize
  pt?: PeltoSize
  pl?: PeltoSize
  pb?: PeltoSize
  pr?: PeltoSize
  ml?: PeltoSize
  mt?: PeltoSize
  lh?: PeltoSize
  width?: PeltoSize
  height?: PeltoSize
  align?: 'center' | 'right'
  /** The text is a glyph of the icon font. */
  iconfont?: Flag
  decoration?: string
  boxShadow?: string
  /** The picture keeps its proportions. */
  bg?: Flag
}

/** A text or a picture. */
export interface PeltoContent extends PeltoBinding, PeltoFormat, PeltoLook {
  text?: string
  img?: string
  /** A field of the user. */
  lei?: 'avatar' | 'nickname' | 'phone' | 'invite_code' | 'level_name'
  maxlength?: number
}

export interface PeltoPlace {
  left?: PeltoSize
  top?: PeltoSize
  right?: PeltoSize
  bottom?: PeltoSize
  /** In the flow of the layout. */
  relative?: Flag
}

export interface PeltoSlide extends PeltoBinding {
  list: (PeltoContent & PeltoPlace & PeltoAction)[]
}

export interface PeltoElement extends PeltoContent, PeltoPlace, PeltoAction {
  /** A second text or picture after a text, or the inner part of a bar. */
  child?: PeltoContent
  copy?: { img?: string; width?: PeltoSize; height?: PeltoSize }
  /** The cell kind of a goods list. */
  col?: number
  /** The slides of a carousel. */
  list?: PeltoSlide[]
  circular?: Flag
  autoplay?: Flag
  dots?: Flag
  dotsColor?: string
  /** The margins before and after the slides, in pixels. */
  pm?: number
  nm?: number
}

/** A box in which the tenant places pictures, texts, bars, carousels and goods. */
export interface PeltoLayout extends PeltoBinding, PeltoAction {
  height?: PeltoSize
  /** A colour, or the one that `obj` has under the value at `pn`. */
  color?: string | { pn: string; obj: Record<string, string> }
  bgc?: string
  mt?: PeltoSize
  mb?: PeltoSize
  /** Later ones lie on top. */
  position?: PeltoElement[]
}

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
