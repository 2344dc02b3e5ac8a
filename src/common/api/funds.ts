import type { AccountType, WithdrawType } from '../fundsConstants'
import type { Flag } from '.'

declare module '.' {
  interface Calls {
    'GET /api/vip/vip_balance': { data: BalanceRecord }
    'GET /api/shop/account/balance': { data: BalanceRecord }
    'GET /api/bank/accountinfo/get': {
      params: { type?: 'shop'; account_type?: 'shop' | 'zj' | 'wx' }
      data: WithdrawInfo
    }
    'GET /api/bank/card/list/V2': {
      params: { accountType: number; customerType: 'shop' | 'person' }
      data: BankCard[]
    }
    'GET /api/user/electric_sign/state': { params: { sign_type: number }; data: { state?: number } }
    'GET /api/salary/electric_sign/status': { data: { status?: number; url?: string } }
    'POST /api/gongmall/electric_sign/update': { data: Pick<BalanceRecord, 'electric_sign'> }
  }
}

/** The withdraw settings of an account. */
export interface WithdrawInfo {
  withdraw_type: WithdrawType
  /** The account uses the new withdraw page. */
  new_cash_out?: Flag
  type: AccountType
  customer_type?: string
}

/** Amounts are in fen. */
export interface BalanceRecord {
  amt_balance?: number
  amt_available?: number
  /** The e-sign of the payroll platform: 0 not needed, 1 signed, 2 not signed, 3 to be asked again. */
  electric_sign?: number
}

export interface BankCard {
  id: number
  bankName?: string
  cardNo?: string
  state?: number
}
