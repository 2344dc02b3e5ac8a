/*
 * Types the paged list of business opportunities, optionally narrowed by a `userId`, by merging
 * the call into the shared `Calls` map.
 */
import type { Id, Paging } from '..'

declare module '..' {
  interface Calls {
    'GET /api/workwx/business_opportunity/list': {
      params: Paging & { userId?: Id }
      data: BusinessOpportunity[]
    }
  }
}

export interface BusinessOpportunity {
  id: Id
  createdAt?: string
  stageName?: string
  opportunityName?: string
  /** Fen. */
  predictAmount?: number
  /** The staff who follow it. */
  fellowUsers?: { userName: string }[] | null
}
