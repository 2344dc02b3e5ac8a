import type { AddressRecord } from '@/common/api/address'
import { isSameId } from '@/common/method/record'
import type { RootStore } from '@/common/store/types'

/** After an address was removed: when parcels would go there, the default one takes its place. */
export async function replaceRemoved(store: RootStore, addr_id: number | string) {
  const held = await store.getAddress().catch(() => null)
  if (!held || !isSameId(held.addr_id, addr_id)) return
  store.setAddress(null)
  await store.getAddress().catch(() => {})
}

/** After an address was added outside an order: parcels go there when there is no default one. */
export async function holdAdded(store: RootStore, added: AddressRecord) {
  const held = await store.getAddress(true).catch(() => added)
  if (!held) store.setAddress(added)
}
