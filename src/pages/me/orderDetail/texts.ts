/*
 * Turns the fields of an order and its lines into the texts and sums of the detail page. Each
 * function works from its arguments and fixed tables alone, and an empty string means that there
 * is nothing to show.
 */
import { CHANNELS } from '@/areas/pay/channelTable'
import type { OrderLine, OrderLineBase, OrderRecord } from '@/common/api/order'
import { getYuan } from '@/common/filters/money'
import { timeFilter } from '@/common/filters/time'

/** How it was paid; nothing while it isn't. */
export function channelText({ payment_process_type: channel, pay_state }: OrderRecord) {
  if (!channel || pay_state === 1 || pay_state === 2) return ''
  return channel === 'unionPay' ? '组合支付' : (CHANNELS[channel]?.name ?? '其它')
}

const CROSS_BORDER = ['bonded_area', 'hongkong', 'oversea']

/**
 * One cross-border line is enough for the customs text, but only at `pay_state` 3.
 */
export const noLogisticsText = ({ pay_state, items }: OrderRecord) =>
  pay_state === 3 && items?.some(({ goods_trade_type = '' }) => CROSS_BORDER.includes(goods_trade_type))
    ? '您购买的商品正在清关中，请耐心等待'
    : '暂无物流信息'

export function specText({ crowd }: OrderRecord, { price, spec_name }: OrderLine) {
  const support = crowd?.support_type === 'all' ? '全款支持，' : `${getYuan(price)}元支持，`
  return (crowd ? support : '') + (spec_name ?? '')
}

/** When a pre-sale ships. */
export function shippingText({ market_type, deliver_type, deliver_time, deliver_days, pay_tern }: OrderLine) {
  if (market_type !== 'pre_sell' || !deliver_type) return ''
  if (deliver_type === 1 && deliver_time) return timeFilter(deliver_time, 'YYYY.MM.dd')
  if (!deliver_days) return ''
  // Type 2 means within the days, any other type after them; type 1 without a date ends up here
  // too. Type 2 with 15 days and `pay_tern` 2 gives 付尾款后15天内.
  return `付${pay_tern === 2 ? '尾' : ''}款后${deliver_days}天${deliver_type === 2 ? '内' : '后'}`
}

export function cancelledText({ order_partial_cancel_num: cancelled, num }: OrderLineBase) {
  if (!cancelled) return ''
  // With 2 of 5 cancelled it reads 取消2件, with 5 of 5 已取消.
  return cancelled === num ? '已取消' : `取消${cancelled}件`
}

export interface Sum {
  name?: string
  sign: string
  amount: number
}

/** The rows above the total. */
export function sumsOf(order: OrderRecord): Sum[] {
  const { bill, amt_goods, amt_logistics, amt_discount, virtual, self_take } = order
  const isSent = !virtual && !self_take
  // An empty bill counts as none.
  const entries = bill?.length
    ? bill
    : [
        { name: '商品金额', amount: amt_goods },
        ...(isSent ? [{ name: '运费', amount: amt_logistics }] : []),
        { name: '优惠', amount: -(amt_discount ?? 0) },
      ]
  return entries.map(({ name, amount }, index) => {
    const value = amount ?? 0
    // The first row is what the others add to or take from, so it has no sign. A discount of 20
    // comes in as -20 and leaves as 20 with '-'.
    return { name, amount: Math.abs(value), sign: !index || !value ? '' : value > 0 ? '+' : '-' }
  })
}
