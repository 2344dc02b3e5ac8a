import { findPerson } from '../people'
import type { Place } from '../world'
import { priceInShop, type Spec } from './goods'
import { priceAtLevel } from './levels'

type Shopper = Place & { userId: number }

/** What a user pays where others pay the retail price: dealers buy at the price of their level. */
export function levelPrice(shopper: Shopper, retail: number): number {
  const isAmongDealers = shopper.tenant.config.app?.purpose === 'dealer'
  const agent = isAmongDealers ? findPerson(shopper, shopper.userId)?.agent : undefined
  return agent ? priceAtLevel(agent.level, retail) : retail
}

/** Of a piece, in fen, without any activity or promotion. */
export const usualPrice = (shopper: Shopper, shopId: number | undefined, spec: Spec) =>
  levelPrice(shopper, priceInShop(shopper, shopId, spec))
