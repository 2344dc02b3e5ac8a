import { companyAccount, flowsOf, OUTSIDE, postMoney } from '../../model/accounts'
import { operation } from '../../model/atomically'
import { memory, type Place } from '../../world'
import { type Card, cardAccount } from './cards'

/** What the account's flow doesn't tell of money that was put on a card. */
export interface TopUp {
  source: 'common' | 'redeem' | 'proxy'
  bonus?: number
  activityId?: number
  operatorId?: number
  remark?: string
  pic?: string
}

export interface Movement extends Partial<TopUp> {
  id: number
  type: 'recharge' | 'pay' | 'refund'
  userId: number
  time: number
  /** Without the bonus. */
  amount: number
}

const BONUS = '储值卡赠金'

/** By the id of the flow. */
const topUps = memory(() => new Map<number, TopUp>())

/** Tells what the money was that has just arrived on a card, and adds its bonus. */
export const noteTopUp = operation((place, card: Card, userId: number, note: TopUp) => {
  const to = cardAccount(card, userId)
  const [arrived] = flowsOf(place, to)
  if (arrived) topUps(place).set(arrived.id, note)
  postMoney(place, { from: companyAccount(), to, amount: note.bonus ?? 0, reason: BONUS })
})

/** For money that no payment brings: staff have taken it at the counter, or the company gives it for codes. */
export const topUp = operation((place, card: Card, userId: number, amount: number, note: TopUp) => {
  const from = note.source === 'redeem' ? companyAccount() : OUTSIDE
  postMoney(place, { from, to: cardAccount(card, userId), amount, reason: '储值卡充值' })
  noteTopUp(place, card, userId, note)
})

/** Read from the holders' accounts, the newest first. */
export function movementsOf(place: Place, card: Card, userIds = card.holderIds): Movement[] {
  const ofHolder = (userId: number) =>
    flowsOf(place, cardAccount(card, userId))
      .filter(({ reason }) => reason !== BONUS)
      .map(({ id, time, amount, change }): Movement => {
        const note = topUps(place).get(id)
        return { ...note, id, userId, time, amount, type: note ? 'recharge' : change < 0 ? 'pay' : 'refund' }
      })
  return userIds.flatMap(ofHolder).sort((one, other) => other.time - one.time || other.id - one.id)
}
