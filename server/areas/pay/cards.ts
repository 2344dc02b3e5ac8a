import { grantCredit, OUTSIDE, postMoney, userAccount } from '../../model/accounts'
import { worldOpened } from '../../model/signal'
import { memory } from '../../world'

export interface BoundCard {
  id: number
  userId: number
  number: string
  /** The bank says no to whatever it is to pay. */
  isDeclined?: boolean
}

/** The cards that are bound for quick pay. An order is paid with the user's first. */
export const boundCards = memory(({ companyId: first }): BoundCard[] => [
  { id: first + 11, userId: first + 1, number: '6225 **** **** 8001' },
  { id: first + 12, userId: first + 1, number: '6217 **** **** 4444', isDeclined: true },
  { id: first + 13, userId: first + 4, number: '6228 **** **** 4444', isDeclined: true },
])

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
  for (const [at, card] of storeCards(place).entries())
    postMoney(place, {
      from: OUTSIDE,
      to: storeCardAccount(card),
      amount: 2000 * (at + 1),
      reason: '期初余额',
    })
})
