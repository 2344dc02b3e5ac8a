/*
 * Answers the two requests that list what a cart holds. Both describe the cart by the caller's
 * user id and a cart type, and the policy request adds a pool id. One shared function then reads
 * the cart's items and joins them with the goods and spec that their spec id leads to.
 */
import type { CartLine } from '@/common/api/cart'
import { type Area, endpoint, id, oneOf } from '../endpoint'
import { type Cart, cartItems } from '../model/carts'
import { findSpec } from '../model/goods'
import type { Place } from '../world'
import { toHead, toSpecRecord } from './goods'

const cartTypes = oneOf('default', 'purchase', 'reserve')

const cartLines = (place: Place, cart: Cart) =>
  cartItems(place, cart).map(({ id, specId, count }): CartLine => {
    const { goods, spec } = findSpec(place, specId)
    return {
      id,
      goods_id: goods.id,
      shop_id: goods.shopId,
      goods_name: goods.name,
      num: count,
      head: toHead(goods),
      spec: toSpecRecord(place, goods, spec),
    }
  })

export const endpoints: Area = {
  'GET /api/cart/goods/list': endpoint({
    params: { shop_id: id(), cart_type: cartTypes },
    answer: (call) => cartLines(call, { userId: call.userId, type: call.params.cart_type }),
  }),
  'GET /api/policy/cart/list': endpoint({
    params: { shopId: id(), cartType: cartTypes, policyId: id() },
    // The policy id of the request becomes the pool id of the cart.
    answer: (call) =>
      cartLines(call, { userId: call.userId, type: call.params.cartType, poolId: call.params.policyId }),
  }),
}
