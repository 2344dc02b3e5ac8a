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

/** Shop ids by user id: where somebody works, and where they are buying. */
const switches = memory(() => new Map<number, number>())
const visits = memory(() => new Map<number, number>())

type Visitor = Place & { userId: number }

export const findOpenShop = (place: Place, shopId?: number) =>
  shops(place).find((shop) => shop.shop_id === shopId && isOpenShop(shop))

export function switchShop(call: Visitor, shopId: number) {
  if (!findOpenShop(call, findShop(call, shopId).shop_id)) throw new Refusal(403, '该门店已停止营业')
  switches(call).set(call.userId, shopId)
  visits(call).delete(call.userId)
}

/** Where the user works: the shop that they switched to, else their own, else the head shop. */
export const currentShop = (call: Visitor) =>
  findOpenShop(call, switches(call).get(call.userId)) ??
  findOpenShop(call, findOwnShop(call)?.shop_id) ??
  findShop(call)

/** The app shows this shop from now on. A closed one sends the user elsewhere. */
export function enterShop(visitor: Visitor, shopId: number) {
  if (findOpenShop(visitor, shopId)) visits(visitor).set(visitor.userId, shopId)
}

const worksInShop = ({ tenant }: Place) => ['agent', 'admin'].includes(tenant.config.app?.purpose ?? '')

/** Where the user buys, for the requests that name no shop: the one that the app has shown last. */
export const visitedShop = (visitor: Visitor) =>
  findOpenShop(visitor, visits(visitor).get(visitor.userId)) ??
  (worksInShop(visitor) ? currentShop(visitor) : findShop(visitor))
