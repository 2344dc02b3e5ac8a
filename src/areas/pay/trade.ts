import { computed, reactive, ref } from 'vue'
import type { Trade } from '@/common/api/pay'
import { useApp } from '@/common/services'
import type { Steps } from '@/components/action/action'
import { type Look, type Sending, useSendOnce } from '@/components/action/sendOnce'
import { useEvents } from '@/components/time/events'
import { tellEnd } from './modal/channels'
import type PayModal from './payModal.vue'
import type { BusinessWay } from './types'
import { usePaymentUnderWay } from './underWay'

interface TradeOptions extends Look {
  /** What is paid for, by which another visit finds it again. */
  subject(): string
  /** Also later, when the server has heard of it. */
  paid(): unknown
}

/** A payment that is no order, from the request that opens it to its end. */
export function useTrade(
  sheet: { readonly value: Pick<InstanceType<typeof PayModal>, 'toPay'> | null },
  { subject, paid, ...look }: TradeOptions,
) {
  const { payments } = useApp()
  const sendOnce = useSendOnce(look)
  const isPaying = ref(false)

  const settle = (end: string) => (end === 'paid' ? paid() : look.reload?.())

  usePaymentUnderWay(
    () => (isPaying.value ? undefined : subject()),
    (state) => {
      tellEnd(state)
      return settle(state)
    },
  )

  // The relay page has heard of a payment, perhaps of another.
  useEvents().on('charge', () => void payments.ask(subject()))

  async function pay(
    steps: Pick<Steps, 'ask'>,
    way: BusinessWay,
    note: string,
    open: () => { promise(): Promise<{ data: Trade | null }> },
  ) {
    const sending: Sending = { subject: subject(), note }
    isPaying.value = true
    try {
      const { data } = await sendOnce(steps, sending, open)
      await settle((await sheet.value?.toPay(way, data, sending)) ?? 'open')
    } finally {
      isPaying.value = false
    }
  }

  return reactive({
    /** The last one is still being confirmed: the button says so, and a tap on it runs `clear`. */
    isOpen: computed(() => !isPaying.value && !!payments.find(subject())),
    clear: (steps: Pick<Steps, 'ask'>) => sendOnce.clear(steps, subject()),
    /** `open` posts what opens the payment; `note` is what its user calls it. */
    pay,
  })
}
