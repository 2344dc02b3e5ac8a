/*
 * Lists the lines of a cart for one shop, for plain carts and for those of a sales policy. Both
 * requests have the cart's type and pool checked first, then keep the items of the shop they name
 * and add the goods' fields to them.
 */
import type { CartLine } from '@/common/api/cart'
import { type Area, endpoint, id } from '../../endpoint'
import { type Cart, cartItems } from '../../model/carts'
import type { Shopper } from '../../model/purchases'
import { toLineFields } from '../goods/records'
import { cartOf, cartType } from './rules'

/** What was chosen in another shop waits there. */
const cartLines = (shopper: Shopper, cart: Cart, shopId: number): CartLine[] =>
  cartItems(shopper, cart)
    .filter((item) => item.shopId === shopId)
    .map(({ id, specId, unitId, count }) => ({
      ...toLineFields(shopper, specId, shopId, unitId),
      id,
      num: count,
    }))

export const endpoints: Area = {
  'GET /api/cart/goods/list': endpoint({
    params: { shop_id: id(), cart_type: cartType },
    answer: (call) => cartLines(call, cartOf(call, call.params.cart_type), call.params.shop_id),
  }),
  'GET /api/policy/cart/list': endpoint({
    params: { shopId: id(), cartType, policyId: id() },
    // A policy that is unknown or disabled is refused before any line is read.
    answer: (call) =>
      cartLines(call, cartOf(call, call.params.cartType, call.params.policyId), call.params.shopId),
  }),
}
