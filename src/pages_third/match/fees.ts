/*
 * Holds the wording and the next step of each state in a freight check, and turns a day's fees
 * into labelled cells.
 */
import type { FeeCheckState, FeeFigures } from '@/common/api/freight/check'
import { getSum } from '@/common/filters/money'
import { isGiven } from '@/common/method/record'

/** A day that is still open has a button, and the state that follows it. */
export const DAY_STATES: Record<FeeCheckState, { name: string; button?: string; next?: FeeCheckState }> = {
  TO_PAY: { name: '待支付', button: '确认支付', next: 'PAY_COMPLETED' },
  PAY_COMPLETED: { name: '已支付' },
  TO_REFUND: { name: '待退款', button: '确认退款', next: 'REFUND_COMPLETED' },
  REFUND_COMPLETED: { name: '已退款' },
}

/**
 * The difference has no sign: 12 paid and 10 actual give 2, as do 10 and 12. If either fee is
 * missing, null goes to `getSum` in place of a number.
 */
export const feeCells = ({ paidFee, actualFee }: FeeFigures) => [
  { label: '已收运费(元)', value: getSum(paidFee) },
  { label: '实际运费(元)', value: getSum(actualFee) },
  {
    label: '差额(元)',
    value: getSum(
      isGiven(paidFee) && isGiven(actualFee) ? Math.abs(Number(actualFee) - Number(paidFee)) : null,
    ),
  },
]
