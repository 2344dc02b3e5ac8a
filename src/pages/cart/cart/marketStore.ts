import type { MarketActivity } from '@/common/api/market'
import type { Services } from '@/common/services'
import { cartInUse } from '@/common/store/cart'

interface MarketStore {
  /** The user and the cart that the details were given for. */
  owner: string
  details: Map<number, MarketActivity>
}

const marketStores = new WeakMap<Services['store'], MarketStore>()

/** The details of promotions by id. They outlast the cart page, until an order may have changed them. */
export function heldDetails({ store, token, warehouse }: Services): MarketStore['details'] {
  const phone = store.userInfo?.info.phone
  const owner = [token.token, phone, cartInUse({ store, warehouse })].join()
  const held = marketStores.get(store)
  if (held?.owner === owner) return held.details
  if (!held) store.emmit.on('order', () => marketStores.set(store, { owner: '', details: new Map() }))
  const details: MarketStore['details'] = new Map()
  marketStores.set(store, { owner, details })
  return details
}
