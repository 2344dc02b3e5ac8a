import { payingOf } from '@/areas/order/paying'
import { toPayParams, UNION } from '@/areas/pay/dialog/choice'
import { codesOf } from '@/areas/pay/ways'
import { serverPath } from '@/common/ajax'
import type { Id } from '@/common/api'
import type { OrderRecord } from '@/common/api/order'
import type { PayAnswer, PayWayEntry } from '@/common/api/pay'
import { decode } from '@/common/method/url'
import type { Services } from '@/common/services'

/** The order that a link names. Nothing else of the link counts: anybody may have written it. */
export function readOrderName(obj = ''): { order_id?: Id; order_no?: string } {
  try {
    const { order_id, order_no } = JSON.parse(decode(obj)) ?? {}
    return { order_id, order_no }
  } catch {
    return {}
  }
}

/** An order, and what is still to be paid of it. */
export interface Bill {
  order: OrderRecord
  rest: number
}

/** Has the server begin a payment that WeChat asks the user to confirm. None: the order can't be paid so. */
export async function beginInWechat({ $ajax }: Services, { order, rest }: Bill): Promise<PayAnswer['wxpay']> {
  const [ways, request] = payingOf(order)
  const offered = await $ajax(serverPath(ways.url), { ...ways.obj }, ways.cfg).promise()
  const codes = ((offered.data ?? []) as PayWayEntry[]).map(codesOf)
  const wechat = codes.find(({ paymentProcessType }) => paymentProcessType === 'wxpay')
  if (!wechat) return undefined
  const params = toPayParams({ ...wechat, name: '' }, order.payment === UNION ? rest : undefined)
  const { data } = await $ajax(serverPath(request.url), { ...request.data, ...params }, request.cfg).promise()
  return (data as PayAnswer | null)?.wxpay
}
