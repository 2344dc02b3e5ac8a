/*
 * Handles the requests that add, update, change, remove and empty cart lines, once for plain carts
 * and once for carts of a sales policy. Each request first has its cart resolved by the rules,
 * which refuse a wrong type or a disabled pool. Adding and changing share one path that alters the
 * cart, looks up the resulting line and checks it, within one atomic step. The plain requests
 * speak snake case and the policy ones camel case, so keys are converted on the way in or out.
 */
import type { CartChange } from '@/common/api/cart'
import { type Area, type Call, endpoint, id, number, optional, Refusal, text } from '../../endpoint'
import { inCamel } from '../../keyCase'
import { atomically } from '../../model/atomically'
import {
  addToCart,
  type Cart,
  type CartChoice,
  type CartItem,
  cartItems,
  isSameChoice,
  removeFromCart,
  replaceInCart,
} from '../../model/carts'
import { findSpec, sellingShopId } from '../../model/goods'
import { cartOf, cartType, cartTypesOf, checkCartItem } from './rules'

/**
 * The camel case shape that both kinds of request are brought to before the cart is touched.
 */
interface Wanted {
  shopId?: number
  goodsId: number
  specId: number
  unitId?: number
  num: number
}

function toChange(call: Call, { id, specId, count }: CartItem): CartChange {
  return { id, goods_id: findSpec(call, specId).goods.id, spec_id: specId, num: count }
}

/**
 * Looks in the given cart alone, so an id from another user's cart or another type ends in a 404.
 */
function findItem(call: Call, cart: Cart, itemId: number): CartItem {
  const found = cartItems(call, cart).find((item) => item.id === itemId)
  if (!found) throw new Refusal(404, '购物车中没有该商品')
  return found
}

/** Makes a change for the wanted spec, and keeps it if the line that results may be bought. */
function put(call: Call, cart: Cart, wanted: Wanted, change: (choice: CartChoice) => void) {
  const { goodsId, specId, unitId, num } = wanted
  const { goods } = findSpec(call, specId)
  // Goods and spec are sent as separate ids, so a spec of other goods has to be turned away here.
  if (goods.id !== goodsId) throw new Refusal(404, '商品规格不存在')
  const choice = { shopId: sellingShopId(call, goods, wanted.shopId), specId, unitId, count: num }
  // The change comes before the check because adding may join a line that is there already, and
  // the limits apply to the joined count. A refusal thrown inside undoes the change.
  return atomically(call, () => {
    change(choice)
    const item = cartItems(call, cart).find((held) => isSameChoice(held, choice))
    if (!item) throw new Refusal(400, '数量不正确')
    checkCartItem(call, cart, item)
    return toChange(call, item)
  })
}

const add = (call: Call, cart: Cart, wanted: Wanted) =>
  put(call, cart, wanted, (item) => addToCart(call, cart, item))

/** A line stays in its shop. */
function change(call: Call, cart: Cart, itemId: number, wanted: Wanted) {
  // The line's own shop is spread in last and so wins over a shop named in the request.
  const { id, shopId } = findItem(call, cart, itemId)
  return put(call, cart, { ...wanted, shopId }, (choice) => replaceInCart(call, cart, id, choice))
}

/** Taking away is always allowed: it is the way out of a line that has become too large. */
function update(call: Call, cart: Cart, itemId: number, difference: number) {
  const item = findItem(call, cart, itemId)
  // The new count is worked out here, as the cart itself is given just the difference. A line of 5
  // with a difference of -2 ends at 3.
  const updated = { ...item, count: item.count + difference }
  if (updated.count < 1) throw new Refusal(1, '数量不能少于1')
  return atomically(call, () => {
    addToCart(call, cart, { ...item, count: difference })
    // The check gets the line with its new count, not with the difference.
    if (difference > 0) checkCartItem(call, cart, updated)
    return toChange(call, updated)
  })
}

/** The ids name lines of any of the user's cart types. Those that have gone already are no fault. */
function remove(call: Call, ids: string, poolId?: number) {
  // "12,15" becomes [12, 15].
  const removed = ids.split(',').map(Number)
  // The request names no cart type, so the carts of each type that the company has are searched.
  for (const type of cartTypesOf(call))
    removeFromCart(call, cartOf(call, type, poolId), (item) => removed.includes(item.id))
}

/**
 * At least one digit is needed on both sides of a comma, so splitting gives no empty parts and the
 * numbers are never NaN.
 */
const ids = text(/^\d+(,\d+)*$/)
const plainChoice = {
  shop_id: optional(id()),
  goods_id: id(),
  spec_id: id(),
  unit_id: optional(id()),
  num: number(1),
  cart_type: cartType,
}
/**
 * What the policy requests share, apart from the one that removes by ids.
 */
const pooled = { cartType, policyId: id() }
const pooledChoice = {
  ...pooled,
  shopId: optional(id()),
  goodsId: id(),
  specId: id(),
  unitId: optional(id()),
  num: number(1),
}

const plainCart = (call: Call<{ cart_type: Cart['type'] }>) => cartOf(call, call.params.cart_type)
const poolCart = (call: Call<{ cartType: Cart['type']; policyId: number }>) =>
  cartOf(call, call.params.cartType, call.params.policyId)

export const endpoints: Area = {
  'POST /api/cart/goods/add': endpoint({
    params: plainChoice,
    // The parameters arrive in snake case and are converted to fit the wanted shape.
    answer: (call) => add(call, plainCart(call), inCamel(call.params)),
  }),
  'POST /api/cart/goods/update': endpoint({
    params: { id: id(), num: number(), cart_type: cartType },
    answer: (call) => update(call, plainCart(call), call.params.id, call.params.num),
  }),
  'POST /api/cart/goods/change': endpoint({
    params: { ...plainChoice, cart_id: id() },
    answer: (call) => change(call, plainCart(call), call.params.cart_id, inCamel(call.params)),
  }),
  'POST /api/cart/goods/remove': endpoint({
    params: { ids },
    answer: (call) => remove(call, call.params.ids),
  }),
  'POST /api/cart/empty': endpoint({
    params: { shop_id: id(), cart_type: cartType },
    answer: (call) => removeFromCart(call, plainCart(call), ({ shopId }) => shopId === call.params.shop_id),
  }),

  'POST /api/policy/cart/add': endpoint({
    params: pooledChoice,
    // Here the parameters fit as they are, and it is the answer that needs converting.
    answer: (call) => inCamel(add(call, poolCart(call), call.params)),
  }),
  'POST /api/policy/cart/update': endpoint({
    params: { ...pooled, id: id(), num: number() },
    answer: (call) => inCamel(update(call, poolCart(call), call.params.id, call.params.num)),
  }),
  'POST /api/policy/cart/change': endpoint({
    params: { ...pooledChoice, cartId: id(), id: id() },
    answer: (call) => inCamel(change(call, poolCart(call), call.params.cartId, call.params)),
  }),
  'POST /api/policy/cart/remove': endpoint({
    params: { ids, policyId: id() },
    answer: (call) => remove(call, call.params.ids, call.params.policyId),
  }),
  'POST /api/policy/cart/empty': endpoint({
    params: { ...pooled, shopId: id() },
    answer: (call) => removeFromCart(call, poolCart(call), ({ shopId }) => shopId === call.params.shopId),
  }),
}
