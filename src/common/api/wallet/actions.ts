import type { Flag, Id } from '..'
import type { ExtendField } from '../common'
import type { Coupon } from '../coupon'
import type { Trade, TradeParams } from '../pay'

// Every amount here is in fen, every password a digest.

declare module '..' {
  interface Calls {
    'POST /api/recharge/pay': {
      params: TradeParams & {
        /** 0: into an account, 1: into the pool `policyId`, 3: buys the plan `depositId`. */
        type?: number
        accountType: number
        amount: number
        policyId?: Id
        depositId?: Id
        /** Into this store card, by one of its rules. */
        storeCardId?: Id
        ruleId?: Id
      }
      data: Trade
    }
    'GET /api/bank/transfer': { params: TransferParams; changes: true }
    'GET /api/policy/bank/transfer': { params: TransferParams & { policyId: Id }; changes: true }
    /** Between the user's own accounts. */
    'POST /api/bank/transfer': {
      params: { fromAccountType: Id; toAccountType: Id; amount: number; pay_password: string }
    }
    'POST /api/policy/bank/recharge_to_sub': { params: JuniorParams }
    'POST /api/policy/bank/strike_a_balance_sub': { params: JuniorParams }

    /** `applyRechage` 1 or none: the superior decides, else the company. */
    'GET /api/page/extends/applyFields': {
      params: { pageName: string; accountType: number }
      data: { applyRechage?: number; pageExtFieldVoList?: ExtendField[] | null }
    }
    'GET /api/apply/audit/superior': {
      data: { userId?: Id; nickName?: string; image?: string; agentLevel?: string; phone?: string } | null
    }
    /** The bank accounts that an applicant may have paid into. */
    'GET /api/apply/audit/apply/receipt/list': {
      params: { accountType: number }
      data: { id: Id; bankName: string }[]
    }
    /** Answers with what the user is to be asked first, if anything. */
    'POST /api/apply/audit/submit/check': { params: ApplyParams; data: string | null; changes: false }
    'POST /api/apply/audit/submit': { params: ApplyParams }

    /** `state` 1: on sale. */
    'GET /api/stored/list': { params: { state: number }; data: DepositPlan[] }
    'GET /api/stored/detail': { params: { depositId: Id }; data: DepositDetail }
    /** The ids are joined by ",". */
    'GET /api/coupon/listbyids': { params: { couponIds: string }; data: Coupon[] }
  }
}

interface TransferParams {
  amount: number
  toUserId: Id
  fromAccountType: number
  toAccountType: number
  customerType?: string
  /** 2: to a member of the same level. */
  transferType?: number
  payPassword: string
}

interface JuniorParams {
  amount: number
  policyId?: Id
  toUserId: Id
  toAccountType: number
  payPassword: string
}

/** The values of an application's fields, by their names. Pictures are a list of addresses. */
export type ApplyProfile = Record<string, string | number | string[]>

interface ApplyParams {
  /** 0: for a recharge. */
  type: number
  amount: number
  accountType: number
  policyId?: Id
  applyProfile?: ApplyProfile
}

/** A top-up of the stored value that is on sale. */
export interface DepositPlan {
  depositId: Id
  payAmount: number
  /** What the company adds. */
  giftAmount?: number
}

export interface DepositDetail extends DepositPlan {
  description?: string
  couponEnable?: Flag
  /** The gift coupons, in their order. */
  couponIds?: Id[] | null
}
