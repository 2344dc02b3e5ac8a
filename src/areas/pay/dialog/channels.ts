import type { Id } from '@/common/api'
import type { Channel, PaidOrder, PayAnswer, PayParams } from '@/common/api/pay'
import type { Deferred } from '@/common/deferred'
import { getSum } from '@/common/filters/money'
import { isGiven } from '@/common/method/record'
import {
  engineSubject,
  goodsSubject,
  groupSubject,
  orderPayment,
  orderSubject,
  type PaymentState,
} from '@/common/payments'
import type { Services } from '@/common/services'
import type { usePolling } from '@/components/time/timers'
import { platform } from '@/platform'
import { type AskHow, askAfter, describeLines, needsRelay, openAlipayPage, relayPage } from '../detours'
import type { usePhoneWord } from '../phoneWord'
import type { MiniPayment, Payable } from '../types'

export type Outcome =
  | { end: 'paid'; order: PaidOrder }
  /** Certainly not: a new order goes on to its own page, where it can be paid again. `why`: for the user. */
  | { end: 'unpaid'; why?: string }
  /** The order has ended meanwhile. */
  | { end: 'closed' }
  /** Nobody knows yet. It isn't paid again before that. `isDue`: its order says so, and may hear of it late. */
  | { end: 'open'; isDue?: boolean }
  /** It couldn't begin: the result page tells why. */
  | { end: 'refused' }
  /** The relay page takes the place of the checkout and confirms the payment. */
  | { end: 'relayed'; page: string }

/** One payment on its way through a channel. */
export interface Run {
  services: Services
  answer: PayAnswer
  /** The body that was sent. */
  parm: PayParams
  result: Payable
  totalPay: number
  isOrder: boolean
  transId?: Id
  poll: ReturnType<typeof usePolling>
  askUser: AskHow
  hearPhone: ReturnType<typeof usePhoneWord>
  showCode(title: string, picture: string, amount: number): Deferred<void, unknown> | undefined
  hideCode(): void
}

const REFUSED: Outcome = { end: 'refused' }
const paid = (order: PaidOrder): Outcome => ({ end: 'paid', order })

const isOpen = ({ pay_state }: PaidOrder) => [1, 2].includes(Number(pay_state))

export const coversOf = (lines: Payable['orderList']) =>
  (lines ?? []).flatMap(({ goods_id }) => (goods_id ? goodsSubject(goods_id) : []))

/** How the payment is known while it is under way. */
export function nameOf(order_id: Id | undefined, transId: Id | undefined, paid: Payable) {
  if (transId) return { subject: engineSubject(transId), name: { engine: transId } }
  if (!order_id) return undefined
  const team = paid.group?.og_id || paid.over_group?.og_id
  const covers = coversOf(paid.orderList)
  if (team) covers.push(groupSubject(team))
  return { subject: orderSubject(order_id), name: { order: order_id }, covers }
}

const payment = ({ answer: { order_id, group, over_group }, transId, result }: Run) =>
  nameOf(order_id, transId, {
    ...result,
    group: group ?? result.group,
    over_group: over_group ?? result.over_group,
  })

/** Rejects until the server knows how it has ended, with what an order says until then. `see` gets an order's price. */
async function askServer(
  { services: { $ajax }, answer: { order_id }, transId }: Run,
  see?: (price?: number) => void,
): Promise<Outcome> {
  if (transId) {
    const { data } = await $ajax('/api/order/pay/new/getPay', { transId }, { noAlert: true }).promise()
    return Number(data?.state) === 1 ? paid({}) : Promise.reject()
  }
  if (!order_id) return Promise.reject('fail')
  const { data } = await $ajax('/api/order/detail', { order_id }, { noAlert: true }).promise()
  const state = data && orderPayment(data)
  if (state === 'closed') return { end: state }
  if (state === 'paid') return paid(data ?? {})
  see?.(data?.amt_total)
  return Promise.reject(state)
}

const conclude = async (run: Run, state: PaymentState): Promise<Outcome> =>
  state === 'paid' ? askServer(run).catch(() => paid(run.answer)) : { end: state }

/** The server has told, so nobody has to ask it any more. */
function finish(run: Run, outcome: Outcome): Outcome {
  const known = payment(run)
  if (known) run.services.payments.end(known.subject)
  return outcome
}

/** Asks the server until it says that it is paid, and at last has it ask the provider. */
export async function confirm(run: Run, requestTimes: number): Promise<Outcome> {
  const known = payment(run)
  let standing: unknown
  const requestFn = () =>
    askServer(run).catch((state) => {
      standing = state
      return Promise.reject(state)
    })
  return run.poll({ requestTimes, requestFn, loading: true }).then(
    (outcome) => finish(run, outcome),
    async () => {
      const outcome = await conclude(
        run,
        known ? await run.services.payments.ask(known.subject, known.name) : 'unpaid',
      )
      return outcome.end === 'open' ? { ...outcome, isDue: standing === 'due' } : outcome
    },
  )
}

/**
 * The user has broken it off. An order's attempt is withdrawn, so that nobody can pay it later. A form's can't
 * be: it may be tried again only if it surely isn't paid.
 */
async function giveUp(run: Run, isUnpaid = false): Promise<Outcome> {
  const { payments } = run.services
  const known = payment(run)
  if (!known) return { end: 'unpaid' }
  if (known.name.order) return conclude(run, await payments.withdraw(known.name.order, isUnpaid))
  const state = await payments.ask(known.subject, known.name)
  if (state !== 'open' || !isUnpaid) return conclude(run, state)
  payments.end(known.subject)
  return { end: 'unpaid' }
}

/** The phone's own WeChat Pay or Alipay. Its word counts for the user; the server may hear of it later. */
async function onPhone(run: Run, paying: Promise<unknown>): Promise<Outcome> {
  const word = await run.hearPhone(paying)
  if (word === 'silent') return confirm(run, 1)
  if (word !== 'paid') return giveUp(run, word === 'cancelled')
  const { payments } = run.services
  const known = payment(run)
  if (known) {
    payments.begin({ ...known, isTold: true })
    const asked = payments.ask(known.subject)
    // Others may have taken the last place meanwhile: the order tells which group it is in.
    if (run.answer.group ?? run.answer.over_group)
      return asked.then((state) => (state === 'open' ? paid(run.answer) : conclude(run, state)))
  }
  return paid(run.answer)
}

/** The user pays elsewhere, and tells how it went. Only "遇到问题" gives the payment up. */
const askUser = async (run: Run, place: string) =>
  (await run.askUser(askAfter(place))) === 'trouble' ? giveUp(run) : confirm(run, 1)

/** What the provider takes, in fen: the user's accounts may pay a share. */
function providersShare({ parm, totalPay }: Run) {
  const fromAccounts = (parm.union_pay_params ?? [])
    .filter(({ payment }) => payment === 'balance' || payment === 'storeCard')
    .reduce((sum, { amount }) => sum + amount, 0)
  return totalPay - fromAccounts
}

function inMiniProgram(run: Run) {
  const { services, answer, parm, result } = run
  services.wechat.payMiniPro({
    order_id: answer.order_id,
    ...describeLines(result.orderList),
    total: providersShare(run) / 100,
    payment: parm.payment,
    payment_detail: parm.payment_detail,
    union_pay_params: parm.union_pay_params,
    group: answer.group,
  } satisfies MiniPayment)
  return askUser(run, '微信小程序')
}

function onAlipayPage(run: Run): Outcome | Promise<Outcome> {
  const { services, answer, isOrder, result } = run
  const url = answer.sign_param
  if (!url) return REFUSED
  const relay =
    needsRelay(services) && relayPage({ url, orderId: answer.order_id, n_split_order: result.n_split_order })
  if (relay && isOrder) return { end: 'relayed', page: relay }
  const outcome = askUser(run, '支付宝')
  if (relay) platform.pages.navigateTo(relay)
  else openAlipayPage(services, url)
  return outcome
}

/** The payer scans the code with another phone. A code that was taken away can't be paid any more. */
const byPayeeCode = (provider: string) => async (run: Run) => {
  const picture = run.answer.scan_img_url
  if (!picture) {
    platform.feedback.toast('没有返回收款码')
    return giveUp(run)
  }
  const code = run.showCode(`${provider}付款码`, picture, providersShare(run))
  let agreed: number | undefined
  let why: string | undefined
  /** The code would still take the old price. */
  function checkPrice(price?: number) {
    agreed ??= price
    if (!isGiven(price) || price === agreed) return
    why = `订单金额已变为¥${getSum(price)}，请重新支付`
    run.hideCode()
  }
  const requestFn = () =>
    code && code.state() !== 'notyet' ? Promise.reject('fail') : askServer(run, checkPrice)
  // For two minutes, and a code that is closed is noticed within half a second.
  return run.poll({ requestTimes: 240, requestFn, loading: false }).then(
    (outcome) => finish(run, outcome),
    async () => {
      if (code?.state() === 'resolved') return confirm(run, 3)
      const outcome = await giveUp(run)
      return outcome.end === 'unpaid' ? { ...outcome, why } : outcome
    },
  )
}

/** No payer is at it any more: what the order still calls due after all that asking was declined. */
async function byBank(run: Run): Promise<Outcome> {
  const outcome = await confirm(run, 10)
  return outcome.end === 'open' && outcome.isDue ? giveUp(run) : outcome
}

const atOnce = (run: Run) => (isOpen(run.answer) ? byBank(run) : finish(run, paid(run.answer)))

/** The server takes these by itself, so an answer that doesn't say "paid" is a refusal. */
const refused = () => REFUSED

const ROADS: Record<Channel, (run: Run) => Outcome | Promise<Outcome>> = {
  wxpay(run) {
    const { wxpay } = run.answer
    if (!wxpay) return REFUSED
    return wxpay.isJumpMini ? inMiniProgram(run) : onPhone(run, run.services.wechat.pay(wxpay))
  },
  alipay(run) {
    const orderInfo = run.answer.sign_param
    return orderInfo ? onPhone(run, platform.payment.pay({ provider: 'alipay', orderInfo })) : REFUSED
  },
  alipayH5: onAlipayPage,
  zhongjin: (run) => (isOpen(run.answer) ? byBank(run) : REFUSED),
  zjScanWxPay: byPayeeCode('微信'),
  ZjScanAliPay: byPayeeCode('支付宝'),
  zjReverseScanWxPay: atOnce,
  balance: atOnce,
  shopBalance: refused,
  storeCard: refused,
  offline: refused,
  offlineRebate: refused,
}

export async function runChannel(channel: Channel | undefined, run: Run): Promise<Outcome> {
  const { payments } = run.services
  const known = payment(run)
  if (orderPayment(run.answer) === 'paid') return finish(run, paid(run.answer))
  if (known) payments.begin(known)
  try {
    const outcome = await ((channel && ROADS[channel]?.(run)) ?? REFUSED)
    if (known && outcome.end === 'refused') payments.end(known.subject)
    return outcome
  } catch (error) {
    // The order exists: a checkout that stayed open would place another.
    console.error(error)
    return { end: 'open' }
  }
}
