/*
 * Keeps the Chinese wording of after-sale types and states, and looks a type up by a string that
 * may be missing or unknown. `isOffered` builds on `afterSaleKind`: each kind names the setting in
 * the home config that hides it.
 */
import type { AfterSaleRecord, AfterSaleState, AfterSaleType } from '@/common/api/afterSale'
import type { MineConfig } from '@/common/api/home'
import { sum } from '@/common/method/number'

/** What each type of after-sale is called, wherever it stands. */
export const KINDS = {
  refund: {
    name: '我要退款(无需退货）',
    intro: '没收到货，或与卖家协商同意不用退货只退款',
    title: '申请退款',
    reasonTitle: '退款原因',
    word: '退款',
    label: '仅退款',
    icon: '/static/image/me/apply_refund.png',
    hiddenBy: 'hideRefund',
  },
  returned: {
    name: '我要退货退款',
    intro: '已收到货，需要退还已收到的货物',
    title: '申请退货',
    reasonTitle: '退货原因',
    word: '退货退款',
    label: '退货退款',
    icon: '/static/image/me/apply_returned.png',
    hiddenBy: 'hideReturned',
  },
  exchange: {
    name: '我要换货',
    intro: '已收到货，需要更换已收到的货物',
    title: '申请换货',
    reasonTitle: '换货原因',
    word: '换货',
    label: '仅换货',
    icon: '/static/image/me/apply_exchange.png',
    hiddenBy: 'hideExchange',
  },
} as const

export const TYPES: AfterSaleType[] = ['refund', 'returned', 'exchange']

export function afterSaleKind(type?: string) {
  // Searching the list, not indexing `KINDS`, narrows the string to a known type, so `undefined`
  // or a stray word gives `undefined` and no type error.
  const known = TYPES.find((one) => one === type)
  return known && KINDS[known]
}

export function isOffered(type: string, { order }: MineConfig) {
  const kind = afterSaleKind(type)
  // Only a truthy setting hides a type: `{ hideRefund: 1 }` gives false for 'refund'. An unknown
  // type or a config without `order` counts as offered.
  return !kind || !order?.[kind.hiddenBy]
}

export const STATE_TEXTS: Record<AfterSaleState, string> = {
  reviewing: '审核中',
  review_refused: '审核未通过',
  handling: '处理中',
  handle_refused: '拒绝处理',
  returning: '退货中',
  exchanging: '换货中',
  refunding: '退款中',
  completed: '已完成',
  canceled: '已取消',
}

export const claimedPieces = ({ items }: AfterSaleRecord) => sum(items, ({ submitNum }) => submitNum)
