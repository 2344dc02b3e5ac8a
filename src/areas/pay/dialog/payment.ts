import { computed, ref, shallowRef } from 'vue'
import { serverPath } from '@/common/ajax'
import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure, Id } from '@/common/api'
import type { Channel, PayAnswer, PayParams, UnionPayState } from '@/common/api/pay'
import { Deferred } from '@/common/deferred'
import { useApp } from '@/common/services'
import { type Steps, useAction } from '@/components/action/action'
import { usePolling } from '@/components/time/timers'
import { platform } from '@/platform'
import { useHostPage } from '@/platform/pages'
import { END_WORDS, tellEnd } from '../modal/channels'
import { usePhoneWord } from '../phoneWord'
import type { IsAgreed, Payable, PayRequest } from '../types'
import { confirm, coversOf, nameOf, type Outcome, type Run, runChannel } from './channels'
import { leavesOthers, nextPage, ORDERS_PAGE, reportOrder, reportPayment } from './ending'

/** A payment as the user has agreed to it: by now, the page may show another amount. */
export interface Agreed {
  request: PayRequest
  params: PayParams
  channel?: Channel
  result: Payable
  /** Fen. */
  totalPay: number
}

interface Sheet extends Pick<Run, 'askUser' | 'showCode' | 'hideCode'> {
  /** The request places the order, and the page gives way to what follows. */
  isOrder(): boolean
  /** The page that the opener wants after a payment. */
  nextPage(): string | undefined
}

const BEING_PAID = 0

/** A price that has fallen needs no new consent, unless the shares that pay it must add up. */
const isAgreedBy =
  ({ result: { amt_total }, params }: Agreed): IsAgreed =>
  (total) =>
    params.union_pay_params ? total === amt_total : total <= amt_total

/** The subject of an order that the server may have, though nobody has heard of it. */
const newOrder = () => `checkout:${Date.now()}`

/** A combined payment that is paid in part. */
type Rest = UnionPayState & { orderId: Id }

/** The life of one payment, from the tap that asks for it to the page that tells how it ended. */
export function usePayment(sheet: Sheet) {
  const services = useApp()
  const { $ajax, payments, store } = services
  const page = useHostPage()
  const poll = usePolling()
  const hearPhone = usePhoneWord()

  const panel = ref<'ways' | 'shares'>()
  const rest = shallowRef<Rest>()
  const unpaidShares = computed(() => rest.value?.unionPayResults?.filter((one) => one.payState !== 1) ?? [])
  let request: PayRequest | undefined
  let told = new Deferred<void, string>()

  /** Starts a payment, unless one is under way: whoever asks then is told how that one ends. */
  function begin(given: PayRequest | undefined, start: () => void) {
    if (send.busy) return told
    request = given
    told = new Deferred()
    start()
    return told
  }

  const askShares = async (orderId: Id) =>
    (await $ajax('/api/order/unionPay/state', { orderId }, { loading: true }).promise()).data

  const loadRest = useAction(async (_, orderId: Id) => {
    let data = await askShares(orderId)
    if (data?.unionPayResults?.some(({ payState }) => payState === BEING_PAID)) {
      const state = await payments.withdraw(orderId)
      if (state === 'paid') return void told.resolve()
      if (state !== 'unpaid') return void told.reject(END_WORDS[state])
      data = await askShares(orderId)
    }
    const amount = Number(data?.amount ?? Number.NaN)
    if (amount === 0) return void told.resolve()
    if (!(amount > 0)) return void told.reject('服务异常')
    rest.value = { ...data, amount, orderId }
    panel.value = 'shares'
  })

  function known({ request: { data, transId }, result }: Agreed) {
    const { order_id, orderId } = data as { order_id?: Id; orderId?: Id }
    return nameOf(order_id ?? orderId, transId, result)
  }

  const toRun = (
    { request: { transId }, result, totalPay }: Agreed,
    answer: PayAnswer,
    parm: PayParams = {},
  ): Run => ({
    services,
    poll,
    hearPhone,
    parm,
    answer,
    result,
    isOrder: sheet.isOrder(),
    totalPay,
    transId,
    askUser: sheet.askUser,
    showCode: sheet.showCode,
    hideCode: sheet.hideCode,
  })

  function tell(outcome: Outcome, run: Run) {
    const { order_id, errmsg_pay } = run.answer
    if (outcome.end === 'paid') {
      reportPayment(run, outcome.order.order_id ?? order_id, true)
      if (leavesOthers(run)) platform.feedback.toast('请继续支付其余订单', { duration: 3000 })
      told.resolve()
    } else if (outcome.end !== 'relayed') {
      reportPayment(run, order_id, false)
      const { end } = outcome
      // The result page tells of the others, and the opener of an order that exists.
      const isOpenOnOwnPage = end === 'open' && run.isOrder && (outcome.isDue || leavesOthers(run))
      if (end === 'unpaid' && outcome.why) platform.feedback.toast(outcome.why, { duration: 3000 })
      else if (end === 'unpaid' || end === 'closed' || isOpenOnOwnPage) tellEnd(end)
      told.reject(end === 'open' ? END_WORDS.open : (errmsg_pay ?? ''))
    }
  }

  /** The answer is lost. An order that exists is asked after; a new one may exist as well. */
  async function lookFor(steps: Steps, agreed: Agreed) {
    const payment = known(agreed)
    if (sheet.isOrder() || !payment) {
      // What was chosen for it is used up: left in place, it would be ordered again.
      if (sheet.isOrder()) store.emmit.fire('order')
      platform.feedback.toast('没有收到下单结果，请先查看订单，避免重复下单', { duration: 4000 })
      told.reject()
      return steps.leave({ to: ORDERS_PAGE })
    }
    const order_id = payment.name.order
    const run = toRun(agreed, { order_id })
    tell(await confirm(run, 3), run)
  }

  /** Busy from the request to the outcome, also while the user pays elsewhere: the order exists by then. */
  const send = useAction(async (steps, tapped: Agreed) => {
    const { url, data, cfg, mayGo } = tapped.request
    panel.value = undefined
    const isAgreed = isAgreedBy(tapped)
    let { totalPay } = tapped
    const goes = await mayGo?.((total) => {
      totalPay = Math.min(totalPay, total)
      return isAgreed(total)
    }).catch((failure) => {
      told.reject()
      throw failure
    })
    // Nothing is sent yet, so the buyer was free to leave.
    if (goes === false || platform.pages.current() !== page) return void told.reject()
    const agreed = { ...tapped, totalPay }
    const payment = known(agreed)
    const noted = payment ?? { subject: newOrder(), covers: coversOf(agreed.result.orderList) }
    payments.begin(noted)
    const parm = { ...data, ...agreed.params }
    let answer: PayAnswer | null | undefined
    try {
      answer = (await $ajax(serverPath(url), parm, cfg).promise()).data as PayAnswer | null
    } catch (reason) {
      const failure = reason as Failure
      if (isUnanswered(failure)) return lookFor(steps, agreed)
      payments.end(noted.subject)
      return void told.reject(failure.msg)
    }
    if (!payment) payments.end(noted.subject)
    const run = toRun(agreed, answer ?? {}, parm)
    if (run.isOrder) {
      store.emmit.fire('order')
      // Paying may take the user out of the app: a page that is built anew then shows the order.
      platform.pages.setAddress(nextPage(run, { end: 'open', isDue: true }), page)
      reportOrder(run)
    }
    const outcome = await runChannel(agreed.channel, run)
    sheet.hideCode()
    tell(outcome, run)
    if (run.isOrder) steps.leave({ to: nextPage(run, outcome, sheet.nextPage()) })
  })

  return {
    panel,
    /** Set while the rest of a combined payment is paid. */
    rest,
    unpaidShares,
    request: () => request,
    /** Pays what the user chooses a way for. */
    start(given: PayRequest, choose: () => void) {
      return begin(given, () => {
        rest.value = undefined
        choose()
      })
    },
    /** Pays the unpaid shares of a combined payment. */
    startRest: (given: PayRequest, orderId: Id) => begin(given, () => loadRest(orderId)),
    send,
  }
}
