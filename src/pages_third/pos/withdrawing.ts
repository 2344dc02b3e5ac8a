import { dropCodes, sendHeldCodes } from '@/areas/code/heldCodes'
import { END_WORDS } from '@/areas/pay/modal/channels'
import type { Id } from '@/common/api'
import { isSameId } from '@/common/method/record'
import type { PaymentState } from '@/common/payments'
import type { Services } from '@/common/services'
import { rememberForUser } from '@/common/store/memory'
import { platform } from '@/platform'
import { parkedBill, unparkBill } from './bill'

/** "open": its payment may still come, or no answer has told; another try will. */
type Withdrawal = Exclude<PaymentState, 'unpaid'> | 'cancelled'

/** Cancels an order unless it is paid, so that its goods can be sold again. */
export async function withdrawOrder({ $ajax, payments }: Services, order_id: Id): Promise<Withdrawal> {
  const state = await payments.withdraw(order_id)
  if (state === 'closed') dropCodes(order_id)
  if (state !== 'unpaid') return state
  try {
    await $ajax('/api/order/cancel', { order_id }, { type: 'post', noAlert: true }).promise()
  } catch {
    // A refusal may tell of a payment that was quicker.
    return 'open'
  }
  dropCodes(order_id)
  return 'cancelled'
}

const TOLD = { paid: '顾客已付款，收款成功', closed: END_WORDS.closed, cancelled: '已取消收款' }

/** Nobody waits for the money any more: the bill can come back once its order surely won't be paid. */
export async function takeBillBack(services: Services, orderId: Id) {
  const state = await withdrawOrder(services, orderId)
  if (state === 'open') return
  const isLast = isSameId(parkedBill()?.orderId, orderId)
  if (!unparkBill(orderId, state === 'paid')) return
  if (isLast) platform.feedback.toast(TOLD[state])
  // The next customer hasn't paid by that. What has ended elsewhere is no news by now.
  else if (state !== 'closed') platform.feedback.toast(`之前的扫码订单：${TOLD[state]}`)
  if (state === 'paid') await sendHeldCodes(services, orderId)
}

const LONGEST_WAIT_MS = 3000

/** `over`: it is known whether the last bill can come back, or isn't to be waited for. */
export const lastWithdrawal = rememberForUser(() => ({ over: Promise.resolve() }))

/** Once the page that follows a customer's code is left. A bill begun meanwhile would lack what comes back. */
export function leaveCode(services: Services, orderId: Id) {
  const layer = services.$showLoading({ title: '正在取消收款', mask: true, holdsBack: true })
  const tooLate = new Promise<void>((resolve) => setTimeout(resolve, LONGEST_WAIT_MS))
  lastWithdrawal(services).over = Promise.race([takeBillBack(services, orderId), tooLate]).finally(() =>
    services.$hideLoading(layer),
  )
}
