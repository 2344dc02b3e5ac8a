import { describeLines } from '@/areas/pay/detours'
import type { MiniPayment } from '@/areas/pay/types'
import type { OrderRecord } from '@/common/api/order'
import { decode } from '@/common/method/url'

/** The record of a link's `obj`; nothing when that is none. */
export function readMiniPayment(obj = ''): MiniPayment | undefined {
  try {
    const record = JSON.parse(decode(obj))
    return record && typeof record === 'object' ? record : undefined
  } catch {
    return undefined
  }
}

export function toMiniPayment({
  order_id,
  items,
  amt_total = 0,
  payment,
  payment_detail,
}: OrderRecord): MiniPayment {
  return { order_id, ...describeLines(items), total: amt_total / 100, payment, payment_detail }
}
