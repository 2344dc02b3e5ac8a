declare module '.' {
  interface Calls {
    'GET /api/vip/vip_balance': { data: BalanceRecord }
    'GET /api/shop/account/balance': { data: BalanceRecord }
  }
}

/** Amounts are in fen. */
export interface BalanceRecord {
  amt_balance?: number
  amt_available?: number
  /** The same two, as the balance page reads them. */
  amt_account?: number
  amt_withdraw?: number
  /** Earnings are settled monthly, and `amt_wait_settlement` waits for that. */
  pending_settlement?: boolean
  amt_wait_settlement?: number
  /** Earnings of orders that aren't credited yet. */
  amt_not_arrived?: number
  /** The e-sign of the payroll platform: 0 not needed, 1 signed, 2 not signed, 3 to be asked again. */
  electric_sign?: number
}
