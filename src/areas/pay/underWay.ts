import { computed, reactive, shallowRef, watch } from 'vue'
import { pageAddress } from '@/common/method/url'
import type { PaymentState } from '@/common/payments'
import { useApp } from '@/common/services'
import { useEvents } from '@/components/time/events'
import { useRepeat } from '@/components/time/timers'
import { useInSight } from '@/platform/pages'

export const ASK_AGAIN_MS = 3000

/**
 * The payment for a subject while it is under way, or the first of several: the server goes on being asked after
 * all of them as long as their page is in sight. `ended` is told how one went, whoever has asked, once the page is
 * in sight.
 */
export function usePaymentUnderWay(
  subjects: () => string | string[] | undefined,
  ended: (state: Exclude<PaymentState, 'open'>) => void,
) {
  const { payments } = useApp()
  const found = computed(() => [subjects() ?? []].flat().flatMap((subject) => payments.find(subject) ?? []))

  // The app asks as well when it is shown again, and other pages do.
  const inSight = useInSight()
  const ending = shallowRef<Exclude<PaymentState, 'open'>>()
  useEvents(payments.events).on('ended', (name, state) => {
    if (found.value.some(({ subject }) => subject === name)) ending.value = state
  })
  watch([ending, inSight], ([state, isSeen]) => {
    if (!state || !isSeen) return
    ending.value = undefined
    ended(state)
  })

  useRepeat(
    () => Promise.all(found.value.map(({ subject }) => payments.ask(subject))),
    ASK_AGAIN_MS,
    () => found.value.some(({ name }) => name),
  )
  return computed(() => found.value[0])
}

/**
 * For a page that sells what nobody buys twice, and learns from the server that it is bought: meanwhile it says
 * that the payment is being confirmed, and leads to the order.
 */
export function usePurchaseUnderWay(subjects: () => string[], reload: () => unknown) {
  const { goPage } = useApp()
  const payment = usePaymentUnderWay(subjects, () => void reload())
  const order = computed(
    () => payment.value?.name && 'order' in payment.value.name && payment.value.name.order,
  )
  return reactive({
    isOpen: computed(() => !!order.value),
    showOrder: () => goPage(pageAddress('/pages/me/order_detail', { id: order.value || '' })),
  })
}
