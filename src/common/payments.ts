import { ref } from 'vue'
import { platform } from '@/platform'
import { createEvents, type EventBus } from '@/platform/events'
import { isUnanswered } from './ajax/unanswered'
import type { Failure, Id } from './api'
import type { OrderRecord } from './api/order'
import { serverNow } from './clock'
import type { Services } from './services'

/**
 * "open": it may still be paid, or may have been already. "unpaid": surely not, and it may be paid anew. "closed": the
 * order has ended meanwhile, and what was paid for it goes back.
 */
export type PaymentState = 'paid' | 'unpaid' | 'open' | 'closed'

/** What an order's record says. "due": the server knows of no payment, but a payer may be in WeChat just now. */
type RecordedState = Exclude<PaymentState, 'unpaid'> | 'due'

/** By what the server knows a payment: an order, a business trade, or the transaction of a form's order. */
type PaymentName = { order: Id } | { trade: Id } | { engine: Id }

/** Money that is on its way, or of which no answer has told whether it went. */
export interface PaymentUnderWay {
  /** What it is for, such as "order:12": whoever offers to pay for that looks here first. */
  subject: string
  /** What else it buys that nobody buys twice, such as a place in a group. Found in the same way. */
  covers?: string[]
  /** Whom to ask how it ended. Without it only the user can tell, by what the server holds. */
  name?: PaymentName
  /** The phone's WeChat or Alipay has said that it is paid, so it isn't withdrawn until the server knows better. */
  isTold?: boolean
  /** The phone knows that nothing was paid, but the server couldn't close it yet. */
  isBrokenOff?: boolean
  /** How its user knows it again: "转账 ¥500". */
  note?: string
  /** Fen, for the page that tells of it. */
  amount?: number
  since: number
}

interface PaymentEvents {
  /** The server has told how one ended, whoever has asked. */
  ended: [subject: string, state: Exclude<PaymentState, 'open'>]
}

export interface Payments {
  events: Pick<EventBus<PaymentEvents>, 'on' | 'once'>
  /** Whether a payment for this is still being confirmed. Reactive. */
  find(subject: string): PaymentUnderWay | undefined
  /** Before WeChat or Alipay opens, and before a request that moves money goes out. It outlasts the app. */
  begin(payment: Omit<PaymentUnderWay, 'since'>): void
  end(subject: string): void
  /**
   * Has the server ask the provider. A payment that has ended is under way no more. An order that is merely due ends
   * none. `name`: for one that may have been begun on another phone.
   */
  ask(subject: string, name?: PaymentName): Promise<PaymentState>
  /** Not after a business trade. No record tells of it later: its page does, and may have yet to be built anew. */
  askAll(): Promise<void>
  /**
   * Gives an order's payment up, unless it is paid or may be: "open" is worth another try. `isUnpaid`: the phone
   * knows that nothing was paid, so a server that can't close the attempt yet holds nobody up, now or later.
   */
  withdraw(order: Id, isUnpaid?: boolean): Promise<PaymentState>
}

/** What stands on a button or a mark meanwhile. */
export const CONFIRMING = '支付确认中'
/** What a tap is told that would pay once more, or cancel what may be paid. */
export const STILL_OPEN = `${CONFIRMING}，请稍后查看结果`

export const orderSubject = (order: Id) => `order:${order}`
export const goodsSubject = (goods: Id) => `goods:${goods}`
export const groupSubject = (group: Id) => `group:${group}`
/** The transaction of a form's order. */
export const engineSubject = (transId?: Id) => `engine:${transId}`
/** The first purchase of a dealer, by the application. */
export const purchaseSubject = (applyId: Id = '') => `purchase:${applyId}`
/** Names an account, or a pool's: that has only one, whatever type a page was opened with. */
export const accountKey = (type: Id, policyId?: Id) => (policyId ? `:${policyId}` : `${type}:`)
export const rechargeSubject = (type: Id, policyId?: Id) => `recharge:${accountKey(type, policyId)}`

const KEY = 'payments_under_way'
/** No provider takes money longer for what was begun once. */
const LIFETIME = 2 * 60 * 60 * 1000
/** What only the user can tell holds nobody up, so the next day still warns of it. */
const UNTOLD_LIFETIME = 24 * 60 * 60 * 1000

/**
 * A server that hears of a payment late calls it unpaid until then, and may refuse to withdraw it. After that, the
 * phone was wrong, or there was nothing to withdraw.
 */
const HEARD_WITHIN = 2 * 60 * 1000

/** A phone's clock may be put right meanwhile, in either direction. */
const ageOf = ({ since }: PaymentUnderWay) => Math.abs(serverNow() - since)
const isOver = (payment: PaymentUnderWay) =>
  ageOf(payment) >= (payment.name || payment.isTold ? LIFETIME : UNTOLD_LIFETIME)
const mayBeUnheard = (payment: PaymentUnderWay) => ageOf(payment) < HEARD_WITHIN

/** How far an order is paid, as its record tells. */
export function orderPayment({
  order_state = 1,
  pay_state,
}: Pick<OrderRecord, 'order_state' | 'pay_state'>): RecordedState {
  // Above 3 it is going back. A group that has failed tells so itself.
  if (Number(pay_state) >= 3) return [0, -2].includes(order_state) ? 'closed' : 'paid'
  if ([0, -1, -2].includes(order_state)) return 'closed'
  return Number(pay_state) === 1 ? 'due' : 'open'
}

export function createPayments(services: Services): Payments {
  /** Storage tells nobody of its changes. */
  const version = ref(0)
  const events = createEvents<PaymentEvents>()

  function read(): PaymentUnderWay[] {
    const held = platform.storage.get<PaymentUnderWay[]>(KEY)
    return Array.isArray(held) ? held.filter((payment) => !isOver(payment)) : []
  }

  function write(payments: PaymentUnderWay[]) {
    if (payments.length) platform.storage.set(KEY, payments)
    else platform.storage.remove(KEY)
    version.value++
  }

  const find = (subject: string) => {
    // Another user's are others.
    void [version.value, services.store.userInfo]
    return read().find((payment) => payment.subject === subject || payment.covers?.includes(subject))
  }

  const without = (subject: string) => read().filter((payment) => payment.subject !== subject)

  function begin(payment: Omit<PaymentUnderWay, 'since'>) {
    // Whoever goes on with it may know less of what it buys.
    const covers = read().find(({ subject }) => subject === payment.subject)?.covers
    write([...without(payment.subject), { covers, ...payment, since: serverNow() }])
  }

  /** What has become known of one that is under way. */
  function mark(subject: string, known: Partial<PaymentUnderWay>) {
    write(read().map((payment) => (payment.subject === subject ? { ...payment, ...known } : payment)))
  }

  function end(subject: string) {
    if (!read().some((payment) => payment.subject === subject)) return
    write(without(subject))
    services.changes.note()
  }

  /** `hasLooked`: the server has just asked the provider. */
  async function askServer(name: PaymentName, hasLooked: boolean): Promise<PaymentState | RecordedState> {
    const { $ajax } = services
    const quiet = { noAlert: true }
    if ('order' in name) {
      const named = { order_id: name.order }
      const wasAsked = await $ajax('/api/order/pay/state', named, { type: 'post', noAlert: true })
        .promise()
        .then(
          () => true,
          (failure: Failure) => !isUnanswered(failure),
        )
      // Whatever came of that, the order tells how it stands. Only the provider knows that it isn't paid.
      const { data } = await $ajax('/api/order/detail', named, quiet).promise()
      const state = data ? orderPayment(data) : 'open'
      return state === 'due' && !wasAsked && !hasLooked ? 'open' : state
    }
    if ('engine' in name) {
      const { data } = await $ajax('/api/order/pay/new/getPay', { transId: name.engine }, quiet).promise()
      return Number(data?.state) === 1 ? 'paid' : 'open'
    }
    const { data } = await $ajax('/api/scan/recharge/result', { transId: name.trade }, quiet).promise()
    if (!data || data === 'waiting') return 'open'
    return data === 'successful' ? 'paid' : 'unpaid'
  }

  /** What the server says. The payment of an order outlives "due", and its caller decides. */
  async function settle(subject: string, name: PaymentName, hasLooked = false) {
    const before = find(subject)
    const state = await askServer(name, hasLooked).catch(() => 'open' as const)
    const held = find(subject)
    if (state === 'open' || !held) return state
    const isNotPaid = state === 'unpaid' || state === 'due'
    // Meanwhile another attempt may have begun, or another user have signed in.
    if (held.since !== before?.since) return isNotPaid ? 'open' : state
    if (isNotPaid && held.isTold && mayBeUnheard(held)) return 'open'
    if (state === 'due') {
      if (held.isTold) mark(held.subject, { isTold: false })
      return state
    }
    events.emit('ended', held.subject, state)
    end(held.subject)
    // It may have made its payer a member, or raised their level.
    const { store } = services
    if (state === 'paid' && store.userInfo) store.getProfile(true).catch(() => {})
    return state
  }

  async function ask(subject: string, given?: PaymentName): Promise<PaymentState> {
    const payment = find(subject)
    const name = payment?.name ?? given
    if (!name) return 'open'
    const state = await settle(payment?.subject ?? subject, name)
    if (state !== 'due') return state
    return find(subject) ? 'open' : 'unpaid'
  }

  return {
    events,
    find,
    end,
    ask,
    begin,
    async askAll() {
      const recorded = read().filter(({ name }) => name && !('trade' in name))
      await Promise.all(recorded.map(({ subject }) => ask(subject)))
    },
    async withdraw(order, isUnpaid) {
      const subject = orderSubject(order)
      const name = { order }
      const state = await settle(subject, name)
      if (state === 'paid' || state === 'closed') return state
      const begun = find(subject)
      if (state === 'due' && !begun) return 'unpaid'
      if (begun?.isTold) return 'open'
      const isBrokenOff = isUnpaid || begun?.isBrokenOff
      try {
        const manner = { type: 'post', noAlert: true } as const
        await services.$ajax('/api/order/pay/cancel', { order_id: order }, manner).promise()
      } catch (failure) {
        // It is paid, or can't be closed just yet, or there is nothing to close: only the order tells.
        const isRefused = !isUnanswered(failure as Failure)
        const settled = await settle(subject, name, isRefused)
        if (settled === 'paid' || settled === 'closed') return settled
        if (!isRefused) return 'open'
        const held = find(subject)
        if (settled === 'open' || (held && mayBeUnheard(held))) {
          if (!held) begin({ subject, name })
          if (!isBrokenOff) return 'open'
          // What it was to buy may be bought anew.
          mark(subject, { isBrokenOff, covers: undefined })
          return 'unpaid'
        }
      }
      end(subject)
      return 'unpaid'
    },
  }
}
