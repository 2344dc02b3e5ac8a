import { computed, reactive, shallowRef, watch } from 'vue'
import type { Id } from '@/common/api'
import { pageAddress } from '@/common/method/url'
import type { PaymentState, PaymentUnderWay } from '@/common/payments'
import { useApp } from '@/common/services'
import { useEvents } from '@/components/time/events'
import { useRepeat } from '@/components/time/timers'
import { useInSight } from '@/platform/pages'

export const ASK_AGAIN_MS = 3000

type End = Exclude<PaymentState, 'open'>

/** The order that it pays, where that is what it pays. */
export const orderOf = ({ name }: PaymentUnderWay): Id | undefined =>
  name && 'order' in name ? name.order : undefined

/**
 * The payment for a subject while it is under way, or the first of several: the server goes on being asked after
 * all of them as long as their page is in sight. `ended` is told how one went, whoever has asked, once the page is
 * in sight. `steady`: it asks as often as at first, however long that takes.
 */
export function usePaymentUnderWay(
  subjects: () => string | string[] | undefined,
  ended: (state: End, payment: PaymentUnderWay) => void,
  how?: { steady: boolean },
) {
  const { payments } = useApp()
  const found = computed(() => [subjects() ?? []].flat().flatMap((subject) => payments.find(subject) ?? []))

  // The app asks as well when it is shown again, and other pages do.
  const inSight = useInSight()
  const ending = shallowRef<[End, PaymentUnderWay]>()
  useEvents(payments.events).on('ended', (name, state) => {
    const payment = found.value.find(({ subject }) => subject === name)
    if (payment) ending.value = [state, payment]
  })
  watch([ending, inSight], ([end, isSeen]) => {
    if (!end || !isSeen) return
    ending.value = undefined
    ended(...end)
  })

  useRepeat(
    () => Promise.all(found.value.map(({ subject }) => payments.ask(subject))),
    ASK_AGAIN_MS,
    () => found.value.some(({ name }) => name),
    how,
  )
  return computed(() => found.value[0])
}

/**
 * For a page that sells what nobody buys twice, and learns from the server that it is bought: meanwhile it says
 * that the payment is being confirmed, and leads to the order. `reload` is given the order that is paid.
 */
export function usePurchaseUnderWay(subjects: () => string[], reload: (paidOrder?: Id) => unknown) {
  const { goPage } = useApp()
  const payment = usePaymentUnderWay(
    subjects,
    (state, ended) => void reload(state === 'paid' ? orderOf(ended) : undefined),
  )
  const order = computed(() => payment.value && orderOf(payment.value))
  return reactive({
    isOpen: computed(() => !!order.value),
    showOrder: () => goPage(pageAddress('/pages/me/order_detail', { id: order.value || '' })),
  })
}
