import { ref, watch } from 'vue'
import { useApp } from '@/common/services'
import { useKept } from '@/components/page/kept'
import { usePage } from '@/platform/pages'

/**
 * Puts a dealer into the local stock, as neither a coupon nor a store card pays for the cloud stock. Whoever was in that
 * one and has only looked is there again when they leave the page.
 */
export function useLocalStock() {
  const { store, warehouse, changes } = useApp()
  const before = ref(warehouse.dhType)
  before.value = useKept('stock', () => before.value, { immediate: true }).held ?? before.value
  warehouse.bringDHType('offline')

  function stay() {
    before.value = 'offline'
  }
  const mark = changes.mark()
  /** What was put into the cart meanwhile must stay in sight. */
  function stayIfChanged() {
    if (changes.mark() !== mark) stay()
  }
  // Not only in the end: the phone may drop the page until then.
  watch(() => store.cartList, stayIfChanged)
  usePage({
    onUnload() {
      stayIfChanged()
      if (before.value !== 'online') return
      warehouse.bringDHType('online')
      store.getCartList()
    },
  })
  return { stay }
}
