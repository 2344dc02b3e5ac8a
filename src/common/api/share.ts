import type { Id, Paging } from '.'

declare module '.' {
  interface Calls {
    'GET /api/poster/list': {
      /** `type` 0: a shop, 1: a member's invitation, 2: a goods, 3: a note, 4: a live. */
      params: Paging & { type: 0 | 1 | 2 | 3 | 4; category?: 'recommendZone' } & Partial<
          PosterSubjects['goods'] & PosterSubjects['note'] & PosterSubjects['live']
        >
      data: PosterList
    }
    /** The sharer's own link to an outside live, and the picture of its code. */
    'GET /api/kwai/shareLink/get': { params: { id: Id }; data: { shortLink?: string; qrcode?: string } }
  }
}

/** What sharing needs of a live on an outside platform. */
export interface SharedLive {
  id: Id
  liveTitle?: string
  liveCover?: string
  anchorAvatar?: string
  anchorName?: string
}

/** What names the thing that each kind of poster leads to. */
export interface PosterSubjects {
  shop: { shop_id: Id }
  invitation: { shop_id: Id }
  goods: { goods_id: Id; shop_id: Id; crowd_id?: Id; group_id?: Id; market_id?: Id; action?: string }
  note: { id: Id; seeding_type?: Id }
  /** A notice of a live, or a room with its live or its playback (`pb_id`). */
  live: { company_id: Id; notice_id?: Id; room_id?: Id; live_id?: Id; pb_id?: Id }
}

interface PosterList {
  /** The sharer. */
  nickname?: string
  avatar?: string
  /** The picture of the code. */
  qrcode?: string
  /** The company's backgrounds. */
  data?: { pic?: string; style?: string; describe?: string }[] | null
}

declare module './home' {
  interface MineConfig {
    share?: { shareId?: string; imgs?: Partial<ShareImages> }
  }
}

/** The icons of the share sheet. */
export interface ShareImages {
  wx: string
  post: string
  peng: string
  save: string
  download: string
}
