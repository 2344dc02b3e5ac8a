import type { ShopRecord } from '@/common/api/shop'
import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'

/** The first is the company's head shop. */
export const shops = memory((tenant) => structuredClone(tenant.shops))

/** Without an id, the head shop. */
export function findShop(place: Place, shopId?: number) {
  const found = shops(place).find(({ shop_id }) => !shopId || shop_id === shopId)
  if (!found) throw new Refusal(404, '店铺不存在')
  return found
}

/** The shop of a user, as agents have one. */
export const findOwnShop = (call: Place & { userId: number }) =>
  shops(call).find(({ user_id }) => user_id === call.userId)

/** Neither removed nor frozen. */
export const isOpenShop = ({ is_delete, user_state }: ShopRecord) => !is_delete && user_state !== 2

/** Shop ids by user id. */
const switches = memory(() => new Map<number, number>())
const visits = memory(() => new Map<number, number>())

export function switchShop(call: Place & { userId: number }, shopId: number) {
  if (!isOpenShop(findShop(call, shopId))) throw new Refusal(403, '该门店已停止营业')
  switches(call).set(call.userId, shopId)
  visits(call).delete(call.userId)
}

/** The shop that the user has last switched to. */
export const switchedShop = (call: Place & { userId: number }) =>
  shops(call).find((shop) => shop.shop_id === switches(call).get(call.userId) && isOpenShop(shop))

/** Where the user is until they name a shop: the one they switched to, else their own, else the head shop. */
export function currentShop(call: Place & { userId: number }) {
  const own = findOwnShop(call)
  return switchedShop(call) ?? (own && isOpenShop(own) ? own : findShop(call))
}

/** An agent's link leads into the agent's shop without a switch. */
export function visitShop(call: Place & { userId: number }, shopId?: number) {
  const shop = shopId ? findShop(call, shopId) : currentShop(call)
  visits(call).set(call.userId, shop.shop_id)
  return shop
}

/** Where the user is buying, for the requests that don't say. */
export const visitedShopId = (call: Place & { userId: number }) =>
  visits(call).get(call.userId) ?? currentShop(call).shop_id
