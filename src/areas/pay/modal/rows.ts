import type { PayWayEntry, QuickCard } from '@/common/api/pay'
import { getSum } from '@/common/filters/money'
import { rememberForUser } from '@/common/store/memory'
import type { BusinessWay } from '../types'
import { cardTip, codesOf, isQuickPay, keyOf } from '../ways'

function toRow(entry: PayWayEntry, bindCardInfo: QuickCard | null): BusinessWay {
  const way = { ...codesOf(entry), bindCardInfo, amtAvailable: entry.amtAvailable }
  const isAddCard = isQuickPay(way) && !bindCardInfo
  const tip = way.paymentProcessType === 'balance' ? `(￥${getSum(entry.amtAvailable)})` : cardTip(way)
  return { ...way, isAddCard, name: isAddCard ? '添加银行卡' : (entry.name ?? '') + tip }
}

/** Each bound card is a row. A way that lists its cards ends with the row that adds one. */
export const toRows = (entries: PayWayEntry[]): BusinessWay[] =>
  entries.flatMap((entry) => {
    const { bindCardInfo, bindCardList } = entry
    if (!isQuickPay(codesOf(entry))) return toRow(entry, null)
    const cards = bindCardList?.length ? bindCardList : bindCardInfo ? [bindCardInfo] : []
    return [...cards, ...(bindCardList !== undefined ? [null] : [])].map((card) => toRow(entry, card))
  })

export function keyOfRow(row: BusinessWay) {
  const { account_card_id, bank_card_no } = row.bindCardInfo ?? {}
  return `${keyOf(row)} ${account_card_id ?? bank_card_no ?? ''}`
}

/** The way chosen last, in whichever business sheet. */
export const lastWay = rememberForUser(() => ({ key: '' }))
