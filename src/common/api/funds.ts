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
  /** The e-sign of the payroll platform: 0 not needed, 1 signed, 2 not signed, 3 to be asked again. */
  electric_sign?: number
}
