import type { Flag, Id, Paging } from '..'
import type { BannerEntry } from '../home/decoration'

declare module '..' {
  interface Calls {
    /** `is_hide`: with the tabs that only a link leads to. */
    'GET /api/moment/tabtype': { params: { is_hide?: Flag }; data: MaterialTab[] }
    /** Newest first. `last_id` is the last row held. */
    'GET /api/moment/list': { params: Paging & MaterialQuery & { last_id?: Id }; data: Material[] }
    'GET /api/moment/detail': { params: { moment_id: Id }; data: Material }
    /** Counts a share of a material or an article; with `content_type` "node", of a note. */
    'POST /api/moment/share/create': { params: { moment_id: Id; content_type?: 'node' } }
    'POST /api/moment2/content/interaction/create': { params: Interaction }
    'POST /api/moment2/content/interaction/cancel': { params: Interaction }
  }
}

declare module '../home' {
  interface MineConfig {
    /** The shop's head above the materials: whether it shows, and its banners. */
    dynamics?: { show?: Flag; bg?: BannerEntry[] }
  }
}

/** A like or a collect of a material or an article. */
export interface Interaction {
  content_id: Id
  interaction_type: 'like' | 'collect'
}

export interface MaterialQuery {
  tab_type?: string
  tab_id?: Id
  series_id?: Id
}

export interface MaterialTab {
  /** A child may have none. */
  type?: string
  tab_id?: Id
  /** Its name. */
  content?: string
  children?: MaterialTab[] | null
}

/** What the brand gives its sellers to post. */
export interface Material {
  moment_id: number
  type?: 'text' | 'image' | 'video' | 'article'
  content?: string | null
  image?: MaterialPicture[] | null
  video?: { url?: string; cover?: string } | null
  article?: { title?: string; url?: string; image_url?: string } | null
  announcer?: { nickname?: string; avatar?: string } | null
  is_collected?: Flag
  n_shared?: number
  /** As it is shown. */
  t_publish?: string
  /** 0 automatic, 1 upright, 2 wide, 3 goods tiles. */
  show_css?: number
}

export interface MaterialPicture {
  pic_thumb?: string
  pic_origin?: string
  good_id?: Id
  shop_id?: Id
  /** Fen. */
  price?: number
}
