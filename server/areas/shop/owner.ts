import { Refusal } from '../../endpoint'
import { type Goods, isSoldBy } from '../../model/goods'
import { setTakingPart } from '../../model/joining'
import type { Shopper } from '../../model/purchases'
import { findOwnShop, shops } from '../../model/shops'
import type { Place } from '../../world'

/** Only its owner acts for a shop. */
export function ownShopId(call: Shopper & { params: { shopId?: number } }): number {
  const shop = findOwnShop(call)
  if (!shop) throw new Refusal(403, '您还没有店铺')
  if (shop.shop_id !== call.params.shopId) throw new Refusal(403, '无权操作该店铺')
  return shop.shop_id
}

export const shelfState = (place: Place, shopId: number, goods: Goods) =>
  Number(goods.isOnSale && isSoldBy(place, shopId, goods))

/** At first only the head shop has joined what is still to begin. */
export function leaveToOwners(place: Place, offerIds: number[]) {
  for (const { shop_id } of shops(place).slice(1))
    for (const offerId of offerIds) setTakingPart(place, shop_id, offerId, false)
}
