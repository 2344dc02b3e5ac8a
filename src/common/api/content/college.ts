import type { Id } from '..'
import type { CourseContent } from '../goods'

declare module '..' {
  interface Calls {
    'GET /api/moment2/content/content_list_by_order': { params: { order_id: Id }; data: OrderedCourse }
    /** Marks an article of the college as read. */
    'POST /api/moment/college/read': { params: { moment_id: Id } }
  }
}

/** What an order has opened. */
export interface OrderedCourse {
  /** 1 an article, 2 a series. */
  related_content_type?: number
  contents?: Lesson[] | null
}

export interface Lesson extends CourseContent {
  /** Without a `url` it is read in the app. */
  article?: { url?: string } | null
}
