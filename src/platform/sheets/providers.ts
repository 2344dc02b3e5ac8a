import type { PaymentRequest } from '../payment'
import { hasStandIns } from '../release'
import { chooseOutcome } from './dialogs'

// Stands in for WeChat and Alipay: the user picks the outcome, and the development server is told of it, as
// they would tell a real one.

type Outcome = 'paid' | 'failed' | 'cancelled'

/** "late": the phone hears of the payment, and the server doesn't yet. */
const OUTCOMES: Record<string, Outcome | 'late'> = {
  '支付成功，稍后通知': 'late',
  支付成功: 'paid',
  支付失败: 'failed',
  取消支付: 'cancelled',
}

const PROVIDER_PAGE = /^\/dev\/provider\/(order\/)?\d+$/

async function play(title: string, page: string): Promise<Outcome> {
  const outcome = (await chooseOutcome(title, OUTCOMES)) ?? 'cancelled'
  const told = outcome === 'late' ? 'paid' : outcome
  // The payments of any other server name no such page: nobody can pay them here.
  const answer =
    hasStandIns && PROVIDER_PAGE.test(page)
      ? await fetch(page, { method: 'POST', body: new URLSearchParams({ outcome }) }).catch(() => {})
      : undefined
  return told === 'paid' && !answer?.ok ? 'failed' : told
}

export function playPayment(request: PaymentRequest): Promise<Outcome> {
  const [title, order] =
    request.provider === 'wxpay' ? ['微信支付', request.package] : ['支付宝', request.orderInfo]
  return play(title, new URLSearchParams(order).get('notify_url') ?? '')
}

/** A mini program that is opened for an order pays it. */
export async function playMiniProgram(path: string) {
  const record = new URLSearchParams(path.split('?')[1]).get('obj') ?? ''
  const orderId = /"order_id":"?(\d+)/.exec(record)?.[1]
  if (orderId) await play('微信小程序支付', `/dev/provider/order/${orderId}`)
  else await chooseOutcome('已打开微信小程序', { 返回应用: true }, path)
}
