import type { Paging } from '..'

declare module '..' {
  interface Calls {
    /** The guides of the current store; without paging, all of them. */
    'GET /api/worker/guide/list': { params: Paging; data: GuideRecord[] }
    /** The user's own record in the current store. */
    'GET /api/worker/guide/curr': { data: GuideRecord | null }
  }
}

/** Somebody who works in a store. */
export interface GuideRecord {
  userId: number
  name?: string
  /** "manager" or "clerk". */
  identity?: string
}
