import type { Paging } from '..'

declare module '..' {
  interface Calls {
    'GET /api/logistics_fee/verification/list': { data: FeeCheckDay[] }
    'POST /api/logistics_fee/verification/confirm': { params: { date: string } }
    /** `selectKey` is what is searched for. */
    'GET /api/logistics_fee/verification/detail': {
      params: Paging & { date: string; selectKey?: string }
      data: FeeCheckOrder[]
    }
  }
}

export type FeeCheckState = 'TO_PAY' | 'PAY_COMPLETED' | 'TO_REFUND' | 'REFUND_COMPLETED'

export interface FeeFigures {
  /** The freight that buyers have paid, in fen. */
  paidFee?: number
  /** What the carrier has charged, in fen. */
  actualFee?: number
}

export interface FeeCheckDay extends FeeFigures {
  date: string
  state: FeeCheckState
  orderNum?: number
}

export interface FeeCheckOrder extends FeeFigures {
  orderNo: string
  receiver?: string
  createTime?: string
}
