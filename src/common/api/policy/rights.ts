/*
 * Types the calls that use up two rights of a share: choosing gifts and opening shops for agents.
 * The share's `exchangeItemId` runs through both groups, while the agent search and the jump
 * address do without it. A submitted gift answers with a coupon id, which the check and cancel
 * calls ask for. Adding a shop answers with a `Trade`, whose `transId` can then be exchanged for
 * the payment address.
 */
import type { Id, Paging } from '..'
import type { Trade } from '../pay'

type OfShare = { exchangeItemId: Id }

declare module '..' {
  interface Calls {
    'GET /api/policy/active/gift/summary': { params: OfShare; data: { packNum?: number; packUse?: number } }
    'GET /api/policy/active/gift/option': { params: OfShare & { shopId: Id }; data: GiftOption[] }
    'GET /api/policy/active/gift/record': { params: OfShare & { shopId: Id }; data: GiftRecord[] }
    'POST /api/policy/active/gift/cancel': { params: OfShare & { couponId: Id; orderId?: Id } }
    'POST /api/policy/active/gift/check': { params: OfShare & { goodsId: Id; couponId: Id } }
    'POST /api/policy/active/gift/submit': {
      params: OfShare & { goodsId: Id; specId: Id }
      data: { couponId: number }
    }

    'GET /api/active/shop/packNum': {
      params: OfShare
      /** `amount`: the fee of one opening. */
      data: { availableNum?: number; packNum?: number; packUse?: number; amount?: number }
    }
    'GET /api/active/shop/list': { params: OfShare & Paging & { activeId: Id }; data: ActiveShopRecord[] }
    'GET /api/active/shop/agent/list': { params: { queryStr: string }; data: FoundAgent[] }
    'POST /api/active/shop/add': {
      params: OfShare & { activeId: Id; userId: Id; phone?: string; payment?: string; paymentDetail?: string }
      data: Trade
    }
    /** Where a trade is paid in the browser. */
    'GET /api/common/jumpUrl': { params: { transId: Id }; data: string }
    'POST /api/policy/active/shop/cancel': {
      /**
       * The list's rows supply `activeShopId` and `tradeNo`; the activity and the share have to
       * come from the caller.
       */
      params: OfShare & { activeId: Id; activeShopId: Id; tradeNo: Id }
    }
  }
}

export interface GiftOption {
  goodsId: number
  goodsName?: string
  specId: number
  specName?: string
  price: number
  img?: string
  /** The pool through which it is paid. */
  policyId?: number
}

/**
 * Has the goods and spec ids of an option, so a record can be submitted without looking its option
 * up. `couponId` is optional here but required by the cancel call: test it first.
 */
export interface GiftRecord extends GiftOption {
  /** 1: held for the dealer, 2: bought. */
  giftState?: number
  /** The coupon that reserves it. */
  couponId?: number
  orderId?: number
}

export interface FoundAgent {
  userId: number
  phone?: string
  name?: string
  levelName?: string
}

/** A shop opened for an agent. */
export interface ActiveShopRecord {
  activeShopId: number
  tradeNo: Id
  name?: string
  phone?: string
  amount?: number
  /** 0: to be paid, 1: paid, 2: cancelled. */
  state?: number
  createTime?: string
}
