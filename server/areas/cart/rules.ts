/*
 * Decides which carts a user may have and whether a line may stay in one. The requests turn their
 * type and pool into a cart here before they read or change it. After a change, the line is
 * checked for being sellable at all, then for its place, the buyer's level, and stock and limits,
 * and the first obstacle found is thrown as a refusal.
 */
import { type Call, oneOf, Refusal } from '../../endpoint'
import { activityStock, activityUsage } from '../../model/activities'
import { sum } from '../../model/amounts'
import { type Cart, type CartChoice, type CartType, cartItems } from '../../model/carts'
import { findSpecOnSale, findUnit, type Goods } from '../../model/goods'
import { pools } from '../../model/pools'
import { standingActivity } from '../../model/prices'
import { goodsUsage, levelObstacle } from '../../model/purchases'
import { shelfOf, stockOf } from '../../model/stock'
import { toGoodsRow } from '../goods/records'

export const cartType = oneOf('default', 'purchase', 'reserve')

export const cartTypesOf = ({ tenant }: Call): CartType[] =>
  tenant.config.app?.purpose === 'dealer' ? ['purchase', 'reserve'] : ['default']

/** The user's cart of this type, if the company has such a one. */
export function cartOf(call: Call, type: CartType, poolId?: number): Cart {
  if (!cartTypesOf(call).includes(type)) throw new Refusal(400, '购物车类型不正确')
  const pool = pools(call).find(({ id }) => id === poolId)
  // No pool id at all is fine and means a cart without a pool. An id that is given must lead to an
  // enabled one.
  if (poolId !== undefined && !pool?.isEnabled) throw new Refusal(404, '销售政策不存在或已停用')
  return { userId: call.userId, type, poolId }
}

function placeObstacle({ poolId, stockType }: Goods, cart: Cart): string | undefined {
  if (cart.type === 'default') return undefined
  // Goods without a pool fit the cart of any policy.
  if (poolId && cart.poolId && poolId !== cart.poolId) return '该商品不属于当前销售政策'
  if (stockType === 'cloud' && cart.type === 'purchase') return '该商品只能订入云仓'
  return stockType === 'local' && cart.type === 'reserve' ? '该商品不能订入云仓' : undefined
}

/** Stock and limits count single pieces, in whatever units the cart holds them. */
function quantityObstacle(call: Call, cart: Cart, goods: Goods, { specId, shopId }: CartChoice) {
  // Stock and limits are measured per shop, so lines waiting in other shops don't count.
  const items = cartItems(call, cart).filter((item) => item.shopId === shopId)
  // Two boxes of twelve count as 24 pieces, and a line without a known unit counts piece by piece.
  const piecesOf = (specIds: number[]) =>
    sum(
      items.filter((item) => specIds.includes(item.specId)),
      ({ unitId, count }) => count * (findUnit(goods, unitId)?.pieces ?? 1),
    )
  const activity = standingActivity(call, goods.id, shopId)
  // Goods in an activity draw on the activity's stock instead of the shelf.
  const stock = activity
    ? activityStock(call, activity, specId, shopId)
    : stockOf(call, shelfOf(call, shopId, goods), specId)
  if (piecesOf([specId]) > stock) return '库存不足'
  const usage = (activity && activityUsage(call, activity)) ?? goodsUsage(call, goods)
  // Stock is compared for the one spec, but the limit covers the goods' specs together. With 2
  // left, one piece of one spec and two of another are too many.
  const isOver = usage && piecesOf(goods.specs.map(({ id }) => id)) > usage.left
  return isOver ? `超出限购数量，最多还可购${usage.left}件` : undefined
}

/** Refuses a line that the cart has just taken, if it shouldn't. A sale that hasn't opened may wait there. */
export function checkCartItem(call: Call, cart: Cart, item: CartChoice) {
  const { specId, shopId, count } = item
  const { goods, spec } = findSpecOnSale(call, specId)
  const { allow_cart, buy_limit_msg = '该商品不能加入购物车' } = toGoodsRow(call, goods, { shopId })
  if (!allow_cart) throw new Refusal(1, buy_limit_msg)
  const obstacle =
    placeObstacle(goods, cart) ??
    levelObstacle(call, spec, count) ??
    quantityObstacle(call, cart, goods, item)
  if (obstacle) throw new Refusal(1, obstacle)
}
