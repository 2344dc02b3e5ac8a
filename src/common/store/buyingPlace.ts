import type { Id } from '../api'
import type { GoodsRecord } from '../api/goods'
import { isSameId } from '../method/record'
import type { Services } from '../services'
import type { RootStore } from './types'

type Context = Pick<Services, 'store' | 'warehouse'>

/** Where something is bought: the selling pool that pays for it, and the stock into which it goes. */
export type BuyingPlace = RootStore['stock_cart_type'] & { policyId?: Id }

/** What a goods says of the places in which it is sold. */
export interface SoldAt extends Pick<GoodsRecord, 'stock_type'> {
  policy_id?: Id | null
}

export const STOCKS = {
  local: { cart_type: 'purchase', stock_type: 'local' },
  cloud: { cart_type: 'reserve', stock_type: 'cloud' },
} as const

/**
 * Where the user buys a goods: in its own pool and its own stock, each as far as that is open to the dealer, and
 * otherwise in the one that they have chosen. So looking at a goods changes no choice.
 */
export function placeOf({ policy_id, stock_type }: SoldAt, { store, warehouse }: Context): BuyingPlace {
  const { policy, policyList, isCloudShown } = warehouse
  const chosen = { ...store.stock_cart_type, policyId: policy?.policyId }
  if (store.companyType !== 'dealer') return chosen
  const own = policy && policyList?.find(({ policyId }) => isSameId(policyId, policy_id))
  const isOneStock = stock_type === 'local' || (stock_type === 'cloud' && isCloudShown)
  return { ...(isOneStock ? STOCKS[stock_type] : chosen), policyId: (own ?? policy)?.policyId }
}

/** Makes it the dealer's choice: what they have put into a cart is looked for there. */
export function choosePlace({ policyId, cart_type }: BuyingPlace, { store, warehouse }: Context) {
  const pool = warehouse.policyList?.find((one) => isSameId(one.policyId, policyId))
  if (pool && !isSameId(policyId, warehouse.policy?.policyId)) warehouse.setPolicy(pool)
  if (cart_type !== store.cart_type) warehouse.bringDHType(cart_type === 'reserve' ? 'online' : 'offline')
}
