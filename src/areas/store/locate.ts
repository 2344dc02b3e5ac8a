import { shallowRef } from 'vue'
import type { LocationRecord } from '@/common/api/address'
import type { Position } from '@/common/api/store/finder'
import { useApp } from '@/common/services'

/** Finds the device and names the place. `getPosition` rejects when the device can't be found. */
export function useLocate(getPosition: () => Promise<Position> | null | undefined) {
  const { store } = useApp()
  const loc = shallowRef<LocationRecord>()

  /** Gives the place, or the bare position where it has no name. */
  async function locate(): Promise<Position> {
    const { hasDing } = store
    const { longitude, latitude } = await (getPosition() ?? Promise.reject())
    // An address that was chosen meanwhile stays the reference point.
    if (store.hasDing === hasDing) store.setVal({ key: 'hasDing', val: true })
    loc.value = await store.getAddrByLoc({ longitude, latitude }).catch(() => undefined)
    return loc.value ?? { longitude, latitude }
  }

  return { loc, locate }
}
