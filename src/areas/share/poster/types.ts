import type { GoodsPicture } from '@/common/api/goods'

/** One poster is painted on each. */
export interface PosterBackground {
  url?: string
  /** "style1": a footer with the sharer and the code; "style2": the code alone; another one: neither. */
  style?: string
  /** The line under the sharer's name. */
  describe?: string
}

/** A note of the community, in place of a goods. */
export interface PosterNote {
  avatar?: string
  nickname?: string
  isLiked?: boolean | number
  /** As shown: "1.2万". */
  likedCount?: string | number
  type?: string
  content?: string
  /** The video. */
  url?: string
  /** The pictures. */
  imgs?: string[]
  /** The size of the cover. The painter goes by the picture itself. */
  cover_w?: number
  cover_h?: number
}

/** What the posters of a page show. */
export interface PosterData {
  /** The sharer. */
  nickname?: string
  avatar?: string
  /** The picture of the code that leads to the shared page. */
  qrcode?: string
  /** Where the code leads when there is no picture of it; the share sheet knows the shared page's. */
  link?: string
  cover?: string
  title?: string
  /** The most lines of the title. */
  titleRows?: number
  price?: string | number
  origin_price?: string | number
  /** The label of the price: "拼团价". */
  biao?: string
  recommend?: PosterNote
  /** The shared goods: its pictures and its video are saved as material. */
  proDetail?: { head?: GoodsPicture[]; video?: { url?: string }[] | null; [key: string]: unknown } | null
  bgimg?: PosterBackground[]
}
