import type { CartLine } from '@/common/api/cart'
import { type Area, endpoint, id } from '../../endpoint'
import { type Cart, cartItems } from '../../model/carts'
import { findSpec } from '../../model/goods'
import type { Place } from '../../world'
import { toHead, toSpecRecord } from '../goods'
import { cartOf, cartType } from './rules'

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
    params: { shop_id: id(), cart_type: cartType },
    answer: (call) => cartLines(call, cartOf(call, call.params.cart_type)),
  }),
  'GET /api/policy/cart/list': endpoint({
    params: { shopId: id(), cartType, policyId: id() },
    answer: (call) => cartLines(call, cartOf(call, call.params.cartType, call.params.policyId)),
  }),
}
