/*
 * Rounds the total shown for a purchase and words its payment steps; sums are in fen and become
 * yuan in the texts.
 */
import type { StockLine } from '@/areas/warehouse/lines'
import type { StockPurchase } from '@/common/api/warehouse'
import { getYuan } from '@/common/filters'
import { sum } from '@/common/method/number'

/** In fen: above 5 yuan in whole yuan, above 1000 in whole tens. What is paid is the server's own sum. */
export function shownTotal(lines: StockLine[]): number {
  const total = sum(lines, ({ _num = 0, price = 0 }) => _num * price)
  // Exactly 500 stays in fen; 549 becomes 500, 550 becomes 600, and 100500 becomes 101000.
  const unit = total > 100_000 ? 1000 : total > 500 ? 100 : 1
  return Math.round(total / unit) * unit
}

export const splitText = ({ amtTotal, maxEachPayAmt, totalPayTime }: StockPurchase) =>
  `本次订单金额${getYuan(amtTotal)}元，超过支付额度限制${getYuan(maxEachPayAmt)}元/笔，需分成${totalPayTime}次支付哦。`

export function nextText({ currPayTime, amtTotal, amtPayment }: StockPurchase) {
  // `currPayTime` is the part about to be paid, so 3 means two are done.
  const paid = (currPayTime ?? 1) - 1
  const lead = paid > 0 ? `您已成功支付第 ${paid} 笔，再支付` : '支付'
  return `${lead} ${getYuan(amtTotal - (amtPayment ?? 0))}元   即可完成哦。`
}

/**
 * Missing numbers count as part 1 of 1.
 */
export const isLastPayment = ({ currPayTime, totalPayTime, amtPayment, amtTotal }: StockPurchase) =>
  (currPayTime ?? 1) >= (totalPayTime ?? 1) || (amtPayment ?? 0) >= amtTotal
