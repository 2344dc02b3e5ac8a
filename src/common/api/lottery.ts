import type { Flag, Id, Paging } from '.'

declare module '.' {
  interface Calls {
    /** By its id, or by the anti-counterfeit code that leads to it. */
    'GET /api/lottery': { params: { id?: Id; code?: string }; data: LotteryActivity }
    'POST /api/lottery/chance/add': {
      params: { lotteryId?: Id; inviteCode?: string; code?: string; type?: 'antifake_code' }
    }
    'POST /api/lottery/draw': { params: { id: Id; latitude?: number; longitude?: number }; data: DrawResult }
    /** Both tell their number of `pages`. */
    'GET /api/lottery/invitees': { params: Paging & { lotteryId: Id }; data: { avatar?: string }[] }
    'GET /api/lottery/winners': {
      params: Paging & { lotteryId: Id }
      data: { userName: string; awardName: string }[]
    }
    /** 0 still to be redeemed, 1 redeemed. */
    'GET /api/lottery/user/award/list': { params: Paging & { state: number }; data: UserAward[] }
  }
}

export interface LotteryActivity {
  id: number
  name?: string
  /** 0 not started, 1 running, else ended. */
  state: number
  /** In the order of the wheel's sectors. */
  awards?: LotteryAward[] | null
  decorate?: {
    backgroundImage?: string
    showShareBuddy?: Flag
    showWinner?: Flag
    shareCover?: string
    shareTitle?: string
  } | null
  userLotteryInfo?: { todayTotalCount?: number; todayAvailableCount?: number } | null
  /** Told when no draw is left. */
  useUpPrompt?: string
  /** The extra draws for each new user who comes through a shared link. */
  shareRegisteredObtainNum?: number
  requireLocation?: 'require' | 'optional' | (string & {})
  /** The description, line by line. */
  remark?: string[] | null
}

export interface LotteryAward {
  /** -1: no prize. */
  id: number
  name: string
  image?: string
}

/** "wx_cash" goes to the winner's WeChat change, any other to the wallet. */
type CashType = 'wx_cash' | (string & {})

export interface DrawResult extends LotteryAward {
  type?: 'cash' | (string & {})
  /** The amount is in fen. */
  cash?: { cashType: CashType; amount: number } | null
}

export interface UserAward {
  awardImage?: string
  awardName: string
  /** When it was won, as it is shown. */
  winedTime: string
  type: 'coupon' | 'cash' | 'other'
  /** Any other: not handed out yet. */
  awardState?: 'issued' | 'failed' | (string & {})
  /** Fen. */
  prizeAmount?: number
  cashType?: CashType
  /** What the prize is redeemed with. */
  code?: string | number
}
