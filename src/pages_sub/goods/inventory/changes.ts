/*
 * Turns stock change types and counts into what a list of changes needs: a Chinese label, the
 * address of the page behind an entry, and a number with its sign.
 */
import type { Id } from '@/common/api'
import type { ChangeType, StockChangeLog } from '@/common/api/inventory'
import { pageAddress } from '@/common/method/url'

const DETAIL = '/pages_sub/goods/inventory_record_detail'

export const CHANGE_TEXTS: Record<ChangeType, string> = {
  in: '入库',
  out: '出库',
  deliver: '发货',
  order_in: '订单入库',
  transfer_in: '调拨入库',
  transfer_out: '调拨出库',
  count: '盘点调整',
  self_use_out: '自用出库',
  scan_sale_out: '扫码销售出库',
  scan_self_out: '自用扫码出库',
  scan_return_in: '扫码退货入库',
  scan_distribution_out: '扫码分销出库',
}

export const countAddress = (id?: Id) => pageAddress(DETAIL, { id })

export function changeAddress({ changeType, orderId, countId, logId }: StockChangeLog) {
  // Deliveries and order receipts open their order; the other types open the stock record.
  if (changeType === 'deliver' || changeType === 'order_in')
    return pageAddress('/pages/me/order_detail', { whose: 'purchase', id: orderId })
  // A count is looked up by its own id, the rest by log id.
  return changeType === 'count' ? countAddress(countId) : pageAddress(DETAIL, { logId })
}

/**
 * 3 becomes "+3"; -3 and 0 stay as they are.
 */
export const signed = (count: number) => (count > 0 ? `+${count}` : String(count))
