import { onScopeDispose, reactive } from 'vue'
import { sendHeldCodes } from '@/areas/code/heldCodes'
import { ASK_AGAIN_MS, usePaymentUnderWay } from '@/areas/pay/underWay'
import { POST_JSON } from '@/common/ajax/options'
import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure, Id } from '@/common/api'
import type { OrderPreview } from '@/common/api/checkout'
import type { OfflineMark } from '@/common/api/pos'
import { serverNow } from '@/common/clock'
import { getYuan } from '@/common/filters/money'
import { orderPayment, orderSubject, type PaymentState } from '@/common/payments'
import { useApp } from '@/common/services'
import { isLoginMissing } from '@/common/store/login'
import { type Steps, useAction } from '@/components/action/action'
import { useRepeat } from '@/components/time/timers'
import { platform } from '@/platform'
import { useHostPage, usePage } from '@/platform/pages'
import { closeBill, isOpenOrder, unparkBill } from './bill'
import { keepCodes } from './codes'
import { usePlacing } from './placing'
import { clearHandOver, orderPage, readHandOver, writeHandOver } from './sale'
import { leaveCode } from './withdrawing'

const QUERY_PAUSE_MS = 1000
const MOST_QUERIES = 11
/** Without a network each query takes long, and the cashier waits behind a layer. */
const LONGEST_WAIT_MS = 20_000

/** A sale from its hand-over until its money has come, or hasn't. */
export function useCollecting() {
  const services = useApp()
  const { $ajax, payments } = services
  const page = useHostPage()
  const { place } = usePlacing(review)
  const handedOver = readHandOver()
  const state = reactive({
    record: handedOver,
    /** In fen. A sale paid by the customer's code is handed over without it: then its order tells. */
    amount: handedOver?.result.amt_total,
    isOnCredit: handedOver?.obj.payment === 'none',
    orderId: '' as Id,
    /** The picture of the code that the customer scans. */
    payeeCode: '',
    /** The order is a credit sale of the past. */
    isSettlement: false,
    /** Checkout then lies below this page. */
    isCreatedHere: false,
    end: undefined as PaymentState | undefined,
  })

  const backToCheckout = useAction(({ leave }) => leave())

  /** What can't be sold any more is taken out at checkout. */
  function review({ amt_total = 0, unsupported }: OrderPreview) {
    if (unsupported?.length) return backToCheckout()
    state.amount = amt_total
    if (!state.record) return
    state.record.result = { amt_total }
    writeHandOver(state.record)
  }

  let isGone = false
  onScopeDispose(() => {
    isGone = true
    const { end, orderId, payeeCode, isSettlement } = state
    const isShown = payeeCode && !end
    if (isShown) {
      clearHandOver()
      const shown = payments.find(orderSubject(orderId))
      // It could be scanned until now.
      if (shown) payments.begin(shown)
    }
    // Nothing else is left to a phone: the money is in the drawer, or due later.
    if (isShown || isOpenOrder(orderId)) leaveCode(services, orderId)
    else if (orderId && !end && !isSettlement) finishUnseen()
  })

  async function finish(end: PaymentState) {
    // By now the next sale may be handed over.
    if (isGone || state.end === 'paid') return
    clearHandOver()
    Object.assign(state, { end, record: undefined })
    if (end === 'paid' || end === 'closed') unparkBill(state.orderId, end === 'paid')
    if (end === 'paid') await sendHeldCodes(services, state.orderId)
  }

  usePaymentUnderWay(() => (state.payeeCode ? orderSubject(state.orderId) : undefined), finish, {
    steady: true,
  })

  // What couldn't be withdrawn at once is either paid soon, or can be.
  useRepeat(
    async () => finish(await payments.withdraw(state.orderId)),
    ASK_AGAIN_MS,
    () => state.end === 'open',
    { steady: true },
  )

  /** The cashier has gone back, but the order stands. One that was made here is paid in hand. */
  function finishUnseen() {
    clearHandOver()
    if (state.isCreatedHere) sendHeldCodes(services, state.orderId)
    platform.feedback.toast('订单已提交，请到“POS订单”中查看')
  }

  /** Built anew from now on, the page is that of the order. */
  function becomeOrder() {
    clearHandOver()
    platform.pages.setAddress(orderPage(state.orderId), page)
  }

  async function createOrder(steps: Steps, mark?: OfflineMark) {
    const { record } = state
    const body = record?.obj
    if (!record || !body?.items) throw undefined
    const payment_detail = mark && body.payment_detail === 'offline' ? mark : body.payment_detail
    const { order_id = '', pay_state } = await place(steps, { ...body, payment_detail }, record.result)
    Object.assign(state, { orderId: order_id, isCreatedHere: true })
    // An earlier try was paid after all.
    if (pay_state === 3) state.isOnCredit = false
    keepCodes(order_id, body)
    becomeOrder()
    closeBill()
  }

  /** Without an answer the order tells whether it is settled. */
  async function settle(mark: OfflineMark) {
    const params = { order_id: state.orderId, payment: 'offline', payment_detail: mark, union_pay_params: [] }
    try {
      await $ajax('/api/order/pay/new', params, POST_JSON).promise()
    } catch (failure) {
      if (!isUnanswered(failure as Failure)) throw failure
    }
    becomeOrder()
  }

  /** Only what is final counts: otherwise the customer may just be paying. */
  async function askOrder() {
    const { orderId, payeeCode } = state
    const answer = await $ajax('/api/order/detail', { order_id: orderId }, { noAlert: true })
      .promise()
      .catch((failure: Failure) => {
        // It would wait for ever. A sale without a code ends, and the login is offered then.
        if (payeeCode && isLoginMissing(services, failure)) throw failure
      })
    state.amount ??= answer?.data?.amt_total
    const end = answer?.data && orderPayment(answer.data)
    if (isGone || (end !== 'paid' && end !== 'closed')) return
    payments.end(orderSubject(orderId))
    await finish(end)
  }

  // The cashier may have had it paid on the page of the order.
  usePage({
    onShow() {
      if (state.end === 'unpaid') askOrder().catch(() => {})
    },
  })

  /** While the customer has a code to scan it asks without end; else behind a layer, and gives up. */
  async function followPayment({ mask, pause }: Steps) {
    const { orderId, payeeCode, record } = state
    const subject = orderSubject(orderId)
    // Money that is in the drawer can't be withdrawn.
    const isTold = record?.obj.payment_detail === 'offline'
    // What a phone pays is begun with its order.
    if (isTold || !payments.find(subject))
      payments.begin({ subject, name: { order: orderId }, isTold, note: `收款 ¥${getYuan(state.amount)}` })
    if (!payeeCode) mask('支付查询中')
    const deadline = serverNow() + LONGEST_WAIT_MS
    const isWaiting = (asked: number) => payeeCode || (asked < MOST_QUERIES && serverNow() < deadline)
    for (let asked = 0; !isGone && !state.end && isWaiting(asked); asked++) {
      await askOrder()
      if (!state.end) await pause(QUERY_PAUSE_MS)
    }
    if (!isGone && !state.end) await finish(await payments.withdraw(orderId))
  }

  async function sellOnCredit(steps: Steps) {
    await createOrder(steps)
    if (isGone) return finishUnseen()
    await finish('paid')
  }

  async function takeOffline(steps: Steps, mark: OfflineMark) {
    await (state.isSettlement ? settle(mark) : createOrder(steps, mark))
    if (isGone && state.isCreatedHere) return finishUnseen()
    await followPayment(steps)
  }

  return { state, followPayment, sellOnCredit, takeOffline }
}
