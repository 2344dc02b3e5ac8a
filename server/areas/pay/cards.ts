/*
 * Gives one user of an agent company three store cards, and posts an opening balance to each when
 * a world opens. A card's `id` and `userId` name its account through `storeCardAccount`, so the
 * card itself carries no balance. For a company with another purpose the list is empty and no card
 * money is posted.
 */
import { grantCredit, OUTSIDE, postMoney, userAccount } from '../../model/accounts'
import { worldOpened } from '../../model/signal'
import { memory } from '../../world'

export interface HeldStoreCard {
  /** Also names its account. */
  id: number
  userId: number
  name: string
  /** Why it can't pay now. */
  hindrance?: string
}

export const storeCards = memory(({ companyId: first, config }): HeldStoreCard[] => {
  if (config.app?.purpose !== 'agent') return []
  const userId = first + 1
  return [
    { id: first + 21, userId, name: '通用储值卡' },
    { id: first + 22, userId, name: '生日礼卡' },
    { id: first + 23, userId, name: '湖滨店专享卡', hindrance: '该卡仅限湖滨店使用' },
  ]
})

export const storeCardAccount = ({ userId, id }: HeldStoreCard) => userAccount(userId, 'storeCard', id)

worldOpened.listen((place) => {
  // The dealer who owns a shop may overdraw the second pool.
  const pool = place.tenant.pools[1]
  if (pool) grantCredit(place, userAccount(place.tenant.companyId + 4, 'pool', pool.id), 2_000_000)
  // `at` counts from 0, so the three cards open with 2000, 4000 and 6000 in the order of the list.
  for (const [at, card] of storeCards(place).entries())
    postMoney(place, {
      from: OUTSIDE,
      to: storeCardAccount(card),
      amount: 2000 * (at + 1),
      reason: '期初余额',
    })
})
