import type { Flag, Id, Paging } from '.'

declare module '.' {
  interface Calls {
    /** The newest first. Follow-ups come with them, whatever `additional` says. */
    'GET /api/goods/remark/list': { params: Paging & { goodsId: Id; additional?: Flag }; data: GoodsReview[] }
    'GET /api/goods/remark/list/by_order': { params: { orderId: Id }; data: OrderReview[] }
    'POST /api/goods/remark/create': { params: { param: ReviewSubmission[] } }
  }
}

export interface ReviewWords {
  desc?: string
  pic?: string[] | null
}

export interface GoodsReview extends ReviewWords {
  id: number
  avatar?: string
  username?: string
  /** 0 to 5. */
  score?: number
  specName?: string
  /** A text, seconds or milliseconds. */
  createdAt?: string | number
  /** The follow-up, and how many days later it was written. */
  additional?: (ReviewWords & { addRemarkDays?: number }) | null
}

export interface OrderReview extends GoodsReview {
  goodsId: number
  specId: number
  orderId: number
}

/** A follow-up names the review as its parent, and has neither score nor anonymity. */
export interface ReviewSubmission {
  goodsId: number
  specId: number
  orderId?: Id
  score: number | ''
  anonymity: 0 | 1 | null
  desc: string
  pic: string[]
  cover: string
  video: string
  parentId: number | null
}
