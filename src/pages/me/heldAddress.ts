import { isSameId } from '@/common/method/record'
import type { RootStore } from '@/common/store/types'

/** After an address was removed: when the store holds it, the default one takes its place. */
export async function replaceRemoved(store: RootStore, addr_id: number | string) {
  const held = await store.getAddress().catch(() => null)
  if (held && isSameId(held.addr_id, addr_id))
    await store.getAddress(true).catch(() => store.setAddress(null))
}
