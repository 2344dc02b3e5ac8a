import type { Id } from '@/common/api'
import type { WithdrawPayer } from '@/common/api/withdraw'
import type { BankCard } from '@/common/api/withdraw/cards'
import { WITHDRAW_TYPE as W } from '@/common/fundsConstants'

export interface Road {
  /** Somebody pays by hand: there is a payer, and no fee or tips. */
  isAudited?: boolean
  /** "company": needed only where the company pays. Needed unless said otherwise. */
  card?: 'optional' | 'company' | 'none'
  /** It takes only the cards of this `type`, which are bound on its own form. */
  cardType?: number
}

const ROADS: Record<Id, Road> = {
  [W.GONGMAIL]: { cardType: 2 },
  [W.NO_BANKCARD_COMPANY_AUDIT]: { isAudited: true, card: 'optional' },
  [W.BANKCARD_COMPANY_AUDIT]: { isAudited: true },
  [W.NO_BANKCARD_PARENT_AUDIT]: { isAudited: true, card: 'company' },
  [W.BANKCARD_PARENT_AUDIT]: { isAudited: true },
  [W.PAY_ZHONGJIN]: { cardType: 3 },
  [W.AWARD]: { isAudited: true, card: 'company' },
  [W.PAY_WX_MERCHANT_TRANSFER]: { card: 'none' },
  [W.PAY_WX_MERCHANT_TRANSFER_WITH_AUDIT]: { card: 'none' },
}

export const roadOf = (withdrawType?: Id): Road => ROADS[Number(withdrawType)] ?? {}

/** Those of an account's cards that its road pays to. */
export function usableCards(cards: BankCard[] | null | undefined, withdrawType?: Id): BankCard[] {
  const { cardType } = roadOf(withdrawType)
  return (cards ?? []).filter(({ type }) => !cardType || type === cardType)
}

export const needsCard = ({ card }: Road, payer?: WithdrawPayer | null) =>
  card === 'company' ? !!payer?.company : !card
