import type { Flag, Id } from '..'
import type { LiveChatLine, LiveCoupon, LiveGoods, MuteState } from './records'

/** The `eventType` of each kind of message. */
export interface LiveEvents {
  goodsPushed: 0
  anchorJoined: 1
  viewerJoined: 2
  viewerLeft: 3
  chat: 4
  ended: 5
  heartbeat: 6
  reload: 7
  banned: 8
  like: 10
  tip: 11
  buyTap: 12
  preGoodsPushed: 13
  playbackJoined: 14
  closedByServer: 16
  muteChanged: 17
  couponPushed: 18
}

/** What a pushed coupon tells its pop-up. */
export interface CouponPush
  extends Partial<Pick<LiveCoupon, 'coupon_name' | 'prefix' | 'value' | 'suffix' | 'threshold'>> {
  couponId?: Id
  /** Seconds that the pop-up stays; with 0 only its small entry shows. */
  showDuration?: number
}

/** One frame of a room's socket. It has only the fields that its `eventType` uses. */
export interface LiveMessage extends LiveChatLine, Partial<LiveGoods>, CouponPush {
  eventType: LiveEvents[keyof LiveEvents]
  /** 0: joining and leaving; 1: chat. */
  msgType?: 0 | 1
  /** In a change of mutes, the receiver's own. */
  muteState?: MuteState
  roomId?: Id
  globalMute?: Flag
  viewTimes?: number
  /** 1 from a user; from the server, the room's total. */
  likedNum?: number
  /** "yyyy-MM-dd". */
  sendTime?: string
  pbId?: Id
}

/** The server wraps what it sends. */
export interface LiveFrame {
  receive?: LiveMessage
}
