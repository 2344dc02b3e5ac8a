import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { checkWhole } from './amounts'
import { operation } from './atomically'
import { now } from './clock'
import { nextId } from './ids'

/** The types of account, with their numbers on the wire. Points count in points, all others in fen. */
export const ACCOUNT_TYPES = {
  common: 0,
  freight: 1,
  pending: 2,
  goods: 3,
  award: 4,
  whale: 5,
  deposit: 6,
  fee: 7,
  stored: 8,
  hidden: 9,
  pool: 10,
  zhongjin: 11,
  storeCard: 12,
  points: 100,
} as const

export type AccountType = keyof typeof ACCOUNT_TYPES

/** "escrow" keeps what was paid for orders until they are completed; "outside" is every bank and provider. */
type Owner = `user:${number}` | `shop:${number}` | 'company' | 'escrow' | 'outside'

/** Names an account. Each exists as soon as it is named, with nothing in it. */
export interface AccountKey {
  readonly owner: Owner
  readonly type: AccountType
  /** The pool of a pool's account, or the card of a store card's. */
  readonly poolId?: number
  /** The part of the account that is set aside, as for a withdrawal that waits for its audit. */
  readonly isHeld?: boolean
}

export const userAccount = (userId: number, type: AccountType = 'common', poolId?: number): AccountKey => ({
  owner: `user:${userId}`,
  type,
  poolId,
})
export const shopAccount = (shopId: number, type: AccountType = 'common'): AccountKey => ({
  owner: `shop:${shopId}`,
  type,
})
export const companyAccount = (type: AccountType = 'common'): AccountKey => ({ owner: 'company', type })
export const heldPart = (account: AccountKey): AccountKey => ({ ...account, isHeld: true })
export const ESCROW: AccountKey = Object.freeze({ owner: 'escrow', type: 'common' })
export const OUTSIDE: AccountKey = Object.freeze({ owner: 'outside', type: 'common' })

export interface Posting {
  from: AccountKey
  to: AccountKey
  amount: number
  /** In the words that the flows show. */
  reason: string
  orderId?: number
  /** For what is owed whether it is there or not, such as a refund. */
  mayOverdraw?: boolean
}

/** A posting as one account sees it. */
export interface Flow extends Readonly<Posting> {
  readonly id: number
  readonly time: number
  readonly change: number
  readonly after: number
}

interface Book {
  id: number
  key: AccountKey
  /** How far it may go below zero. */
  credit: number
  /** The flows are all there is: the balance is what the last one left. */
  flows: Flow[]
}

const books = memory(() => new Map<string, Book>())

const nameOf = ({ owner, type, poolId, isHeld }: AccountKey) => `${owner} ${type} ${poolId ?? 0} ${!!isHeld}`

function bookOf(place: Place, key: AccountKey): Book {
  const book = books(place).get(nameOf(key)) ?? { id: nextId(place), key, credit: 0, flows: [] }
  books(place).set(nameOf(key), book)
  return book
}

const balanceOf = (place: Place, key: AccountKey) => books(place).get(nameOf(key))?.flows.at(-1)?.after ?? 0

/** `available` is below zero while a credit line is in use; `total` counts what is held too. */
export function readAccount(place: Place, key: AccountKey) {
  const { id, credit } = bookOf(place, key)
  const available = balanceOf(place, key)
  const held = key.isHeld ? 0 : balanceOf(place, heldPart(key))
  return { id, available, held, total: available + held, credit }
}

/** The newest first. They sum to what is available. */
export const flowsOf = (place: Place, key: AccountKey): Flow[] => bookOf(place, key).flows.toReversed()

/** The accounts that have been named so far, their held parts included. */
export const allAccounts = (place: Place): AccountKey[] => [...books(place).values()].map(({ key }) => key)

export function grantCredit(place: Place, key: AccountKey, credit: number) {
  checkWhole(credit, '金额')
  bookOf(place, key).credit = credit
}

/** Seeds are planted area by area, each with its past. This lets every balance follow from the flow before it. */
export function sortFlows(place: Place) {
  for (const book of books(place).values()) {
    let after = 0
    book.flows = book.flows
      .toSorted((one, other) => one.time - other.time)
      .map((flow) => {
        after += flow.change
        return Object.freeze({ ...flow, after })
      })
  }
}

const isBottomless = ({ owner }: AccountKey) => owner === 'company' || owner === 'outside'

function enter(place: Place, key: AccountKey, change: number, posting: Posting) {
  const { credit, flows } = bookOf(place, key)
  const after = balanceOf(place, key) + change
  if (change < 0 && after < -credit && !posting.mayOverdraw && !isBottomless(key))
    throw new Refusal(1, key.type === 'points' ? '积分不足' : '余额不足')
  flows.push(Object.freeze({ ...posting, id: nextId(place), time: now(place), change, after }))
}

/** Moves money or points: what leaves one account arrives in another. */
export const postMoney = operation((place, ...postings: Posting[]) => {
  for (const posting of postings) {
    const { from, to, amount } = posting
    checkWhole(amount, '金额')
    if (nameOf(from) === nameOf(to)) throw new Refusal(400, '转出与转入账户不能相同')
    if ((from.type === 'points') !== (to.type === 'points')) throw new Error('Points are not money')
    if (!amount) continue
    enter(place, from, -amount, posting)
    enter(place, to, amount, posting)
  }
})
