import type { Channel } from '@/common/api/pay'
import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { type AccountKey, ESCROW, OUTSIDE, postMoney, userAccount } from './accounts'
import { checkWhole, sum } from './amounts'
import { operation } from './atomically'
import { MINUTE, now } from './clock'
import { nextId } from './ids'
import { signal, timePassed } from './signal'

interface ChannelTraits {
  /** On offer, on a combined payment and at the provider. */
  name: string
  /**
   * Who decides how it ends: an account at once, the bank after a moment, the payer at the provider (see
   * providers.ts), or staff who confirm the receipt.
   */
  endedBy: 'account' | 'bank' | 'payer' | 'staff'
}

export const CHANNELS: Record<Channel, ChannelTraits> = {
  wxpay: { name: '微信支付', endedBy: 'payer' },
  alipay: { name: '支付宝', endedBy: 'payer' },
  alipayH5: { name: '支付宝网页支付', endedBy: 'payer' },
  zhongjin: { name: '银行卡快捷支付', endedBy: 'bank' },
  zjScanWxPay: { name: '微信扫码支付', endedBy: 'payer' },
  ZjScanAliPay: { name: '支付宝扫码支付', endedBy: 'payer' },
  zjReverseScanWxPay: { name: '扫付款码', endedBy: 'bank' },
  balance: { name: '余额支付', endedBy: 'account' },
  shopBalance: { name: '店铺余额', endedBy: 'account' },
  storeCard: { name: '储值卡', endedBy: 'account' },
  offline: { name: '线下支付', endedBy: 'staff' },
  offlineRebate: { name: '返利支付', endedBy: 'account' },
}

const BANK_ANSWERS_AFTER = 800
const PAYEE_CODES: Channel[] = ['zjScanWxPay', 'ZjScanAliPay']
const CODE_HOLDS_FOR = 2 * MINUTE

/** What the payer wants to pay by one channel. */
export interface Share {
  channel: Channel
  /** None: all that the other shares leave. */
  amount?: number
  /** What an account channel draws on; none: the payer's common account. */
  account?: AccountKey
  /** The way's own codes, for the area that offers it. */
  way?: { payment: string; detail: string }
  /** The bank will say no. */
  isDeclined?: boolean
  /** The code that the payer has shown. It serves once. */
  payerCode?: string
}

export type Outcome = 'paid' | 'failed' | 'cancelled'

/** What a provider tells whose notice is late: that the payment is under way, or that it is paid. */
export type LateNotice = 'underWay' | 'paid'

export interface PaymentPart extends Readonly<Share> {
  readonly id: number
  readonly amount: number
  readonly account: AccountKey
  readonly time: number
  readonly state: 'waiting' | Outcome
  readonly refunded: number
  /** The payer has paid, and the server hasn't been told. This is what it hears when it asks. */
  readonly lateNotice?: LateNotice
}

export interface PaymentDraft {
  payerId: number
  /** "order", or the word by which an area knows its own, such as "recharge". */
  purpose: string
  /** The area's record that is paid for. */
  subjectId?: number
  /** In the words that flows and providers show. */
  title: string
  amount: number
  /** Gets the money once all of it is paid. */
  payee: AccountKey
}

/** Something to pay, once. Its id is the transaction's id on the wire. */
export interface Payment extends Readonly<PaymentDraft> {
  readonly id: number
  readonly state: 'open' | 'paid' | 'closed'
  /** Every attempt, the oldest first. Several paid parts are a combined payment. */
  readonly parts: readonly PaymentPart[]
  readonly paidTime?: number
}

const kept = memory((): Payment[] => [])

/** The records are read-only to everybody else. */
const change = <T extends Payment | PaymentPart>(record: T, fields: Partial<T>) =>
  Object.assign(record, fields)

export const payments = (place: Place): readonly Payment[] => kept(place)

export const paymentPaid = signal<[payment: Payment]>()
/** Money has come for a payment that was closed, and is on its way back. */
export const paymentReturned = signal<[payment: Payment]>()

export function findPayment(place: Place, paymentId: number): Payment {
  const found = payments(place).find(({ id }) => id === paymentId)
  if (!found) throw new Refusal(404, '交易不存在')
  return found
}

export const paidParts = ({ parts }: Payment) => parts.filter(({ state }) => state === 'paid')
export const waitingPart = ({ parts }: Payment) => parts.find(({ state }) => state === 'waiting')
export const unpaidRest = (payment: Payment) =>
  payment.amount - sum(paidParts(payment), (part) => part.amount)

export const openPayment = operation((place, draft: PaymentDraft): Payment => {
  checkWhole(draft.amount, '金额')
  const payment: Payment = { ...draft, id: nextId(place), state: 'open', parts: [] }
  kept(place).push(payment)
  return payment
})

function checkOpen({ state }: Payment) {
  if (state === 'paid') throw new Refusal(1, '已支付，请勿重复支付')
  if (state === 'closed') throw new Refusal(1, '交易已关闭')
}

const orderOf = ({ purpose, subjectId }: Payment) => (purpose === 'order' ? subjectId : undefined)

function collect(place: Place, payment: Payment, part: PaymentPart) {
  const { account: from, amount } = part
  postMoney(place, { from, to: ESCROW, amount, reason: payment.title, orderId: orderOf(payment) })
  change(part, { state: 'paid' })
}

function finishIfCovered(place: Place, payment: Payment) {
  if (unpaidRest(payment)) return
  const { payee, amount, title } = payment
  if (payee.owner !== 'escrow') postMoney(place, { from: ESCROW, to: payee, amount, reason: title })
  change(payment, { state: 'paid', paidTime: now(place) })
  paymentPaid.tell(place, payment)
}

/** The bank is at work, or the provider has the money: nobody can call it back. */
export const isOnItsWay = ({ channel, lateNotice }: PaymentPart) =>
  !!lateNotice || CHANNELS[channel].endedBy === 'bank'

/** Closes the attempt that waits, if one does, so that nobody can pay it any more. What is paid stays paid. */
export function withdrawAttempt(payment: Payment) {
  const part = waitingPart(payment)
  if (!part) return
  if (isOnItsWay(part)) throw new Refusal(1, '支付结果确认中，请稍后再试')
  change(part, { state: 'cancelled' })
}

/**
 * Pays the unpaid rest, in place of an attempt that still waits. Accounts are charged at once; the one outside
 * share, if there is one, is given back as the part that waits. The pay password is the caller's to check.
 */
export const pay = operation((place, payment: Payment, ...shares: Share[]): PaymentPart | undefined => {
  checkOpen(payment)
  withdrawAttempt(payment)
  const left = unpaidRest(payment) - sum(shares, ({ amount = 0 }) => amount)
  const parts = shares.map((share): PaymentPart => {
    const isInside = CHANNELS[share.channel].endedBy === 'account'
    const account = isInside ? (share.account ?? userAccount(payment.payerId)) : OUTSIDE
    const amount = share.amount ?? left
    checkWhole(amount, '金额')
    return { ...share, id: nextId(place), amount, account, time: now(place), state: 'waiting', refunded: 0 }
  })
  if (sum(parts, ({ amount }) => amount) !== unpaidRest(payment))
    throw new Refusal(400, '支付金额与应付金额不一致')
  if (parts.filter(({ account }) => account === OUTSIDE).length > 1)
    throw new Refusal(400, '只能选择一种第三方支付方式')
  change(payment, { parts: [...payment.parts, ...parts] })
  for (const part of parts) if (part.account !== OUTSIDE || !part.amount) collect(place, payment, part)
  finishIfCovered(place, payment)
  return waitingPart(payment)
})

/**
 * The provider, the bank or staff tell how the part that waits has ended. What comes for a closed payment goes
 * back to the payer.
 */
export const settlePart = operation((place, payment: Payment, part: PaymentPart, outcome: Outcome) => {
  if (part !== waitingPart(payment)) {
    checkOpen(payment)
    throw new Refusal(1, '交易已关闭')
  }
  if (outcome !== 'paid') return void change(part, { state: outcome })
  collect(place, payment, part)
  if (payment.state === 'open') return finishIfCovered(place, payment)
  refundPayment(place, payment, part.amount)
  change(payment, { paidTime: now(place) })
  paymentReturned.tell(place, payment)
})

/** The payer has paid, and the provider's notice doesn't come. */
export const delayNotice = operation(
  (_place, payment: Payment, part: PaymentPart, lateNotice: LateNotice) => {
    if (part !== waitingPart(payment)) throw new Refusal(1, '交易已关闭')
    change(part, { lateNotice })
  },
)

/**
 * The server learns that a part is paid, by a notice or by asking. When an area refuses what was paid for, that
 * is no matter of whoever happens to ask: the payer keeps the money.
 */
export function takeNotice(place: Place, payment: Payment, part: PaymentPart) {
  try {
    settlePart(place, payment, part, 'paid')
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    settlePart(place, payment, part, 'failed')
  }
}

/** Asks the provider about the attempt that waits, as its notice may be late. */
export function askProvider(place: Place, payment: Payment): Payment {
  const part = waitingPart(payment)
  if (part?.lateNotice === 'paid') takeNotice(place, payment, part)
  return payment
}

/** Changes what is owed, while nothing of it is paid. */
export const repricePayment = operation((_place, payment: Payment, amount: number) => {
  checkOpen(payment)
  checkWhole(amount, '金额')
  if (paidParts(payment).length) throw new Refusal(1, '已部分支付，不能修改金额')
  withdrawAttempt(payment)
  change(payment, { amount })
})

/** One of several things that a payment is for, with what is paid of it. */
export interface PaymentShare {
  subjectId: number
  amount: number
  paid: PaymentPart[]
}

/** From now on each is paid alone: the first keeps the payment, and the others get payments like it. */
export const splitPayment = operation(
  (place, payment: Payment, [first, ...others]: PaymentShare[]): Payment[] => {
    checkOpen(payment)
    withdrawAttempt(payment)
    if (!first) return []
    const attempts = payment.parts.filter(({ state }) => state !== 'paid')
    const split = others.map(({ subjectId, amount, paid }) => {
      const parts = [...attempts, ...paid].map((part) => ({ ...part, id: nextId(place) }))
      const { payerId, purpose, title, payee } = payment
      return change(openPayment(place, { payerId, purpose, subjectId, title, amount, payee }), { parts })
    })
    return [change(payment, { amount: first.amount, parts: [...attempts, ...first.paid] }), ...split]
  },
)

/**
 * Sends money back, from where it lies now: the way it came, unless it is to go elsewhere. The money of an order:
 * see `refundOrder`.
 */
export const refundPayment = operation(
  (
    place,
    payment: Payment,
    amount: number,
    where: { from?: AccountKey; to?: AccountKey; orderId?: number } = {},
  ) => {
    checkWhole(amount, '金额')
    const { from = payment.state === 'paid' ? payment.payee : ESCROW, orderId = orderOf(payment) } = where
    let left = amount
    for (const part of paidParts(payment)) {
      const back = Math.min(left, part.amount - part.refunded)
      // What was taken by hand is given back by hand.
      const to = where.to ?? part.account
      if (from.owner !== to.owner || from.owner !== OUTSIDE.owner)
        postMoney(place, { from, to, amount: back, reason: '退款', orderId, mayOverdraw: true })
      change(part, { refunded: part.refunded + back })
      left -= back
    }
    if (left) throw new Refusal(1, '退款金额超过可退金额')
  },
)

/** Ends a payment that isn't paid; the parts that were go back, and so does what is still on its way. */
export const closePayment = operation((place, payment: Payment) => {
  checkOpen(payment)
  const part = waitingPart(payment)
  if (part && !isOnItsWay(part)) withdrawAttempt(payment)
  refundPayment(place, payment, payment.amount - unpaidRest(payment))
  change(payment, { state: 'closed' })
})

timePassed.listen((place) => {
  for (const payment of payments(place)) {
    const part = waitingPart(payment)
    if (!part || CHANNELS[part.channel].endedBy !== 'bank' || now(place) < part.time + BANK_ANSWERS_AFTER)
      continue
    if (part.isDeclined) settlePart(place, payment, part, 'failed')
    else takeNotice(place, payment, part)
  }
})

// The app doesn't withdraw a code that it has stopped showing, and until it lapses no other way is offered.
timePassed.listen((place) => {
  for (const payment of payments(place)) {
    const part = waitingPart(payment)
    if (!part || !PAYEE_CODES.includes(part.channel) || isOnItsWay(part)) continue
    if (now(place) >= part.time + CODE_HOLDS_FOR) withdrawAttempt(payment)
  }
})
