import { onScopeDispose } from 'vue'
import { useApp } from '@/common/services'

/** For a page with a parcel of its own: an address that is chosen on it isn't meant for the next order. */
export function useOwnAddress() {
  const { store } = useApp()
  const before = store.address
  onScopeDispose(() => {
    if (store.address !== before) store.releaseAddress()
  })
}
