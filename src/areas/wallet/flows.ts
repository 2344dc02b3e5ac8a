import type { FundFlow } from '@/common/api/wallet'
import { serverDate } from '@/common/clock'
import { partsOf } from '@/common/method/instant'

/** As the server is asked for it. Without a month: the whole year. */
export interface FlowPeriod {
  year: string
  month?: string
}

export const thisYear = (): FlowPeriod => ({ year: String(partsOf(serverDate()).year) })

export const FLOW_PAGING = { pagenum: 14, transfer: 'camel' } as const

const FEES = ['提现手续费', '提现手续费退回']

/** A withdrawal has a page of its own; its fee has none. */
export const isWithdrawal = ({ tradeTypeStr, tradeType = '' }: FundFlow) =>
  tradeTypeStr === 'incwithdraw' || (tradeTypeStr === 'withdraw' && !FEES.includes(tradeType))
