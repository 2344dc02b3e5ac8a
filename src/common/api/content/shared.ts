import type { Flag, Id } from '..'

declare module '..' {
  interface Calls {
    /** The tabs of the note feed, or of the questions. */
    'GET /api/moment/tab/list': { params: { type: 'recommend' | 'question' }; data: ContentTab[] }
    /** The tabs that the user may publish into; without a `type`, those for notes. */
    'GET /api/moment/tab/user/pub/list': { params: { type?: 'question' }; data: ContentTab[] }
    /** `action` 0 likes, 1 takes the like back. */
    'POST /api/moment/liked': { params: { relateId: Id; relateType: LikedKind; action: 0 | 1 } }
    /** `action` 0 follows, 1 stops following. */
    'POST /api/moment/home/concern': { params: { userId: Id; action: 0 | 1 } }
  }
}

/** "moment" is a note, "recommendation" an answer to a question. */
export type LikedKind = 'moment' | 'comment' | 'reply' | 'recommendation'

export interface Likes {
  /** By the viewer. */
  liked?: Flag
  likedCount?: number
}

export interface Writer {
  nickName?: string
  avatar?: string
}

export interface ContentTab {
  id: number
  name?: string
  allowPublish?: Flag
}

export interface ContentBanner {
  imageUrl: string
  redirectUrl?: string
}
