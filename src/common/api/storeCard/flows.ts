import type { Id, Paging } from '..'

declare module '..' {
  interface Calls {
    'GET /api/store/card/store/flow/list': {
      params: Paging & StoreFlowFilter & { cardId: Id; operateState: number }
      data: StoreFlowRecord[]
      atWork: true
    }
    'GET /api/store/activity/flow/list': {
      params: Paging & { cardId: Id; activityId: Id }
      data: StoreFlowRecord[]
      atWork: true
    }
    /** The user's own card; with `userId`, a customer's. */
    'GET /api/store/card/user/flow/list': {
      params: Paging & { cardId: Id; userId?: Id }
      data: CardFlowRecord[]
    }
  }
}

export interface StoreFlowFilter {
  /** Part of the holder's or the operator's name. */
  username?: string
  operateType?: string
  rechargeType?: string
  rechargeBeginTime?: string
  rechargeEndTime?: string
}

interface FlowRecord {
  operatorName?: string
  tradeTime?: string
  remark?: string
  /** The voucher. */
  pic?: string
}

/** Amounts are in fen, and never negative. */
export interface StoreFlowRecord extends FlowRecord {
  /** "recharge", "pay" or "refund". */
  operateType?: string
  /** "common" by the holder, "redeem" by pass-codes, "proxy" by staff. */
  rechargeType?: string
  rechargeAccountChange?: number
  /** The bonus within it. */
  returnAccountChange?: number
  userName?: string
}

export interface CardFlowRecord extends FlowRecord {
  /** As `operateType` of the store's flows. */
  type?: string
  amount?: number
  /** The bonus within it. */
  giveAmount?: number
}
