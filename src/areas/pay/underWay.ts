import { computed, reactive } from 'vue'
import { pageAddress } from '@/common/method/url'
import type { PaymentState } from '@/common/payments'
import { useApp } from '@/common/services'
import { useRepeat } from '@/components/time/timers'

export const ASK_AGAIN_MS = 3000

/**
 * The payment for a subject while it is under way: the server goes on being asked as long as its page is in sight.
 * `ended` is told how it went.
 */
export function usePaymentUnderWay(
  subject: () => string | undefined,
  ended: (state: Exclude<PaymentState, 'open'>) => void,
) {
  const { payments } = useApp()
  const found = computed(() => {
    const name = subject()
    return name ? payments.find(name) : undefined
  })

  async function ask() {
    const asked = found.value?.subject
    const state = asked && (await payments.ask(asked))
    if (state && state !== 'open') ended(state)
  }

  useRepeat(ask, ASK_AGAIN_MS, () => !!found.value?.name)
  return found
}

/**
 * For a page that sells what nobody buys twice, and learns from the server that it is bought: meanwhile it says
 * that the payment is being confirmed, and leads to the order.
 */
export function usePurchaseUnderWay(subjects: () => string[], reload: () => unknown) {
  const { payments, goPage } = useApp()
  const payment = usePaymentUnderWay(
    () => subjects().find((subject) => payments.find(subject)),
    () => void reload(),
  )
  const order = computed(
    () => payment.value?.name && 'order' in payment.value.name && payment.value.name.order,
  )
  return reactive({
    isOpen: computed(() => !!order.value),
    showOrder: () => goPage(pageAddress('/pages/me/order_detail', { id: order.value || '' })),
  })
}
