import type { Id } from '@/common/api'
import type { Trade, WxpayRecord } from '@/common/api/pay'
import { Deferred } from '@/common/deferred'
import { useApp } from '@/common/services'
import { type Steps, useAction } from '@/components/action/action'
import type { ModalOptions } from '@/components/dialog/vModal.vue'
import { usePolling } from '@/components/time/timers'
import { platform } from '@/platform'
import { askAfter, needsRelay, openAlipayPage, relayPage } from '../detours'

/** Resolves once the payment may have been made. Rejects when there is nothing to confirm here. */
type Channel = (trade: Trade, ask: Steps['ask']) => unknown

/** Runs the channel of a business payment and confirms it. */
export function useTrade(confirm: (options: ModalOptions) => Deferred<void, unknown> | undefined) {
  const services = useApp()
  const poll = usePolling()

  async function onAlipayPage({ transId, jumpUrl: url = '' }: Trade, ask: Steps['ask']) {
    if (!url) return
    if (needsRelay(services)) {
      platform.pages.navigateTo(relayPage({ chargeId: transId, url }))
      return Promise.reject()
    }
    const asked = confirm(askAfter('支付宝'))
    openAlipayPage(services, url)
    await ask(asked, { busy: true }).catch(() => {})
  }

  const channels = new Map<string | undefined, Channel>([
    ['wxpay', (trade) => services.wechat.pay(trade as WxpayRecord)],
    ['alipay', ({ sign = '' }) => platform.payment.pay({ provider: 'alipay', orderInfo: sign })],
    ['alipayH5', onAlipayPage],
    // The request that opened the payment has carried the password.
    ['balance', () => {}],
    ['zhongjin', () => {}],
  ])

  async function askServer(transId: Id) {
    const { data } = await services
      .$ajax('/api/scan/recharge/result', { transId }, { noAlert: true })
      .promise()
    if (data !== 'successful') return Promise.reject(data === 'waiting' ? undefined : 'fail')
  }

  const run = useAction(async ({ ask }, channel: Channel, trade: Trade, transId: Id, paid: Deferred) => {
    await channel(trade, ask)
    await poll({ requestFn: () => askServer(transId), loading: true }).then(
      () => void paid.resolve(),
      () => void paid.reject(),
    )
  })

  /** Resolves when the payment is confirmed and rejects when it isn't. Stays open when the user gives it up. */
  return function toPay(way: { paymentProcessType?: string }, trade?: Trade | null) {
    const paid = new Deferred()
    const channel = channels.get(way.paymentProcessType)
    if (!channel) {
      platform.feedback.toast('该方式暂不支持')
      return paid.reject()
    }
    if (!trade?.transId) return paid.resolve()
    run(channel, trade, trade.transId, paid)
    return paid
  }
}
