import { computed, reactive, ref } from 'vue'
import type { Id } from '@/common/api'
import type { Trade } from '@/common/api/pay'
import { getYuan } from '@/common/filters/money'
import { useApp } from '@/common/services'
import type { Steps } from '@/components/action/action'
import { type Look, type Sending, useSendOnce } from '@/components/action/sendOnce'
import { useEvents } from '@/components/time/events'
import { tellEnd } from './modal/channels'
import type PayModal from './payModal.vue'
import type { BusinessWay } from './types'
import { usePaymentUnderWay } from './underWay'

/** What a page tells of the money that has gone. */
export interface PaidTrade {
  /** Fen. */
  amount?: number
  transId?: Id
}

interface TradeOptions extends Look {
  /** What is paid for, by which another visit finds it again. */
  subject(): string
  /** Also later, when the server has heard of it: the phone may have dropped the page that has opened it. */
  paid(trade: PaidTrade): unknown
}

/** A payment that is no order, from the request that opens it to its end. */
export function useTrade(
  sheet: { readonly value: Pick<InstanceType<typeof PayModal>, 'toPay'> | null },
  { subject, paid, ...look }: TradeOptions,
) {
  const { payments } = useApp()
  const sendOnce = useSendOnce(look)
  const isPaying = ref(false)

  const settle = (end: string, trade: PaidTrade) => (end === 'paid' ? paid(trade) : look.reload?.())

  usePaymentUnderWay(
    () => (isPaying.value ? undefined : subject()),
    (state, { amount, name }) => {
      tellEnd(state)
      return settle(state, { amount, transId: name && 'trade' in name ? name.trade : undefined })
    },
  )

  // The relay page has heard of a payment, perhaps of another.
  useEvents().on('charge', () => void payments.ask(subject()))

  async function pay(
    steps: Pick<Steps, 'ask'>,
    way: BusinessWay,
    amount: number,
    open: () => { promise(): Promise<{ data: Trade | null }> },
  ) {
    const sending: Sending = { subject: subject(), note: `充值 ¥${getYuan(amount)}`, amount }
    isPaying.value = true
    try {
      const { data } = await sendOnce(steps, sending, open)
      const end = (await sheet.value?.toPay(way, data, sending)) ?? 'open'
      await settle(end, { amount, transId: data?.transId })
    } finally {
      isPaying.value = false
    }
  }

  return reactive({
    /** The last one is still being confirmed: the button says so, and a tap on it runs `clear`. */
    isOpen: computed(() => !isPaying.value && !!payments.find(subject())),
    clear: (steps: Pick<Steps, 'ask'>) => sendOnce.clear(steps, subject()),
    /** Recharges with so many fen; `open` posts what opens the payment. */
    pay,
  })
}
