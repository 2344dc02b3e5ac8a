import type { Flag, Id, Paging } from '..'
import type { CommunityNote } from './notes'
import type { Writer } from './shared'

declare module '..' {
  interface Calls {
    'GET /api/moment/home/info': { params: { userId: Id }; data: CommunityHomeInfo }
    'GET /api/moment/home/count': { params: { userId: Id; type: HomeShelf }; data: HomeCounts }
    'GET /api/moment/home/moment': {
      params: Paging & { userId: Id; showArticle?: Flag; type: HomeShelf; category: CardKind }
      data: ContentCard[]
    }
  }
}

/** What a user has published, collected or liked. */
export type HomeShelf = 'all' | 'collect' | 'like'
/** Notes, brand materials, and articles or courses. */
export type CardKind = 'node' | 'brand_moment' | 'college'
export type ContentCard = CommunityNote | MaterialCard | CourseCard
export type HomeCounts = Partial<Record<CardKind, number>>

export interface CommunityHomeInfo extends Writer {
  /** The page is the viewer's own. */
  isCurUser?: Flag
  /** The viewer follows this user. */
  isConcern?: Flag
  fansCount?: number
  /** The users whom this one follows. */
  concernCount?: number
  /** The likes that the user's notes have got. */
  likedCount?: number
}

export interface MaterialCard extends Writer {
  momentId: number
  content?: string
  type?: string
  /** The pictures' shape: 1 portrait, 3 tiles, else landscape. */
  showCss?: number
  image?: { pic_thumb?: string }[] | null
  video?: { cover?: string } | null
  tPublish?: string
  nShared?: number
}

export interface CourseCard {
  id: number
  cover?: string
  article?: { pic_thumb?: string } | null
  title?: string
  subTitle?: string
  createdAt?: string
  watchNum?: number
}
