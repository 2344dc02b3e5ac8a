import { type Call, oneOf, Refusal } from '../../endpoint'
import type { Cart, CartItem, CartType } from '../../model/carts'
import { findSpecOnSale } from '../../model/goods'
import { pools } from '../../model/pools'
import { shopStock, stockOf } from '../../model/stock'

export const cartType = oneOf('default', 'purchase', 'reserve')

export const cartTypesOf = ({ tenant }: Call): CartType[] =>
  tenant.config.app?.purpose === 'dealer' ? ['purchase', 'reserve'] : ['default']

/** The user's cart of this type, if the company has such a one. */
export function cartOf(call: Call, type: CartType, poolId?: number): Cart {
  if (!cartTypesOf(call).includes(type)) throw new Refusal(400, '购物车类型不正确')
  const pool = pools(call).find(({ id }) => id === poolId)
  if (poolId !== undefined && !pool?.isEnabled) throw new Refusal(404, '销售政策不存在或已停用')
  return { userId: call.userId, type, poolId }
}

/** Refuses a line that couldn't be bought as it stands. */
export function checkCartItem(call: Call, _cart: Cart, { specId, count }: CartItem) {
  const { goods } = findSpecOnSale(call, specId)
  if (count > stockOf(call, shopStock(goods.shopId), specId)) throw new Refusal(1, '库存不足')
}
