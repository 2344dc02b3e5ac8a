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
