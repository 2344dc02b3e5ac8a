import type { Flag, Id } from '..'
import type { CrowdRecord, SeckillSlot, ShareGroupRecord } from '../activity/lists'
import type { HubTab } from '../content/hub'
import type { CommunityNote } from '../content/notes'
import type { AgentSummary, TeamStatistics } from '../dealer'
import type { GoodsRecord } from '../goods'
import type { GoodStyle } from '../goods/lists'
import type { PeltoLayout } from '../layout'

declare module '..' {
  interface Calls {
    'GET /api/app/config/page': { params: { pageId: Id; templateId?: Id }; data: PageConfig }
    /** The shop that serves the user: the one named, the one near a position (WGS-84), or their own. */
    'POST /api/user/in_shop': {
      params: { shopId?: Id; latitude?: number; longitude?: number }
      data: { shopId?: number | null }
      changes: false
    }
  }
}

/** A page that the tenant has composed of blocks. */
export interface PageConfig {
  name?: string
  configContent?: {
    title?: PageTitle
    flow?: PageBlock[]
    topRight?: CornerButton[]
    bottomRight?: CornerButton[]
    share?: { title?: string; cover?: string }
    bg?: { bgColor?: string }
  }
}

interface PageTitle {
  hideTitle?: Flag
  frontColor?: string
  bgColor?: string
  isSticky?: Flag
}

/** When, and to whom, a block or button is shown. */
export interface Audience {
  /** Only while the category of this id is chosen in the category strip. */
  id?: Id
  level?: number[]
  /** Counts only without `level`. */
  identity?: string[]
}

export interface CornerButton extends Audience {
  /** Any other opens `url`. */
  type?: 'kefu' | 'share' | 'message' | 'cart' | 'up' | (string & {})
  /** Replaces glyph, label and badge. */
  img?: string
  url?: string
}

export interface BlockHead {
  title?: string
  hide_title?: Flag
  sub_title?: string
  title_color?: string
  /** Design units. */
  title_fontSize?: number | string
  title_fontBold?: Flag
  title_fontItalic?: Flag
  title_pos?: 'center' | (string & {})
  has_more?: Flag
  more_link?: string
  /** In place of "更多". */
  has_more_name?: string
  /** The block is shown only within a window of time. */
  isTimingOn?: Flag
  /** Seconds until that window opens, and until it closes. */
  startCountDown?: number | null
  endCountDown?: number | null
  /** The time that is left isn't shown. */
  hideTimeOn?: Flag
}

interface BlockBase extends Audience, BlockHead {
  /** How many items are asked for. */
  num?: number
  show_all?: Flag
  /** Columns; above 2, goods and notes stand in a strip that scrolls sideways. */
  col?: number
}

export interface SearchBlockEntry {
  type: 'icon' | 'message' | 'addr' | 'search'
  /** 0 hides it. */
  isShow?: Flag
  link?: string
  img?: string
  name?: string
}

export interface BlockCategory {
  id: Id
  name?: string
  /** Chosen at first. */
  def?: Flag
}

export interface BannerEntry {
  /** The picture; else `img` is. */
  url?: string
  img?: string
  link?: string
}

export interface QuickEntry {
  name?: string
  img?: string
  link?: string
  /** A server path whose answer holds the number of its badge, at the path `pn`. */
  api?: string
  pn?: string
  /** `pn` starts from the whole answer, not from its data. */
  returnAll?: Flag
  /** The badge when that request fails. */
  text?: number | string
  dot?: Flag
}

/** Which goods a block shows: `condition` names the field that counts. */
export interface GoodsChoice {
  condition?: 'cat_id' | 'ids' | 'goods_type' | 'goods_tag' | (string & {})
  cat_id?: Id
  ids?: Id[]
  goods_type?: string
  goods_tag?: Id
}

/** What each type of block has of its own. A `list` of records is loaded by the app. */
interface BlockFields {
  search: {
    list?: SearchBlockEntry[]
    /** It sticks unless this says no. */
    isSticky?: Flag
    bgc?: string
    isThemeColor?: Flag
    noRadius?: Flag
    /** A menu at the end of the bar. */
    combination?: { isShow?: Flag; entryName?: string; img?: string; children?: QuickEntry[] }
  }
  multi_category: {
    list?: BlockCategory[]
    isSticky?: Flag
    /** "tile": the names share the width. */
    layout?: 'tile' | (string & {})
    /** 1: the chosen name is larger. */
    state?: number
    bgc?: string
    fontColorBase?: string
    /** Of the chosen name: a colour, or "theme". */
    fontColor?: string
    hideBorderBottom?: Flag
    /** A button that leads to the category page. */
    hasCate?: Flag
    hasCateImg?: string
  }
  /** With `col` its pictures stand side by side; else they take turns. */
  banner: {
    list?: BannerEntry[]
    /** Width by height of a picture; else the first one's own. */
    ratio?: number
    isPadding?: Flag
  }
  lnk: { list?: QuickEntry[]; textColor?: string; bgc?: string; isBlock?: Flag }
  moment: { list?: CommunityNote[]; customSelect?: Flag; ids?: Id[] }
  goods: {
    list?: GoodsRecord[]
    query?: GoodsChoice
    /** Above the goods; it leads to `link`. */
    img?: string
    hide_img?: Flag
    link?: string
    goodStyle?: GoodStyle
  }
  seckill: {
    list?: GoodsRecord[]
    time?: SeckillSlot[]
    activeTimeId?: Id
    /** "big": large cards. */
    mode?: string
    canSelectGoods?: Flag
    ids?: Id[]
  }
  crowd: { list?: CrowdRecord[] }
  group: { list?: GoodsRecord[] }
  sharegroup: { list?: ShareGroupRecord[] }
  recommend: unknown
  performance: {
    list?: TeamStatistics
    /** Set by the app: the chosen one, such as "fix_1". */
    period?: string
  }
  team_data: { list?: AgentSummary }
  pelto: { content?: PeltoLayout }
  unity: { tabs?: HubTab[] }
  series: unknown
}

export type BlockType = keyof BlockFields

export type PageBlock<Type extends BlockType = BlockType> = {
  [T in Type]: { type: T } & BlockBase & BlockFields[T]
}[Type]
