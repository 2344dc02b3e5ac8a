import type { Id } from '@/common/api'
import type { Channel, Trade, WxpayRecord } from '@/common/api/pay'
import { type PaymentState, STILL_OPEN } from '@/common/payments'
import { useApp } from '@/common/services'
import type { Sending } from '@/components/action/sendOnce'
import { usePolling } from '@/components/time/timers'
import { platform } from '@/platform'
import { type AskHow, askAfter, needsRelay, openAlipayPage, relayPage } from '../detours'
import { usePhoneWord } from '../phoneWord'

/** "relayed": the relay page shows the way, and the user comes back from there. */
export type TradeEnd = PaymentState | 'relayed'

export const END_WORDS = {
  unpaid: '支付未完成，可以重新支付',
  open: STILL_OPEN,
  closed: '订单已关闭，如已付款将原路退回',
} satisfies Partial<Record<TradeEnd, string>>

/** One sentence for all. What follows a success is the page's. */
export function tellEnd(end: TradeEnd) {
  const words: Partial<Record<TradeEnd, string>> = END_WORDS
  const text = words[end]
  if (text) platform.feedback.toast(text, { duration: 3000 })
}

/** The payment as it is noted. */
interface Noted extends Sending {
  name: { trade: Id }
}

type Road = (trade: Trade, noted: Noted) => Promise<TradeEnd> | TradeEnd

/** The channels of business payments. Each tells how its payment ended. */
export function useChannels(askHow: AskHow) {
  const services = useApp()
  const { payments, wechat } = services
  const poll = usePolling()
  const hearPhone = usePhoneWord()

  /** By its name: another window may have heard how it ended, and forgotten it. */
  const ask = ({ subject, name }: Noted) => payments.ask(subject, name)

  const confirm = (noted: Noted): Promise<TradeEnd> =>
    poll<TradeEnd>({
      async requestFn() {
        const state = await ask(noted)
        return state === 'open' ? Promise.reject() : state
      },
      loading: true,
    }).catch(() => 'open')

  /** The user has broken it off. No call withdraws it, so it may be tried again only if it surely isn't paid. */
  async function giveUp(noted: Noted, isUnpaid: boolean): Promise<TradeEnd> {
    const state = await ask(noted)
    if (state !== 'open' || !isUnpaid) return state
    payments.end(noted.subject)
    return 'unpaid'
  }

  const onPhone =
    (pay: (trade: Trade) => Promise<unknown>): Road =>
    async (trade, noted) => {
      const word = await hearPhone(pay(trade))
      if (word === 'cancelled' || word === 'failed') return giveUp(noted, word === 'cancelled')
      if (word === 'paid') payments.begin({ ...noted, isTold: true })
      return confirm(noted)
    }

  async function onAlipayPage({ transId, jumpUrl: url }: Trade, noted: Noted): Promise<TradeEnd> {
    if (!url) return giveUp(noted, true)
    if (needsRelay(services)) {
      platform.pages.navigateTo(relayPage({ chargeId: transId, url }))
      return 'relayed'
    }
    const told = askHow(askAfter('支付宝'))
    openAlipayPage(services, url)
    return (await told) === 'trouble' ? giveUp(noted, false) : confirm(noted)
  }

  /** The request that opened the payment has carried the password. */
  const atOnce: Road = (_, noted) => confirm(noted)

  /** Null: it pays orders only. */
  const roads: Record<Channel, Road | null> = {
    wxpay: onPhone((trade) => wechat.pay(trade as WxpayRecord)),
    alipay: onPhone(({ sign = '' }) => platform.payment.pay({ provider: 'alipay', orderInfo: sign })),
    alipayH5: onAlipayPage,
    balance: atOnce,
    zhongjin: atOnce,
    shopBalance: null,
    storeCard: null,
    zjScanWxPay: null,
    ZjScanAliPay: null,
    zjReverseScanWxPay: null,
    offline: null,
    offlineRebate: null,
  }

  /** Pays what the server has opened, and tells the user how it ended, unless that is as it should be. */
  return async function toPay(
    { paymentProcessType }: { paymentProcessType?: Channel },
    trade: Trade | null | undefined,
    sending: Sending,
  ): Promise<TradeEnd> {
    const road = paymentProcessType && roads[paymentProcessType]
    if (!trade?.transId && road === atOnce) return 'paid'
    if (!road || !trade?.transId) {
      platform.feedback.toast('该方式暂不支持')
      return Promise.reject()
    }
    const noted = { ...sending, name: { trade: trade.transId } }
    payments.begin(noted)
    const end = await road(trade, noted)
    tellEnd(end)
    return end
  }
}
