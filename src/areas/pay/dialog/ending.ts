import type { Id } from '@/common/api'
import type { PaidOrder } from '@/common/api/pay'
import { getYuan } from '@/common/filters/money'
import { pageAddress } from '@/common/method'
import type { Payable } from '../types'
import type { Outcome, Run } from './channels'

export const ORDERS_PAGE = '/pages/me/order_list?w=me&t=all'
const RESULT_PAGE = '/pages/cart/success'
const GROUP_PAGE = '/pages_third/me/group_detail'

/** A group that the order has opened gets its number once the server knows that it is paid. */
const hasNumber = (group: PaidOrder['group']) => !!group?.og_id && String(group.og_id) !== '0'

/** The page of the group that a paid order is in. */
export function groupPage({ group, over_group }: PaidOrder): string | undefined {
  if (hasNumber(group)) return pageAddress(GROUP_PAGE, { group_id: group?.group_id, og_id: group?.og_id })
  if (hasNumber(over_group))
    return pageAddress(GROUP_PAGE, { auto: 1, market_id: over_group?.market_id, og_id: over_group?.og_id })
}

function pageAfterPaying({ services, result }: Run, order: PaidOrder) {
  const src = services.trust(order.free_map?.redirect_url)
  if (src) return pageAddress('/pages/home/webview', { src })
  const { n_split_order } = result
  return groupPage(order) ?? pageAddress(RESULT_PAGE, { id: order.order_id, pay_state: 3, n_split_order })
}

const isSplit = (count?: number | string): boolean => Number(count) > 1

/** Where buyers find what they have ordered: of one checkout the server may have made several orders. */
export const placedPage = (id: Id, n_split_order?: number | string) =>
  isSplit(n_split_order) ? ORDERS_PAGE : pageAddress('/pages/me/order_detail', { id })

/** The mini program pays the first order of a checkout alone. */
export const leavesOthers = ({ answer, result }: Run) =>
  !!answer.wxpay?.isJumpMini && isSplit(result.n_split_order)

/** What takes the place of the checkout. `named`: the page that its opener wants after a payment. */
export function nextPage(run: Run, outcome: Outcome, named?: string): string {
  const { order_id: id, pay_state, errmsg_pay: err } = run.answer
  const { n_split_order } = run.result
  if (outcome.end === 'relayed') return outcome.page
  if (leavesOthers(run)) return ORDERS_PAGE
  if (outcome.end === 'paid') return named || pageAfterPaying(run, outcome.order)
  // An order that says that it is due can be paid there, after another look.
  const isPayable = outcome.end === 'unpaid' || (outcome.end === 'open' && outcome.isDue)
  if ((isPayable || outcome.end === 'closed') && id) return placedPage(id, n_split_order)
  if (outcome.end === 'open') return pageAddress(RESULT_PAGE, { id, pay_state: 2, n_split_order })
  return pageAddress(RESULT_PAGE, { id, pay_state, err, n_split_order })
}

function transformTrackData({ orderList }: Payable) {
  const lines: Payable['orderList'] = Array.isArray(orderList) ? orderList.filter(Boolean) : []
  return lines.map(({ goods_id, goods_name, goods_state, payments, shop_id, spec_id, num, ...line }) => ({
    goods_id,
    goods_name,
    goods_state,
    payments: payments ?? '',
    shop_id,
    spec_id,
    spec_name: line.spec_name || line.spec?.spec_name,
    price: line.price ?? line.spec?.price,
    num,
  }))
}

export const reportOrder = ({ services, answer: { order_id } }: Run) =>
  void services.$report('other', { ct: 'goods', dt: 'order', action: 'order', order_id })

export function reportPayment({ services, result }: Run, order_id: Id | undefined, success: boolean) {
  if (!order_id) return
  services.$report('other', {
    ct: 'goods',
    dt: 'pay',
    action: 'pay',
    order_id,
    success,
    s_val: getYuan(result.amt_total),
    ext_json: JSON.stringify(transformTrackData(result)),
  })
}
