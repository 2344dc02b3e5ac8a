import type { CheckoutLine } from '@/common/api/cart'
import type { OrderPreview, PointsOffer } from '@/common/api/checkout'
import type { Coupon } from '@/common/api/coupon'

/** What the page makes of its last preview. Amounts are in fen. */
export interface CheckoutSummary
  extends Pick<
    OrderPreview,
    'purchase_limit_msg' | 'luck_free_order_msg' | 'wrong_address' | 'split_prompt'
  > {
  /** The server has named the amounts. */
  isPriced: boolean
  goods_amount: number
  logistics_fee: number
  discount: number
  total: number
  /** `amount` is without its sign. */
  bill?: { name: string; amount: number; sign: '+' | '-' | '' }[]
  coupon: Coupon[]
  integral_info?: PointsOffer | null
  n_split_order?: number
  /** Pieces, by `deductionKey`. */
  cloud_deduction?: Record<string, number>
}

export const noSummary = (): CheckoutSummary => ({
  isPriced: false,
  goods_amount: 0,
  logistics_fee: 0,
  discount: 0,
  total: 0,
  coupon: [],
})

/** Of a failed preview: what was on offer before can still be taken off the order. */
export const withoutAmounts = ({ coupon, integral_info }: CheckoutSummary): CheckoutSummary => ({
  ...noSummary(),
  coupon,
  integral_info,
})

export const deductionKey = ({ goods_id, spec }: CheckoutLine) => `${goods_id}-${spec.spec_id}`

export function toSummary(answer: OrderPreview): CheckoutSummary {
  const { purchase_limit_msg, luck_free_order_msg, wrong_address, split_prompt, integral_info, bill } = answer
  const deducted = (answer.cloud_deduction ?? []).flatMap(({ goods_id, spec_id, num }) =>
    num ? [[`${goods_id}-${spec_id}`, num] as const] : [],
  )
  return {
    isPriced: true,
    goods_amount: answer.amt_goods ?? 0,
    logistics_fee: answer.amt_logistics ?? 0,
    discount: answer.amt_discount ?? 0,
    total: answer.amt_total ?? 0,
    bill: bill?.length ? bill.map(toBillRow) : undefined,
    coupon: answer.coupon_list ?? [],
    n_split_order: answer.n_split_order || 1,
    cloud_deduction: Object.fromEntries(deducted),
    purchase_limit_msg,
    luck_free_order_msg,
    wrong_address,
    split_prompt,
    integral_info,
  }
}

function toBillRow({ name, amount }: { name: string; amount: number }) {
  return { name, amount: Math.abs(amount), sign: amount > 0 ? '+' : amount < 0 ? '-' : '' } as const
}

export const standingErrorOf = ({ purchase_limit_msg, policy_balance_lack }: OrderPreview) =>
  purchase_limit_msg || (policy_balance_lack ? '您的政策账户/邮费账户余额不足，请找上级充值' : '')

/** What to tell of a split, if the buyer hasn't heard it from the summary `before`. */
export function splitNotice({ split_prompt, n_split_order = 1 }: CheckoutSummary, before: CheckoutSummary) {
  const hasNewCount = n_split_order > 1 && n_split_order !== before.n_split_order
  if (split_prompt) return hasNewCount || split_prompt !== before.split_prompt ? split_prompt : undefined
  return hasNewCount ? `您选购的商品涉及多仓发货，届时将拆分${n_split_order}个订单发货，请知悉` : undefined
}

/** A text in runs of digits and of other signs. */
export const toRuns = (text: string) =>
  (text.match(/\d+|\D+/g) ?? []).map((run) => ({ text: run, isNumber: /\d/.test(run) }))
