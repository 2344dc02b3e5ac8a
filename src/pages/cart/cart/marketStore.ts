import { ref } from 'vue'
import type { MarketActivity } from '@/common/api/market'
import type { CartMarketStates } from '@/common/market'
import type { Services } from '@/common/services'
import { cartInUse } from '@/common/store/cart'
import { rememberForUser } from '@/common/store/memory'

// What the cart knows of its promotions. It outlasts the page, as the next cart that opens goes on with it.

/** How far the ticked lines have come, with the gifts that the user has chosen. */
export const heldStates = rememberForUser(() => ref<CartMarketStates>({}))

export interface HeldDetails {
  /** The user and the cart that the details were given for. */
  owner: string
  details: Map<number, MarketActivity>
  /** Those that needn't be asked for again. The others stand until a newer answer comes. */
  fresh: Set<number>
}

const held = new WeakMap<Services['store'], HeldDetails>()

/** The details of promotions by id. */
export function heldDetails(services: Services): HeldDetails {
  const { store, token } = services
  const owner = [token.token, store.userInfo?.info.phone, cartInUse(services)].join()
  const known = held.get(store)
  if (known?.owner === owner) return known
  if (!known) store.emmit.on('order', () => outdateDetails(services))
  const made: HeldDetails = { owner, details: new Map(), fresh: new Set() }
  held.set(store, made)
  return made
}

/** Stock, rules and orders may have changed what they say. */
export function outdateDetails(services: Services) {
  heldDetails(services).fresh = new Set()
}
