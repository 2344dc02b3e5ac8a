import { isOffline } from '@/areas/pay/ways'
import type { OrderLine, OrderRecord } from '@/common/api/order'
import { sum } from '@/common/method/number'
import { getTimeByNum } from '@/common/method/time'
import { CONFIRMING } from '@/common/payments'
import { isOwing } from './rules'

/** "已购买2箱3盒，共27盒", or "已购买5盒" when all was bought in the base unit. */
export function unitText({ sale_unit_list: units, num }: Pick<OrderLine, 'sale_unit_list' | 'num'>) {
  if (!units?.length) return ''
  const whole = `${num ?? 0}${units[0]?.convert_unit ?? ''}`
  if (sum(units, (unit) => unit.num) === Number(num)) return `已购买${whole}`
  return `已购买${units.map((unit) => `${unit.num ?? 0}${unit.unit ?? ''}`).join('')}，共${whole}`
}

/** What follows the word of a button while time runs: "(01时02分05秒)". Whole days are left out. */
export function timeLeftText(seconds: number) {
  const { h, m, s } = getTimeByNum(seconds)
  return `(${Number(h) ? `${h}时` : ''}${m}分${s}秒)`
}

interface PayStanding {
  order: OrderRecord
  /** Of the time to pay it; none once that is up. */
  secondsLeft?: number
  /** The phone has told that it is paid, and the server hasn't. */
  isConfirming?: boolean
}

/** The button for an unpaid order; none when there is nothing for its buyer to pay. */
export function payText({ order, secondsLeft, isConfirming }: PayStanding) {
  const isBegun = order.pay_state === 2
  // Money that was handed over is for the seller to confirm.
  if (order.order_state !== 1 || !isOwing(order) || (isBegun && isOffline(order))) return ''
  if (isConfirming) return CONFIRMING
  if (isBegun) return '去支付'
  return secondsLeft === undefined ? '' : `去支付${timeLeftText(secondsLeft)}`
}

export const reviewText = ({ remark_state }: OrderRecord) =>
  String(remark_state) === '0' ? '去评价' : '去追评'

const PRESENT_TAGS: Record<number, string> = { 1: '赠品', 2: '加价购' }

/** The tags before the name of a line. */
export function lineTags({ market_type, is_present = 0, is_combined }: OrderLine, isCardItem: boolean) {
  const combined = isCardItem ? '卡项商品' : '组合商品'
  const tags = [market_type === 'pre_sell' && '预售', PRESENT_TAGS[is_present], !!is_combined && combined]
  return tags.filter((tag) => typeof tag === 'string')
}
