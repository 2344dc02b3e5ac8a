import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { companyAccount, postMoney, userAccount } from './accounts'
import { sum } from './amounts'
import { operation } from './atomically'
import { now } from './clock'
import { nextId } from './ids'

/** In the order of their numbers on the wire. */
export const AWARD_STATES = ['open', 'exchanging', 'exchanged', 'unbooked'] as const

export interface Award {
  readonly id: number
  readonly userId: number
  readonly giverId: number
  readonly amount: number
  readonly kind: string
  readonly orderNo?: string
  readonly time: number
  state: (typeof AWARD_STATES)[number]
  withdrawId?: number
}

/** The newest first. */
export const awards = memory((): Award[] => [])

/** An open award lies in the user's award account until it is exchanged. */
export const grantAward = operation((place, draft: Omit<Award, 'id' | 'time'>) => {
  const { userId, amount, kind, state } = draft
  awards(place).unshift({ ...draft, id: nextId(place), time: now(place) })
  if (state === 'open')
    postMoney(place, { from: companyAccount(), to: userAccount(userId, 'award'), amount, reason: kind })
})

/** Ties open awards of one awarder to a withdrawal, which must be of their sum. The money is the caller's to move. */
export function claimAwards(
  user: Place & { userId: number },
  awardIds: number[],
  withdrawal: { id: number; amount: number },
): Award[] {
  const claimed = awards(user).filter(
    ({ id, userId, state }) => awardIds.includes(id) && userId === user.userId && state === 'open',
  )
  if (!claimed.length || claimed.length !== awardIds.length) throw new Refusal(1, '奖励不存在或已申请兑换')
  if (new Set(claimed.map(({ giverId }) => giverId)).size > 1)
    throw new Refusal(400, '一次只能兑换同一发奖人的奖励')
  if (sum(claimed, ({ amount }) => amount) !== withdrawal.amount)
    throw new Refusal(400, '兑换金额与奖励金额不一致')
  for (const award of claimed) Object.assign(award, { state: 'exchanging', withdrawId: withdrawal.id })
  return claimed
}

/** The awards of a refused withdrawal can be exchanged again. */
export function settleAwards(place: Place, withdrawId: number, isPaid: boolean) {
  for (const award of awards(place))
    if (award.withdrawId === withdrawId) award.state = isPaid ? 'exchanged' : 'open'
}
