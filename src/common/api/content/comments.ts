import type { Id } from '..'
import type { Likes, Writer } from './shared'

declare module '..' {
  interface Calls {
    /** Of the note `id`. */
    'GET /api/comment/list': { params: Stretch; data: NoteComment[] }
    /** Of the comment `id`. */
    'GET /api/comment/reply/list': { params: Stretch; data: NoteReply[] }
    'POST /api/comment/save': { params: { id: Id; content: string } }
    /** `id` is the comment's, also for a reply to a reply. */
    'POST /api/comment/reply/save': { params: { id: Id; content: string; replyUserId?: Id } }
  }
}

interface Stretch {
  id: Id
  /** From 0. */
  startIndex: number
  pageSize: number
}

interface Remark extends Writer, Likes {
  id: number
  userId?: Id
  content?: string
  createdAt?: string
}

export interface NoteComment extends Remark {
  /** The first ones. */
  reply?: NoteReply[] | null
  replyCount?: number
}

export interface NoteReply extends Remark {
  commentId: number
  /** Whom it answers. */
  toUserId?: Id
  toNickName?: string
}
