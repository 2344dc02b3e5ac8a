import type { Flag, Id, Paging } from '.'

declare module '.' {
  interface Calls {
    /** The newest first. `additional`: with what their writers added later. */
    'GET /api/goods/remark/list': { params: Paging & { goodsId: Id; additional?: Flag }; data: Review[] }
  }
}

export interface Review {
  id: number
  avatar?: string
  username?: string
  /** 0 to 5. */
  score?: number
  desc?: string
}
