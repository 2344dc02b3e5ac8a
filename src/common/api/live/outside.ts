import type { Id, Paging } from '..'
import type { SharedLive } from '../share'

declare module '..' {
  interface Calls {
    'GET /api/live/get_wx_live_room_list': { params: Paging; data: MiniLiveRoom[] }
    'GET /api/kwai/list': { params: Paging; data: ExternalLive[] }
    'GET /api/kwai/share/trans/page': { params: InvitedTo; data: ExternalLive }
    'GET /api/douyin/password': { params: InvitedTo; data: { password?: string } }
    'GET /api/kwai/liveLink/get': { params: InvitedTo; data: { kwaiLink?: string } }
    /** Notes that a Douyin live was shared. */
    'GET /api/live/share/record': { params: { id: Id } }
  }
}

/** An outside live, and the code of whoever is credited for its viewer. */
interface InvitedTo {
  id: Id
  inviteCode?: string
}

/** A room of the mini program's own live player. */
export interface MiniLiveRoom {
  roomid: Id
  name?: string
  shareImg?: string
  /** WeChat's own states, from 101. */
  liveStatus?: number
}

/** A live on a short-video platform. */
export interface ExternalLive extends SharedLive {
  /** "douyin"; any other stands for Kuaishou. */
  liveChannel?: string
  /** "yyyy-MM-dd HH:mm:ss". */
  startTime?: string
  /** 0: not on the shelf yet, 1: watchable, 2: taken off. */
  liveState?: number
  /** Who has shared it. */
  invitorAvatar?: string
  invitorName?: string
  /** Opens its mini-program page from a browser, where the type is "wx_mini". */
  shareUrl?: string
  shareUrlType?: string
}
