import { sum } from '../../model/amounts'
import type { Order, OrderItem } from '../../model/orders'
import type { Viewer } from '../order/roles'
import { worthOf } from '../order/worth'
import { fileAfterSale } from './filing'
import { takeStep } from './steps'

/** For a test: the buyer asks for the money of some lines, keeping the goods or not, and gets it. */
export function payBack(
  buyer: Viewer,
  order: Order,
  lines: readonly OrderItem[] = order.lines,
  { isReceived = true } = {},
) {
  const sale = fileAfterSale(buyer, order, {
    type: 'refund',
    reason: '其他原因',
    phone: '13800000001',
    isReceived,
    claims: lines.map(({ id: lineId, count }) => ({ lineId, count })),
    amount: sum(lines, (line) => worthOf(order, line, line.count)),
  })
  takeStep(buyer, sale, 'approve')
  takeStep(buyer, sale, 'payBack')
  return sale.amount
}
