/*
 * Turns the raw query of a payment result into typed values, and an order into the sentence that
 * thanks the buyer.
 */
import { awaitsOthers } from '@/areas/order/rules'
import type { OrderRecord } from '@/common/api/order'
import { decode } from '@/common/method/url'
import type { PageQuery } from '@/platform/pages'

export const PAYING = 2
export const PAID = 3

/**
 * An absent, zero or unreadable n_split_order counts as 1, while an absent pay_state becomes NaN,
 * which equals neither PAYING nor PAID.
 */
export function readResultQuery({ id = '', pay_state, err = '', n_split_order }: PageQuery) {
  return {
    id: id === 'null' || id === 'undefined' ? '' : decode(id),
    pay_state: Number(pay_state),
    err: decode(err),
    n_split_order: Number(n_split_order) || 1,
  }
}

export function paidMessage(order?: OrderRecord | null): string {
  // The first match wins, so a crowd order to be collected in person still gets the crowd text.
  if (order?.order_type === 'crowd') return '您已成功参与，请耐心等待商品众筹结果~'
  if (order && awaitsOthers(order)) return '您已成功参团，邀请好友可更快成团~'
  if (order?.order_type === 'reserve') return '您已下单成功'
  if (order?.logistics_type === 'selfTake') return '您已成功下单，我们将备好货等您来取~'
  if (order?.is_card_order) return '您已成功下单，请随时到店消费~'
  // Nothing is sent.
  if (order?.logistics_type === 'none') return '您已下单成功'
  return '您已成功下单，我们将尽快安排配送~'
}
