import type { Flag } from '.'

declare module './home' {
  interface MineConfig {
    good?: GoodsSettings
  }
}

/** How the cards of a goods grid look. Sizes are in design units. */
export interface GoodStyle {
  /** `acColor` fills the tag, or with the style "border" frames it. */
  tag?: { color?: string; acColor?: string; radius?: number | string; style?: string }
  price?: { color?: string; size?: number | string }
  /** "center" centres the texts of a strip. */
  pos?: string
  /** Only false shows the sales. */
  hideSales?: boolean
}

export interface GoodsSettings {
  goodStyle?: GoodStyle
  hideEarn?: Flag
  /** The cell kind of the goods list page. */
  goodsCell?: number
  hideSort?: Flag
  /** The levels that aren't shown the category page. */
  canNotBuyLevel?: number[]
}
