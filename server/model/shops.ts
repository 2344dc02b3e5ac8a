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

/** Shop ids by user id: all that is remembered of where somebody is, at work as well as on a visit. */
const places = memory(() => new Map<number, number>())

type Visitor = Place & { userId: number }

export const findOpenShop = (place: Place, shopId?: number) =>
  shops(place).find((shop) => shop.shop_id === shopId && isOpenShop(shop))

/** A call has named the shop. A closed one keeps nobody, and nobody is remembered without a login. */
export function enterShop(visitor: Visitor, shopId: number) {
  if (visitor.userId && findOpenShop(visitor, shopId)) places(visitor).set(visitor.userId, shopId)
}

const worksInShop = ({ tenant }: Place) => ['agent', 'admin'].includes(tenant.config.app?.purpose ?? '')

const ownOr = (visitor: Visitor) => findOpenShop(visitor, findOwnShop(visitor)?.shop_id) ?? findShop(visitor)

/** The shop that a request is about if it names none: the one named last, else the user's own, else the head shop. */
export const currentShop = (visitor: Visitor) =>
  findOpenShop(visitor, places(visitor).get(visitor.userId)) ??
  (worksInShop(visitor) ? ownOr(visitor) : findShop(visitor))

/** The same for what somebody does at work. Where a company has no stores, everybody works in their own shop. */
export const workShop = (visitor: Visitor) => (worksInShop(visitor) ? currentShop(visitor) : ownOr(visitor))
