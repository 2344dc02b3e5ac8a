import type { Flag, Id } from '..'
import type { Coupon } from '../coupon'

/** A goods on a shelf of a live room. */
export interface LiveGoods {
  goodsId: Id
  goodsName?: string
  shopId?: Id
  picThumb?: string
  /** Fen. */
  price?: number
  /** Fen. */
  originPrice?: number
  /** 2: taken off the shelf. */
  state?: number
  isSoldOut?: number
  /** The pieces that can still be bought. */
  navailable?: number
  /** Its kind, which is handed back as it came. */
  goodsCtype?: number
}

/** A goods as it is named when a live or a preview is created. */
export type PlannedGoods = Pick<LiveGoods, 'goodsId' | 'goodsCtype' | 'shopId'>

/** Its `state` is the viewer's: 0 owned and usable; 1, 2 and 10 taken; 9 can be taken. */
export interface LiveCoupon extends Coupon {
  /** How many can still be handed out. */
  n_coupon_remain?: number
  n_coupon_total?: number
}

export type MuteState = 'muted' | 'unmuted'

export interface LiveChatLine {
  fromId?: Id
  /** -1 marks the room's notice. */
  fromName?: string | -1
  content?: string
}

export interface LiveAnchor {
  /** The anchor. */
  userId?: Id
  nickname?: string
  avatar?: string
}

/** What every card of a live, a preview or a playback shows. */
export interface LiveCard extends LiveAnchor {
  companyId?: Id
  roomId?: Id
  liveId?: Id
  roomTitle?: string
  roomPic?: string
}

export interface LiveRoom extends LiveCard {
  /** The user is this room's anchor. */
  curAnchor?: Flag
  /** 1: on air. */
  status?: number
  pushUrl?: string
  pullUrl?: string
  /** The recording, in a playback. */
  videoUrl?: string
  notice?: { content: string }
  /** The oldest first. */
  chatRecords?: LiveChatLine[]
  /** The formal shelf. */
  roomGoods?: LiveGoods[]
  /** The pre-sale shelf. */
  preGoods?: LiveGoods[]
  /** The user is muted. */
  currentMute?: Flag
  globalMute?: Flag
  /** The user follows the anchor. */
  isSubscribe?: Flag
  viewTimes?: number
  likedNum?: number
  fansCount?: number
  /** These two name the room in an order. */
  foreignId?: Id
  scene?: Id
  pushedCouponIds?: Id[]
}

/** A planned live. It has `roomId` and `liveId` once it has begun. */
export interface LivePreview extends LiveCard {
  id: number
  roomDesc?: string
  preGoods?: LiveGoods[]
  /** "yyyy-MM-dd HH:mm", with or without seconds. */
  liveTime?: string
  /** Seconds until `liveTime`; 0 or none when it is due. */
  liveSecond?: number
  /** The user follows the anchor. */
  isSubscribe?: Flag
  /** False for a paid live. */
  free?: Flag
  /** The user has no ticket yet. */
  shouldOrder?: Flag
  /** The ticket; none while it isn't sold. */
  goodsId?: Id
  /** Its coupons that the room hasn't handed out. */
  unpushCouponIds?: Id[]
}

export interface LivePlayback extends LiveCard {
  /** Called `pbId` elsewhere. */
  id: Id
  /** When the live began. */
  startTime?: string
  /** "yyyy-MM-dd HH:mm:ss". */
  createAt?: string
  viewTimes?: number
  /** Seconds. */
  duration?: number
  /** Empty while the recording is being made. */
  videoUrl?: string
}

export interface LiveWatcher {
  userId: Id
  nickname?: string
  avatar?: string
  muteState?: MuteState
  roomId?: Id
}

/** Somebody whose shares have brought viewers. */
export interface LiveSharer {
  nickname?: string
  avatar?: string
  num: number
}

/** The figures of a live, or of its playback. */
export interface LiveStats {
  /** Seconds. */
  duration?: number
  /** Fen: what was paid for orders from the room. */
  amtTotal?: number
  /** Fen: what was ordered, paid or not. */
  enterAmtTotal?: number
  orderNum?: number
  viewTimes?: number
  likedNum?: number
  fissions?: LiveSharer[]
}
