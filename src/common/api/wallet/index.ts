import type { Flag, Id, Paging } from '..'
import type { SellingPolicy } from '../dealer'
import type { WithdrawSettings } from '../withdraw'

declare module '..' {
  interface Calls {
    'GET /api/bank/total_account_info': { data: WalletTotals & { list?: FundAccount[] | null } }
    'GET /api/policy/bank/allaccount': { data: WalletTotals & { policyList?: PoolAccount[] | null } }
    'GET /api/policy/bank/allaccount/byUserId': {
      params: { userId: Id }
      data: Calls['GET /api/policy/bank/allaccount']['data']
    }
    /** With `user_id`: the account of that member of the user's team. */
    'GET /api/bank/account_info': {
      params: { type?: Id; user_id?: Id; accountType?: 'shop'; giverUserId?: Id }
      data: FundAccount
    }
    'GET /api/policy/bank/account_info': {
      params: { type: Id; policyId: Id; user_id?: Id }
      data: FundAccount
    }
    /** The user's accounts that take money from the one named. */
    'GET /api/bank/rollout/list/account': { params: { accountType: Id }; data: FundAccount[] }

    /** Without `type`: of all accounts. */
    'GET /api/bank/bill_list': { params: FlowQuery; data: FundFlow[] }
    /** Without `policyId`: of all pools. */
    'GET /api/policy/bank/bill_list': { params: FlowQuery & { policyId?: Id }; data: FundFlow[] }
    'GET /api/bank/bill/detail': {
      params: FlowQuery & { trade_type?: string; account_type?: 'shop' }
      data: FundFlow[]
    }
  }
}

/** In fen. */
interface WalletTotals {
  amtTotal?: number | null
  amtAvailable?: number | null
}

/** Amounts are in fen. */
export interface FundAccount extends WithdrawSettings {
  accountId?: Id
  /** An `ACCOUNT_TYPE`. */
  type: number
  name?: string
  /** Below zero while a credit line is in use. */
  amtTotal?: number
  amtAvailable?: number
  isCredit?: Flag
  amtCredit?: number
  /** Handed on to the transfers as it came. */
  customerType?: string
  /** Of a pool's account. */
  policyId?: Id
  /** 0: a pool's account that isn't shown. */
  rechargeShow?: Flag
  rechargeEnable?: Flag
  /** 1: it can be recharged, within the limits that are above 0. */
  recharge?: number
  minAmtRecharge?: number
  maxAmtRecharge?: number
  /** 1: its flows can be opened. */
  transDetail?: Flag
  /** Into another of the user's own accounts. */
  rollOut?: Flag
  transfer?: Flag
  isSameLevelTransfer?: Flag
  applyRecharge?: Flag
  /** A junior's account can be debited, or credited. */
  strikeABalanceSub?: Flag
  rechargeToSub?: Flag
}

export type PoolAccount = FundAccount & SellingPolicy

interface FlowQuery extends Paging {
  year: Id
  /** None: the whole year. */
  month?: Id
  type?: Id
}

/** One movement of money. Amounts are in fen, below zero for what left. */
export interface FundFlow {
  id?: Id
  /** The amount in the flows of accounts, and in those of a balance. */
  amtTrade?: number
  amtCount?: number
  /** What it left in the account. */
  amtBalance?: number
  /** Its kind: the name that is shown, and a code such as "withdraw". */
  tradeType?: string
  tradeTypeStr?: string
  accountName?: string
  /** The number of the record behind it. */
  orderNo?: string
  createdAt?: string
}
