/*
 * Records which shop has joined which activity, and guards the shop pages by checking that the
 * caller owns the shop named.
 */
import { Refusal } from '../../endpoint'
import { type Goods, isSoldBy } from '../../model/goods'
import type { Shopper } from '../../model/purchases'
import { findOwnShop } from '../../model/shops'
import { memory, type Place } from '../../world'

/** Which shop takes part in which of the company's activities and coupons. */
const joined = memory(() => new Set<string>())

/**
 * The key is both ids with a space between, such as "3001 12", so that 1 and 23 cannot be confused
 * with 12 and 3.
 */
export const hasJoined = (place: Place, shopId: number, activityId: number) =>
  joined(place).has(`${shopId} ${activityId}`)

/**
 * Joining twice or leaving without having joined changes nothing, as the record is a set.
 */
export function setJoined(place: Place, shopId: number, activityId: number, joins: boolean) {
  joined(place)[joins ? 'add' : 'delete'](`${shopId} ${activityId}`)
}

/** Only its owner acts for a shop. */
export function ownShopId(call: Shopper & { params: { shopId?: number } }): number {
  // Having no shop and naming another one are refused with different messages.
  const shop = findOwnShop(call)
  if (!shop) throw new Refusal(403, '您还没有店铺')
  if (shop.shop_id !== call.params.shopId) throw new Refusal(403, '无权操作该店铺')
  return shop.shop_id
}

/**
 * Gives 1 or 0, as the wire expects a number.
 */
export const shelfState = (place: Place, shopId: number, goods: Goods) =>
  Number(goods.isOnSale && isSoldBy(place, shopId, goods))
