import type { Id, Paging } from '..'
import type { LivePlayback, LivePreview, LiveRoom } from './records'

declare module '..' {
  interface Calls {
    /** Succeeds for a user who may go live. */
    'GET /api/live/has_permission': { params: Record<never, never> }
    'GET /api/live/home/page': { params: { title?: string }; data: LiveHome }
    'GET /api/live/playback/listByApp': {
      params: Paging & { title?: string; orderBy?: PlaybackOrder }
      data: LivePlayback[]
    }
    'GET /api/live/subscribe/list': { params: Paging & { title?: string }; data: LiveSubscription[] }
    /** `action` 1 follows the anchor, 0 ends that. */
    'POST /api/live/subscribe': { params: { userId: Id; action: 0 | 1 } }
    'GET /api/live/preacquaint/detail': { params: { id: Id }; data: LivePreview }
    'GET /api/live/preacquaint/list': { params: Paging; data: LivePreview[] }
    'GET /api/live/preacquaint/listByUser': Calls['GET /api/live/preacquaint/list']
    /** The user's preview that hasn't gone live. */
    'GET /api/live/preacquaint/last': { params: Record<never, never>; data: LivePreview | null }
    'POST /api/live/preacquaint/cancel/:id': { params: { id: Id } }
  }
}

export type PlaybackOrder = 'hots' | 'news'

interface LiveHome {
  companyId?: Id
  companyName?: string
  preacquaint?: LivePreview[]
  /** On air. */
  live?: LiveRoom[]
}

/** What an anchor whom the user follows is doing. */
export interface LiveSubscription {
  subscribe?: LiveRoom
  playback?: LivePlayback
  preacquaint?: LivePreview
}
