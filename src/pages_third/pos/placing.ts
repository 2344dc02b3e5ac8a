import { POST_JSON } from '@/common/ajax/options'
import type { Id } from '@/common/api'
import type { PayAnswer } from '@/common/api/pay'
import { getSum, getYuan } from '@/common/filters/money'
import { useApp } from '@/common/services'
import type { Steps } from '@/components/action/action'
import { useSendOnce } from '@/components/action/sendOnce'
import { platform } from '@/platform'
import type { HandOver, SaleBody } from './sale'

const linesKey = (lines: readonly { spec_id?: Id; num?: number }[] = []) =>
  lines
    .map(({ spec_id, num }) => `${spec_id}x${num}`)
    .sort()
    .join()

/** By what is sold and to whom: the next customer's bill is another. */
export const saleSubject = ({ items, vip_user_id = '' }: Pick<SaleBody, 'items' | 'vip_user_id'>) =>
  `sale:${vip_user_id}:${linesKey(items)}`

/**
 * Makes the order of a sale, at the price that the cashier saw: `showPrice` is given the new one. When an answer is
 * lost, the next try first looks for the order that it may have made.
 */
export function usePlacing(showPrice: (amount: number) => void) {
  const { $ajax, payments, goPage } = useApp()
  const sendOnce = useSendOnce({
    place: 'POS订单',
    open: () => goPage('/pages/me/order_list?w=seller&tc=1&t=all'),
  })

  /** Only the cashier can tell whether the newest order of these goods is this sale. */
  async function findMade({ ask }: Pick<Steps, 'ask'>, body: SaleBody, note?: string) {
    const newest = { type: 'shop_pos', pay_state: 'all', page: 1, num: 10 } as const
    const { data } = await $ajax('/api/agent/order/list', newest, { loading: true }).promise()
    const made = data?.find(({ items }) => linesKey(items ?? []) === linesKey(body.items))
    if (!made) return
    const content = `上一次“${note}”没有收到结果。POS订单中有一笔商品相同的订单（¥${getYuan(made.amt_total)}，${made.t_created}），是刚才这一单吗？`
    if (await ask(platform.feedback.modal({ content, confirmText: '是这一单', cancelText: '不是' })))
      return made
  }

  /** An offer may have ended while the customer looked for the payment code or the cash. */
  async function requirePrice(sale: SaleBody, seen?: number) {
    const { payment, payment_detail, reverse_scan_code, union_pay_params, pay_password, ...body } = sale
    if (payment === 'none') return
    const { data } = await $ajax('/api/order/preview', body, POST_JSON).promise()
    const amount = data?.amt_total ?? 0
    if (amount === seen) return
    showPrice(amount)
    platform.feedback.toast(`应收金额已变为¥${getSum(amount)}，请确认后再收款`)
    return Promise.reject()
  }

  return async (
    steps: Pick<Steps, 'ask'>,
    body: SaleBody,
    { amt_total }: HandOver['result'],
  ): Promise<PayAnswer> => {
    const subject = saleSubject(body)
    const before = payments.find(subject)
    const made = before && (await findMade(steps, body, before.note))
    if (made) {
      payments.end(subject)
      return { order_id: made.order_id, pay_state: made.pay_state }
    }
    await requirePrice(body, amt_total)
    const sending = { subject, note: `收款 ¥${getYuan(amt_total)}` }
    const { data } = await sendOnce(steps, sending, () => $ajax('/api/order/create', body, POST_JSON))
    return data ?? {}
  }
}
