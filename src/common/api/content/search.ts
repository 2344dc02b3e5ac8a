import type { Flag, Id, Paging } from '..'
import type { CommunityNote, NoteTopic } from './notes'
import type { ContentBanner } from './shared'

declare module '..' {
  interface Calls {
    'GET /api/moment/config': { data: CommunityConfig }
    /** By a part of the `title`, or by the whole name of a `topic`. */
    'GET /api/moment/search': {
      params: Paging & { type: 'recommendZone'; title?: string; topic?: string; showArticle?: Flag }
      data: CommunityNote[]
    }
    'GET /api/moment2/content/series/list': {
      params: Paging & { content_type: 'brand_moment'; title?: string; tag_id?: Id }
      data: ContentSeries[]
    }
  }
}

export interface CommunityConfig {
  allowPublish?: boolean
  /** 2: the banner comes first. */
  showStyle?: number
  banner?: ContentBanner[] | null
  /** The hot topics. */
  topics?: NoteTopic[] | null
}

/** A series of brand material. */
export interface ContentSeries {
  series_id: number
  /** "content_link": it is only a `link`. */
  series_type?: string
  link?: string
  title?: string
  /** The tab that it stands under. */
  tag_id?: number
  tag_name?: string
  /** Its picture. */
  tag_icon?: string
  /** 1 one column, 2 two, 3 two large ones, 4 three. */
  show_format?: number
}
