import type { Id, Paging } from '..'

declare module '..' {
  interface Calls {
    /** `state`: 0 to be exchanged, 1 being exchanged, 2 exchanged, 3 not yet booked. */
    'GET /api/award/withdraw': {
      params: Paging & { type: number; state: number; search?: string; giverUserId?: Id }
      data: AwardRecord[]
    }
    'GET /api/award/withdraw/people': { params: Paging & { search?: string }; data: AwardGiver[] }
    'GET /api/award/list/by/withdraw': {
      params: Paging & { type: number; state: number; withdrawId: Id }
      data: AwardRecord[]
    }
  }
}

export interface Awarder {
  id: Id
  avatar?: string | null
  nickname?: string
  levelName?: string
}

export interface AwardRecord {
  id: Id
  awardNum?: string
  stateName?: string
  giverUser?: Awarder | null
  /** Fen. */
  amtAward?: number
  awardType?: string
  orderNo?: string
  createdAt?: string
}

/** An awarder with all that waits to be exchanged with them. */
export type AwardGiver = Awarder & Pick<AwardRecord, 'amtAward' | 'awardType'>
