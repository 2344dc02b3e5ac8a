import type { Flag, Id, Paging } from '..'
import type { Brand } from '../account'
import type { Coupon } from '../coupon'
import type {
  LiveAnchor,
  LiveCoupon,
  LiveGoods,
  LivePlayback,
  LivePreview,
  LiveRoom,
  LiveStats,
  LiveWatcher,
  MuteState,
  PlannedGoods,
} from './records'

declare module '..' {
  interface Calls {
    /** The goods that the brand suggests for a live. */
    'GET /api/live/recommand_goods': { params: { shop_id: Id }; data: LiveGoods[] }
    /** Where an outside encoder pushes to. */
    'GET /api/live/obs/get': { data: { pushUrl?: string } }
    /** With `preId` it begins a preview, whose coupons it takes over. */
    'POST /api/live/create': {
      params: LivePlan & { roomGoods: PlannedGoods[]; openObs: 0 | 1; preId?: Id }
    }
    'POST /api/live/preacquaint/pub': { params: PreviewPlan }
    'POST /api/live/preacquaint/update': { params: PreviewPlan & { id: Id } }
    /** They come onto the pre-sale shelf. */
    'POST /api/live/addRoomGoodsBatch': { params: { goods: { shopId?: Id; goodsId: Id; roomId: Id }[] } }

    /** The shop's coupons, to choose from. */
    'GET /api/coupon/statistics/list': { params: Paging & { couponName?: string }; data: Coupon[] }
    'GET /api/live/coupon/anchor_list': { params: InLive; data: LiveCoupon[] }
    'GET /api/live/coupon/user_list': { params: InLive; data: LiveCoupon[] }
    'GET /api/live/coupon/coupon_goods_list': { params: InLive & { couponId: Id }; data: LiveGoods[] }
    /** The anchor offers it to the viewers. */
    'POST /api/live/coupon/send': { params: InLive & { couponId: Id } }
    /** A viewer takes it. */
    'POST /api/live/coupon/fetch': { params: InLive & { couponId: Id } }
    'POST /api/live/coupon/add': { params: InLive & { couponIds: Id[] } }

    'GET /api/live/mute/watcher/list': {
      params: Paging & InLive & { muteState?: MuteState | ''; nickname?: string; userId?: Id }
      data: LiveWatcher[]
    }
    'POST /api/live/mute/mute': { params: InLive & { userIds: Id[] } }
    'POST /api/live/mute/unmute': Calls['POST /api/live/mute/mute']
    'GET /api/live/config/info': { params: InLive; data: { globalMute?: Flag } }
    'POST /api/live/config/update': { params: InLive & { globalMute: boolean } }

    'GET /api/live/home/info': { params: { userId: Id }; data: AnchorHome }
    /** The shelved playbacks of an anchor; without `userId` the user's own, by `shelfState`. */
    'GET /api/live/playback/listByUser': {
      params: Paging & { userId?: Id; shelfState?: number }
      data: LivePlayback[]
    }
    /** `shelfState` 1: viewers see it. */
    'POST /api/live/playback/updateShelf': { params: { id: Id; shelfState: 0 | 1 } }
    'GET /api/live/statistics/findByPbId/:id': { params: { id: Id }; data: PlaybackStats }
    /** The user's companies that sell in live rooms. */
    'GET /api/live/user_com_list': {
      data: { company_id: number; name: string; is_recent?: Brand['isRecent'] }[]
    }
  }
}

export interface InLive {
  liveId?: Id
  roomId?: Id
}

interface LivePlan {
  roomTitle?: string
  roomPic?: string
  couponIds?: Id[]
}

export interface PreviewPlan extends LivePlan {
  roomDesc?: string
  preGoods: PlannedGoods[]
  /** "yyyy-MM-dd HH:mm". */
  liveTime: string
}

export interface AnchorHome extends LiveAnchor {
  fansCount?: number
  likedNum?: number
  /** The user follows the anchor. */
  isSubscribe?: Flag
  /** The anchor's room. */
  subscribe?: LiveRoom | null
  preacquaint?: LivePreview[] | null
  /** The newest ones. */
  playback?: LivePlayback[] | null
}

export interface PlaybackStats {
  /** Fen, of both parts. */
  amtTotal?: number
  liveData?: LiveStats | null
  pbData?: LiveStats | null
}
