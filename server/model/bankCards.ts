import { Refusal } from '../endpoint'
import { memory } from '../world'
import { nextId } from './ids'
import type { Shopper } from './purchases'

/** What a card was bound for, with its number on the wire. */
export const CARD_KINDS = { bank: 1, gongmall: 2, zhongjin: 3, quick: 4, yqh: 5, lhx: 6 } as const

export type CardKind = keyof typeof CARD_KINDS

export interface Card {
  id: number
  userId: number
  /** It serves the account of the user's shop. */
  isShop: boolean
  kind: CardKind
  username: string
  idCard: string
  bankName: string
  number: string
  phone: string
}

/** The issuers, by the first digits of a number. */
export const BANKS = [
  { prefix: '6225', bankName: '招商银行', isCredit: false },
  { prefix: '6217', bankName: '中国建设银行', isCredit: false },
  { prefix: '6222', bankName: '中国工商银行', isCredit: false },
  { prefix: '6228', bankName: '中国农业银行', isCredit: false },
  { prefix: '6259', bankName: '交通银行', isCredit: true },
]

export const issuerOf = (number: string) => BANKS.find(({ prefix }) => number.startsWith(prefix))

export const maskedNumber = ({ number }: Card) => `${number.slice(0, 4)} **** **** ${number.slice(-4)}`

/** The bank says no to whatever it is to pay or take. */
export const isDeclined = ({ number }: Pick<Card, 'number'>) => number.endsWith('4444')

/** The main user's card for withdrawal is of the company's payroll platform, if it has one. */
const MAIN_KINDS: Record<string, CardKind> = { agent: 'gongmall', commission: 'yqh', live: 'lhx' }

const cards = memory(({ companyId, people, config }): Card[] => {
  const seeds: [digit: number, kind: CardKind, number: string, isShop?: boolean][] = [
    [1, 'quick', '6225880137568001'],
    [1, 'quick', '6217001540024444'],
    [4, 'quick', '6228480402564444'],
    [1, MAIN_KINDS[config.app?.purpose ?? ''] ?? 'bank', '6222021202036688'],
    [4, 'bank', '6228480402561357', true],
    [11, 'bank', '6217001540023579'],
  ]
  return seeds.map(([digit, kind, number, isShop = false], at) => {
    const userId = companyId + digit
    const { nickname = '', phone = '' } = people.find(({ info }) => info.user_id === userId)?.info ?? {}
    const holder = { username: nickname, phone, idCard: `33010619930520002${digit % 10}` }
    return {
      id: companyId + 11 + at,
      userId,
      isShop,
      kind,
      number,
      bankName: issuerOf(number)?.bankName ?? '',
      ...holder,
    }
  })
})

export const cardsOf = (user: Shopper) => cards(user).filter(({ userId }) => userId === user.userId)

/** An order is paid with the first. */
export const quickCardsOf = (user: Shopper) => cardsOf(user).filter(({ kind }) => kind === 'quick')

export const payoutCardsOf = (user: Shopper, isShop: boolean) =>
  cardsOf(user).filter((card) => card.kind !== 'quick' && card.isShop === isShop)

export function findOwnCard(user: Shopper, id: number) {
  const card = cardsOf(user).find((one) => one.id === id)
  if (!card) throw new Refusal(404, '银行卡不存在')
  return card
}

export type CardDetails = Omit<Card, 'id' | 'userId'>

/** Binds a card, or puts it in the place of an earlier one. A payroll platform pays to one card only. */
export function bindCard(user: Shopper, details: CardDetails, replaced?: Card) {
  const { kind, isShop, number } = details
  const alike = cardsOf(user).filter((card) => card.kind === kind && card.isShop === isShop)
  const old = replaced ?? (['gongmall', 'yqh', 'lhx'].includes(kind) ? alike[0] : undefined)
  if (alike.some((card) => card !== old && card.number === number)) throw new Refusal(1, '该银行卡已绑定')
  if (old) Object.assign(old, details)
  else cards(user).push({ ...details, id: nextId(user), userId: user.userId })
}

export function removeCard(user: Shopper, id: number) {
  cards(user).splice(cards(user).indexOf(findOwnCard(user, id)), 1)
}
