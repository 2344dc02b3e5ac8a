import { orderOf } from '@/areas/pay/underWay'
import { POST_JSON, QUIET_MASKED } from '@/common/ajax/options'
import { dataOrNone } from '@/common/ajax/refused'
import type { Id } from '@/common/api'
import type { Unsupported } from '@/common/api/cart'
import type { OrderPreview } from '@/common/api/checkout'
import type { OrderRecord } from '@/common/api/order'
import type { PayAnswer } from '@/common/api/pay'
import { TOLERANCE_MS } from '@/common/clock'
import { getSum, getYuan } from '@/common/filters/money'
import { readInstant } from '@/common/method/instant'
import {
  orderPayment,
  orderSubject,
  type Payments,
  type PaymentUnderWay,
  STILL_OPEN,
} from '@/common/payments'
import { useApp } from '@/common/services'
import type { Steps } from '@/components/action/action'
import { useSendOnce } from '@/components/action/sendOnce'
import { platform } from '@/platform'
import { findLine, lastAttempt, noteAttempt, readBill } from './bill'
import type { HandOver, SaleBody } from './sale'
import { withdrawOrder } from './withdrawing'

const linesKey = (lines: readonly { spec_id?: Id; num?: number }[] = []) =>
  lines
    .map(({ spec_id, num }) => `${spec_id}x${num}`)
    .sort()
    .join()

/** By what is sold: the next customer's bill is another. */
const saleSubject = ({ items }: Pick<SaleBody, 'items'>) => `sale:${linesKey(items)}`

/** What may have sold this bill already: without an answer, also if it has changed since, or by a code still open. */
export function findUnheard({ find }: Pick<Payments, 'find'>, body: Pick<SaleBody, 'items'>) {
  return find(saleSubject(body)) ?? find(lastAttempt() ?? '')
}

const tellRefused = ({ spec_id, msg }: Unsupported) =>
  `${findLine(readBill(), spec_id)?.goodsName || '商品'}${msg || '已不能销售'}，请重新收款`

/** No request is on its way for longer. */
const MADE_WITHIN_MS = 3 * 60_000

/** Made when the sale was sent, as far as two clocks and whole seconds can tell. */
function isOfThen({ t_created }: OrderRecord, { since }: PaymentUnderWay) {
  const made = readInstant(t_created ?? '') - since
  return !(made < -2 * TOLERANCE_MS || made > MADE_WITHIN_MS)
}

/** What tells it from the same sale at another till. */
function factsOf({ amt_total, t_created, shop, collect_nick_name, guiders }: OrderRecord) {
  const names = guiders?.map(({ name }) => name).join('、')
  const seller = collect_nick_name ? `收款人：${collect_nick_name}` : names && `导购：${names}`
  return [`¥${getYuan(amt_total)}`, t_created, shop?.name, seller].filter(Boolean).join('，')
}

/**
 * Makes the order of a sale, of the goods and at the price that the cashier saw: `review` is given what has changed.
 * When an answer is lost, the next try first looks for the order that it may have made.
 */
export function usePlacing(review: (now: OrderPreview) => void) {
  const services = useApp()
  const { $ajax, payments, goPage } = services
  const sendOnce = useSendOnce({
    place: 'POS订单',
    open: () => goPage('/pages/me/order_list?w=seller&tc=1&t=all'),
  })

  /** The order that the last try has made, or those that it may have made. */
  async function findOrders(body: SaleBody, before: PaymentUnderWay): Promise<OrderRecord[]> {
    const order_id = orderOf(before)
    if (order_id) {
      const order = await dataOrNone(services, $ajax('/api/order/detail', { order_id }, QUIET_MASKED))
      return order ? [order] : []
    }
    const newest = { type: 'shop_pos', pay_state: 'all', page: 1, num: 10 } as const
    const { data } = await $ajax('/api/agent/order/list', newest, { loading: true }).promise()
    return (data ?? []).filter(
      (order) => linesKey(order.items ?? []) === linesKey(body.items) && isOfThen(order, before),
    )
  }

  /** Only the cashier can tell whether an order of these goods is this sale. */
  async function findMade({ ask }: Pick<Steps, 'ask'>, body: SaleBody, before: PaymentUnderWay) {
    for (const made of await findOrders(body, before)) {
      if (orderPayment(made) === 'closed') continue
      const content = `上一次“${before.note}”没有收到结果。POS订单中有一笔商品相同的订单（${factsOf(made)}），是当前顾客的这一单吗？`
      const isIts = await ask(
        platform.feedback.modal({ content, confirmText: '是这一单', cancelText: '不是' }),
      )
      // Who only goes back hasn't said that it's another customer's.
      if (isIts === undefined) return Promise.reject()
      if (isIts) return made
    }
  }

  /** Stock or an offer may have ended while the customer looked for the payment code or the cash. */
  async function requireOffer(sale: SaleBody, seen?: number) {
    const { payment, payment_detail, reverse_scan_code, union_pay_params, pay_password, ...body } = sale
    if (payment === 'none') return
    const now = (await $ajax('/api/order/preview', body, POST_JSON).promise()).data ?? {}
    const [refused] = now.unsupported ?? []
    const amount = now.amt_total ?? 0
    if (!refused && amount === seen) return
    review(now)
    const change = refused ? tellRefused(refused) : `应收金额已变为¥${getSum(amount)}，请确认后再收款`
    platform.feedback.toast(change)
    return Promise.reject()
  }

  /** One that still waits for its payment is cancelled and made anew: nobody pays it beside the other way. */
  async function takeUp({ order_id, order_state, pay_state }: OrderRecord): Promise<PayAnswer | undefined> {
    // It is paid, or sold on credit.
    if (order_state !== 1) return { order_id, pay_state }
    const subject = orderSubject(order_id)
    if (!payments.find(subject)) payments.begin({ subject, name: { order: order_id } })
    const state = await withdrawOrder(services, order_id)
    if (state === 'paid') return { order_id, pay_state: 3 }
    if (state !== 'open') return undefined
    platform.feedback.toast(STILL_OPEN)
    return Promise.reject()
  }

  /** The order that has sold this already, if the cashier knows it again. */
  async function findSold(steps: Pick<Steps, 'ask'>, body: SaleBody) {
    const before = findUnheard(payments, body)
    if (!before) return undefined
    const made = await findMade(steps, body, before)
    const sold = made && (await takeUp(made))
    if (made) payments.end(before.subject)
    // Another customer may still pay it.
    else if (orderOf(before)) payments.begin({ ...before, covers: undefined })
    else await sendOnce.clear(steps, before.subject)
    return sold
  }

  async function place(
    steps: Pick<Steps, 'ask'>,
    body: SaleBody,
    { amt_total }: HandOver['result'],
  ): Promise<PayAnswer> {
    const sold = await findSold(steps, body)
    if (sold) return sold
    await requireOffer(body, amt_total)
    const subject = saleSubject(body)
    noteAttempt(subject)
    const note = `收款 ¥${getYuan(amt_total)}`
    const { data } = await sendOnce(steps, { subject, note }, () =>
      $ajax('/api/order/create', body, POST_JSON),
    )
    const order = data?.order_id
    // A cashier who doesn't wait until the customer's phone has paid may sell the same goods again.
    if (order && (body.reverse_scan_code || data.scan_img_url))
      payments.begin({ subject: orderSubject(order), name: { order }, covers: [subject], note })
    return data ?? {}
  }
  return { findSold, place }
}
