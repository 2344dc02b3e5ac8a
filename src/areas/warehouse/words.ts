import { computed } from 'vue'
import { useApp } from '@/common/services'
import { DEALER_WORDS } from '@/common/store/getters'

/** The company's words for ordering, picking up and shifting; the usual ones until they have come. */
export function useStockWords() {
  const { store } = useApp()
  return computed(() => ({ ...DEALER_WORDS, ...store.mine.warehouse }))
}
