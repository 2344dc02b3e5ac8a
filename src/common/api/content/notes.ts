import type { Flag, Id, Paging } from '..'
import type { Likes, Writer } from './shared'

declare module '..' {
  interface Calls {
    /** Notes for a decorated page; `contentIds`, joined by commas, are the ones that it has chosen. */
    'GET /api/moment/home/random': {
      params: Paging & { showArticle?: Flag; contentIds?: string }
      data: CommunityNote[]
    }
    /** The feed. A tab of the content hub may add filters of its own. */
    'GET /api/moment/note/list': {
      params: Paging & { showArticle?: Flag; tabId?: Id }
      data: CommunityNote[]
    }
    'GET /api/moment/note/recommend': { params: { showArticle?: Flag }; data: CommunityNote[] }
    'GET /api/moment/note/detail': { params: { id: Id; type?: string; category?: string }; data: NoteDetail }
    'POST /api/moment/note/delete': { params: { id: Id; type?: 'question' } }
  }
}

export type NoteType = 'image' | 'article' | 'video'

interface Note extends Writer, Likes {
  id: number
  type?: NoteType
  category?: string
  textBody?: string
  createUserId?: Id
  /** "wait": under review. */
  status?: 'wait' | 'approved'
}

/** A note of the community, as lists have it. */
export interface CommunityNote extends Note {
  /** Opens in place of the note's page. */
  url?: string
  /** Its picture is `image` for an image note, `imageUrl` for an article and `cover` for a video. */
  bodySnapshot?: { image?: string; imageUrl?: string; cover?: string; title?: string }
  /** `url` is the linked goods' picture. */
  goods?: { url?: string } | null
}

export interface NoteDetail extends Note {
  momentId?: number
  title?: string
  image?: NoteMedia[] | null
  /** Of a video note: its poster and its video. */
  cover?: string
  url?: string
  /** Of an article: its picture and its markup. */
  imageUrl?: string
  body?: string
  commentEnabled?: Flag
  /** The viewer follows the author. */
  concern?: Flag
  /** The viewer may delete it. */
  deleted?: Flag
  goods?: NoteGoods[] | null
  topic?: NoteTopic | null
  publishTime?: string
}

/** A picture or, exactly when it has a `cover`, a video. */
export interface NoteMedia {
  originUrl?: string
  /** Ends with "_" and the picture's width in pixels. */
  thumbUrl?: string
  /** In the order in which they were placed. */
  tag?: NoteTag[] | null
  cover?: string
  url?: string
}

export interface NoteGoods {
  goodsId: Id
  shopId: Id
  title: string
  /** Its picture. */
  url?: string
  /** In yuan. */
  price?: string
}

/** A label on a picture. A goods tag also has the fields of its goods. */
export interface NoteTag extends Partial<NoteGoods> {
  type: 'goods' | 'custom'
  title: string
  /** The title, cut for display. */
  label?: string
  /** Such as "120px". */
  width?: string
  /** Its top left corner, in pixels from that of the picture. */
  x: number
  y: number
}

export interface NoteTopic {
  id: Id
  title: string
}

declare module '../home' {
  interface MineConfig {
    community?: CommunitySettings
  }
}

export interface CommunitySettings {
  /** What stands above the feed. */
  header_config?: 'banner' | 'topic_rank'
  banner?: string | string[]
  /** How many hot topics are listed. */
  topic_limited?: number
}
