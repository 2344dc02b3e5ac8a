import { computed } from 'vue'
import type { PaymentState } from '@/common/payments'
import { useApp } from '@/common/services'
import { useRepeat } from '@/components/time/timers'

const ASK_AGAIN_MS = 3000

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
