import type { Flag, Id, Paging } from '..'
import type { GoodsRecord } from '../goods'

declare module '..' {
  interface Calls {
    /** With `userId`, a seller asks for a customer's cards. */
    'GET /api/store/card/user/cards': { params: { userId?: Id }; data: StoreCard[] }
    'GET /api/store/card/user/cards_external': Calls['GET /api/store/card/user/cards']
    'GET /api/store/card/self': {
      data: {
        currStoreCard?: { storeCardList?: StoreCard[] | null } | null
        otherStoreCard?: StoreCard[] | null
      }
    }
    /** The cards of the store in which the user works. */
    'GET /api/store/card': { params: Paging; data: StoreCard[]; atWork: true }
    'GET /api/store/card/detail': { params: { cardId: Id }; data: StoreCard; atWork: true }
    /** In fen. */
    'GET /api/store/card/flowAmount': { params: { cardId: Id }; data: number; atWork: true }
    'GET /api/store/card/apply/goods/list': {
      params: Paging & { goodsApplyType?: string; bizIds?: string }
      data: GoodsRecord[]
    }
    'GET /api/store/activity/list': {
      params: { cardId: Id; activityState: number }
      data: CardActivity[]
      atWork: true
    }
    'GET /api/store/activity/detail': {
      params: { cardId: Id; activityId: Id }
      data: CardActivity
      atWork: true
    }
    'POST /api/store/activity/participation': {
      params: { cardId: Id; activityId: Id; participate: boolean }
      atWork: true
    }
    'GET /api/store/card/recharge/detail': { params: { cardId: Id }; data: RechargeDetail }
    /** Staff put money on a customer's card. */
    'POST /api/store/card/recharge/guide/recharge': {
      params: { amtRecharge: number; pic?: string; remark?: string; cardId: Id; userId: Id }
      atWork: true
    }
    /** `codeName` and `codeList` are the text as it was typed, one code a line. */
    'POST /api/store/card/redeem_code/query': {
      params: { cardId: Id; codeName: string }
      data: RedeemCheck
      changes: false
    }
    'POST /api/store/card/redeem_code/submit': { params: { cardId: Id; codeList: string } }
  }
}

export interface StoreCard {
  cardId: Id
  shopName?: string
  cardName?: string
  /** Its balance, in fen; for staff, that of all its holders. */
  amount?: number
  /** "every_shop", "single_shop" or "cross_shop". */
  cardType?: string
  /** Whether its holder can recharge it: 1 or 0. */
  rechargeEnable?: Flag | null
  /** Unless it is "all", the card pays only for what `goodsApplyList` names. */
  goodsApplyType?: string
  goodsApplyList?: Id[] | string | null
  /** Explain the flow amount and the type. */
  flowAmountTips?: string
  cardTypeTips?: string
}

/** Amounts are in fen. */
export interface RechargeRule {
  ruleId: Id
  rechargeAmount: number
  /** Comes on top. */
  giveAmount?: number
  vip?: { vipLevelName?: string } | null
  agent?: { agentLevelName?: string } | null
  coupons?: { couponName?: string }[] | null
}

export interface CardActivity {
  activityId: Id
  activityName?: string
  /** 0 not started, 1 running, 2 ended. */
  activityState?: number | string
  /** Seconds, milliseconds or date-time texts. */
  timeLimit?: { beginTime?: number | string; endTime?: number | string } | null
  /** The store takes part. */
  participated?: Flag
  activityRule?: RechargeRule[] | null
  /** What it has brought, with the explanation of each figure. Amounts are in fen. */
  rechargeAmount?: number
  rechargeAmountTips?: string
  giveAmount?: number
  giveAmountTips?: string
  userCount?: number
  userCountTips?: string
}

export interface RechargeDetail extends StoreCard {
  activityList?: CardActivity[] | null
  /** The card's own rules, for when no activity applies. */
  storeRule?: RechargeRule[] | null
}

interface RedeemCheck {
  /** The number of valid codes. */
  scuessCodeNum?: number | null
  failCodeNum?: number | null
  /** What the valid ones are worth, in fen. */
  moneyNum?: number | null
}
