import type { Flag, Id, Paging } from '..'
import type { CourseContent } from '../goods'

declare module '..' {
  interface Calls {
    /** `is_hide`: with the tags that only a link leads to. */
    'GET /api/moment2/content/tag/list': {
      params: Paging & { content_type: 'college'; is_hide?: Flag }
      data: ContentTag[]
    }
    'GET /api/moment/college/list': { params: Paging & { tab_id?: Id }; data: CollegeArticle[] }
    'GET /api/moment/college/detail': { params: { id: Id }; data: CollegeDetail }
    /** Marks an article of the college as read. */
    'POST /api/moment/college/read': { params: { moment_id: Id } }
    /** The goods that unlock a course. */
    'GET /api/moment2/content/goods_list_by_content': { params: { content_id: Id }; data: CourseGoods[] }
    'GET /api/moment2/content/content_list_by_order': { params: { order_id: Id }; data: OrderedCourse }
    'GET /api/moment2/content/config/info': {
      params: { content_type: 'college' }
      data: { enableComment?: Flag }
    }
    'GET /api/moment2/content/comment/list': { params: Paging & { content_id: Id }; data: ContentComment[] }
    'POST /api/moment2/content/comment/create': {
      params: { content_id: Id; text_body: string; commenter_nickname?: string }
    }
  }
}

export interface ContentTag {
  tagId: Id
  tagName?: string
  /** 0 at the top. */
  parentId?: Id
  /** Only in the tabs that a hub gives. */
  child?: ContentTag[] | null
}

/** What every list tells of an article or a course. */
export interface CollegeEntry {
  /** Without a `url` it is read in the app. */
  article?: { url?: string; pic_thumb?: string; title?: string } | null
  /** The summary. */
  content?: string
  created_at?: string
  watch_num?: number
  like_num?: number
  is_liked?: Flag
  is_collected?: Flag
}

export interface CollegeArticle extends CollegeEntry {
  id: number
  /** The user's level allows it. */
  readable?: Flag
}

export interface CollegeDetail {
  title?: string
  /** Markup. */
  body?: string
  /** "video" and "audio" are courses; anything else is an article. */
  formatType?: string
  url?: string
  /** Seconds. */
  duration?: number
  picThumb?: string
  /** Milliseconds; -1: always open. */
  unLockTime?: number
  isLock?: Flag
  /** The user may play all of it. */
  detailReadable?: Flag
  /** Seconds that anybody may play. */
  contentTrialTime?: number
  /** "Con010002": the user's level is too low. */
  error?: { code?: string; desc?: string } | null
  nread?: number
  nlike?: number
  nshare?: number
  ncomment?: number
  isLiked?: Flag
  isCollected?: Flag
  /** The time as it is shown. */
  timeFormat?: string
  createdAt?: string
}

export interface CourseGoods {
  goodsId: Id
  goodsName?: string
  picture?: string
}

export interface ContentComment {
  avatar?: string
  commenter_name?: string
  time_format?: string
  text_body?: string
}

/** What an order has opened. */
export interface OrderedCourse {
  /** 1 an article, 2 a series. */
  related_content_type?: number
  contents?: Lesson[] | null
}

export type Lesson = CourseContent & CollegeEntry
