import type { Id, Paging } from '.'

declare module '.' {
  interface Calls {
    'GET /api/vip/vip_balance': { data: BalanceRecord }
    'GET /api/shop/account/balance': {
      params: { accountType?: ShopAccountKind }
      data: BalanceRecord & Partial<ShopBalance>
    }
    'GET /api/shop/account/bills': { params: Paging & BillFilter; data: { bills: ShopBill[] } }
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

/** The shop's own account, or the one it has at 中金 or at WeChat. */
export type ShopAccountKind = 'shop' | 'zj' | 'wx'

/** Amounts are in fen. */
export interface ShopBalance {
  amt_account: number
  amt_withdraw: number
  /** Paid for orders that aren't settled yet. */
  amt_not_arrived: number
}

interface BillFilter {
  accountType: ShopAccountKind
  /** 0 pending, 1 settled. */
  settleState: number
  /** The kind of order; empty: all. */
  recordType?: string
  startDate?: string
  endDate?: string
}

export interface ShopBill {
  orderId: Id
  orderNo: string
  payment: string
  recordType: string
  /** Where the money came in: "shop", "zj", "wx" or "ali". */
  source?: string
  merchantName?: string
  orderState: number
  /** Fen, after refunds. */
  amount: number
  date: string
}
