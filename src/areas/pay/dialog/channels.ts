import type { Id } from '@/common/api'
import type { PaidOrder, PayAnswer, PayParams } from '@/common/api/pay'
import type { Deferred } from '@/common/deferred'
import type { Services } from '@/common/services'
import type { ModalOptions } from '@/components/dialog/vModal.vue'
import type { usePolling } from '@/components/time/timers'
import { platform } from '@/platform'
import { askAfter, cancelOrder, describeLines, needsRelay, openAlipayPage, relayPage } from '../detours'
import type { MiniPayment, Payable } from '../types'

export type Outcome =
  | { end: 'paid'; order: PaidOrder }
  /** Not paid: a new order goes on to its own page, or to the result page that tells why. */
  | { end: 'detail' | 'result' }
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
  /** Tells whether the user chose its confirm button. */
  askUser(options: ModalOptions): Promise<boolean>
  showCode(title: string, picture: string): Deferred<void, unknown> | undefined
}

const DETAIL: Outcome = { end: 'detail' }
const RESULT: Outcome = { end: 'result' }
const paid = (order: PaidOrder): Outcome => ({ end: 'paid', order })

const isOpen = ({ pay_state }: PaidOrder) => [1, 2].includes(Number(pay_state))
const isPaid = (order: PaidOrder | null): order is PaidOrder => Number(order?.pay_state) === 3

async function askServer({ services: { $ajax }, answer: { order_id }, transId }: Run): Promise<PaidOrder> {
  if (transId) {
    const { data } = await $ajax('/api/order/pay/new/getPay', { transId }, { noAlert: true }).promise()
    return Number(data?.state) === 1 ? {} : Promise.reject()
  }
  if (!order_id) return Promise.reject('fail')
  const { data } = await $ajax('/api/order/detail', { order_id }, { noAlert: true }).promise()
  return isPaid(data) ? data : Promise.reject()
}

/** Asks the server until it says that it is paid. While a code is on screen, no layer covers it. */
function confirm(run: Run, requestTimes: number, code?: Deferred<void, unknown>): Promise<Outcome> {
  const requestFn = () => (code && code.state() !== 'notyet' ? Promise.reject('fail') : askServer(run))
  return run.poll({ requestTimes, requestFn, loading: !code }).then(paid, () => DETAIL)
}

const cancelAndCheck = async (run: Run) =>
  (await cancelOrder(run.services, run.answer.order_id)) ? confirm(run, 1) : DETAIL

/** The phone's own WeChat Pay or Alipay, whose word counts. */
const onPhone = ({ services, answer }: Run, payment: Promise<unknown>) =>
  payment.then(
    () => paid(answer),
    () => cancelOrder(services, answer.order_id).then(() => DETAIL),
  )

async function inMiniProgram(run: Run) {
  const { services, answer, parm, result, totalPay } = run
  const fromAccounts = (parm.union_pay_params ?? [])
    .filter(({ payment }) => payment === 'balance' || payment === 'storeCard')
    .reduce((sum, { amount }) => sum + amount, 0)
  services.wechat.payMiniPro({
    order_id: answer.order_id,
    ...describeLines(result.orderList),
    total: (totalPay - fromAccounts) / 100,
    payment: parm.payment,
    payment_detail: parm.payment_detail,
    union_pay_params: parm.union_pay_params,
    group: answer.group,
  } satisfies MiniPayment)
  return (await run.askUser(askAfter('微信小程序'))) ? confirm(run, 1) : cancelAndCheck(run)
}

async function onAlipayPage(run: Run): Promise<Outcome> {
  const { services, answer, isOrder } = run
  const url = answer.sign_param
  if (!url) return RESULT
  const relay = needsRelay(services) && relayPage({ url, orderId: answer.order_id })
  if (relay && isOrder) return { end: 'relayed', page: relay }
  const asked = run.askUser(askAfter('支付宝'))
  if (relay) platform.pages.navigateTo(relay)
  else openAlipayPage(services, url)
  await asked
  return cancelAndCheck(run)
}

const byPayeeCode = (provider: string) => (run: Run) => {
  const picture = run.answer.scan_img_url
  if (picture) return confirm(run, 40, run.showCode(`${provider}付款码`, picture))
  platform.feedback.toast('没有返回收款码')
  return DETAIL
}

const atOnce = (run: Run) => (isOpen(run.answer) ? confirm(run, 10) : paid(run.answer))

const CHANNELS = new Map<string | undefined, (run: Run) => Outcome | Promise<Outcome>>(
  Object.entries({
    wxpay(run: Run) {
      const { wxpay } = run.answer
      if (!wxpay) return RESULT
      return wxpay.isJumpMini ? inMiniProgram(run) : onPhone(run, run.services.wechat.pay(wxpay))
    },
    alipay(run: Run) {
      const orderInfo = run.answer.sign_param
      return orderInfo ? onPhone(run, platform.payment.pay({ provider: 'alipay', orderInfo })) : RESULT
    },
    alipayH5: onAlipayPage,
    zhongjin: (run: Run) => (isOpen(run.answer) ? confirm(run, 10) : RESULT),
    zjScanWxPay: byPayeeCode('微信'),
    ZjScanAliPay: byPayeeCode('支付宝'),
    zjReverseScanWxPay: atOnce,
    balance: atOnce,
  }),
)

export async function runChannel(channel: string | undefined, run: Run): Promise<Outcome> {
  if (isPaid(run.answer)) return paid(run.answer)
  try {
    return await (CHANNELS.get(channel)?.(run) ?? RESULT)
  } catch (error) {
    // The order exists: a checkout that stayed open would place another.
    console.error(error)
    return DETAIL
  }
}
