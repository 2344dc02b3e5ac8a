import type { AccountType, WithdrawType } from '../../fundsConstants'
import type { Flag, Id, Paging } from '..'

// Amounts are in fen.

declare module '..' {
  interface Calls {
    'GET /api/bank/accountinfo/get': { params: { type?: 'shop'; account_type?: string }; data: WithdrawInfo }
    'GET /api/bank/new/cash_out_fee': {
      params: { amtTrade: number; accountType?: Id; customerType?: string }
      data: FeePreview
    }
    'POST /api/bank/new/cash_out': {
      params: {
        username?: string
        bankCardNo?: string
        amtAccount: number
        bankAccountType?: Id
        accountType?: 'shop'
        /** Joined by commas. */
        awardIds?: string
      }
    }
    'GET /api/bank/precashout': { params: { amt_count: number; account_type?: 'shop' }; data: PreCashOut }
    'POST /api/bank/cashout': {
      params: {
        username: string
        bank_card_no: string
        amt_count: number
        account_type?: 'shop'
        award_ids?: string
      }
    }
    /** `type` 0: one's own; else those to audit. `state` is the index of the tab. */
    'GET /api/bank/cash_out/list': {
      params: Paging & { state: number; type: Id }
      data: WithdrawApplication[]
    }
    /** `id` may also be the `orderNo` that a flow names. */
    'GET /api/bank/cash_out/info': { params: { id: Id }; data: WithdrawApplication }
    'POST /api/bank/cash_out/audit': {
      params: { withdrawId: Id; state: 1 | 3; picUrl: string[]; remark?: string }
    }
  }
}

declare module '../home' {
  interface MineConfig {
    withdraw?: {
      /** The card list has no tab for withdrawal, and the balance page no button. */
      hidden?: Flag
      /** The balance page doesn't tell of earnings that aren't credited yet; or their orders don't open. */
      hiddenNotArroved?: Flag
      notOrderDetail?: Flag
      phoneCanEdit?: Flag
      /** The text of the button that hands in promotion certificates. */
      uploadBtn?: string
    }
  }
}

export interface WithdrawTip {
  /** "%card%" stands for the card's last four digits. */
  text: string
  /** A text, or a table in lines and tabs. */
  detail?: string
  hasChange?: Flag
  hasUpload?: Flag
}

/** What a fund account tells of its withdrawals. */
export interface WithdrawSettings {
  withdrawType?: WithdrawType
  /** Where it is given, it is what can be withdrawn. */
  amtComparedWithdraw?: number | null
  /** Who pays an audited withdrawal. */
  parentInfo?: WithdrawPayer | null
  cashoutFeeTypeName?: string
  /** 0: `amtCashoutFee` is fen; 1: per cent. */
  cashoutFeeType?: number
  amtCashoutFee?: number
  cashoutFeeDetail?: string
  amtCashoutDown?: number
  /** 0: no limit. */
  amtCashoutTop?: number
  dayMaxCashoutTimes?: number
  isShowReserve?: Flag
  reserveAmount?: number
}

export interface WithdrawPayer {
  company?: boolean
  parentAvatar?: string
  parentName?: string
  parentLevelName?: string
  parentPhone?: string
}

/** The same as the balance road has it. */
export interface WithdrawInfo {
  withdraw_type: WithdrawType
  /** The account uses the new withdraw page. */
  new_cash_out?: Flag
  type: AccountType
  customer_type?: string
  amt_withdraw?: number
  amt_compared_withdraw?: number | null
  cashout_fee_type?: number | null
  amt_cashout_fee?: number
  cashout_fee_type_name?: string
  cashout_fee_detail?: string
  amt_cashout_down?: number
  amt_cashout_top?: number
  amt_month_cashout?: number
  /** The month's total from which a certification is needed. */
  amt_min_verify?: number | null
  /** 1: only the whole amount can be withdrawn. */
  withdraw_amt_type?: number
  /** 1: possible today; 0: done today. */
  is_cashout?: number | boolean
  is_show_reserve?: Flag
  reserve_amount?: number
}

interface FeePreview {
  amtFee?: number
  amtActual?: number
  cashoutTime?: string
}

export interface PreCashOut {
  cashout_fee?: number
  show_management?: Flag
  management_fee?: number
  show_tax?: Flag
  amt_tax?: number
  /** What arrives, and when. */
  amt_cashout?: number
  cashout_info?: string
}

export interface WithdrawApplication {
  id: Id
  orderNo?: string
  amtTrade?: number
  amtFee?: number
  amtActual?: number
  /** -1 failed, 0 waiting, 1 approved, 2 taken by the channel, 3 refused. */
  state?: number
  stateName?: string
  withdrawType?: Id
  /** The payment vouchers, joined by commas. */
  picUrl?: string
  remark?: string
  nickname?: string
  username?: string
  bankName?: string
  bankCardNo?: string
  createdTime?: string
}
