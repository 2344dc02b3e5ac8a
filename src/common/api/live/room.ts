import type { Id } from '..'
import type { LiveChatLine, LiveRoom, LiveSharer, LiveStats } from './records'

declare module '../home' {
  interface MineConfig {
    live?: {
      /** The mini program in which a room's goods are bought. */
      goWrapAppId?: string
    }
  }
}

declare module '..' {
  interface Calls {
    /** Without an id, the user's own live. Refused with 2 when it has ended, with 3 before it begins. */
    'GET /api/live/detail': {
      params: { roomId?: Id; liveId?: Id }
      data: LiveRoom
      refusal: { /** The playback. */ pdId?: Id; preacquaintId?: Id }
    }
    /** Only what it takes to start the video. */
    'GET /api/live/detail/simple': { params: { roomId?: Id; liveId?: Id }; data: LiveRoom }
    'GET /api/live/playback/detail': { params: { id: Id }; data: LiveRoom }
    'POST /api/live/playback/sendMsg': {
      params: { content: string; liveId: Id; playbackId: Id }
      data: LiveChatLine
    }
    'GET /api/live/playback/liked/:pbId': { params: { pbId: Id }; changes: true }
    /** Ends the user's own live. */
    'POST /api/live/stop': { params: Record<never, never> }
    'GET /api/live/statistics/liveData': { params: { liveId: Id }; data: LiveStats }
    'GET /api/live/statistics/liveFissions': { params: { liveId: Id }; data: LiveSharer[] }
  }
}
