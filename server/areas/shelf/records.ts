/*
 * Works out whose shelves a user acts on and how a goods stands there: its state, price, stock and
 * sales. The endpoints of the shelf get their shop from `workingShop`, and `toShopGoods` builds
 * the rows of the list from the helpers here. The code only reads the model, so rows are worked
 * out afresh on each call.
 */
import type { ShopGoods } from '@/common/api/shelf'
import { Refusal } from '../../endpoint'
import { sum } from '../../model/amounts'
import { allGoods, type Goods, isInShop, priceInShop, type Spec, shelvedOff } from '../../model/goods'
import { orders } from '../../model/orders'
import { type Shopper, salesOf } from '../../model/purchases'
import { findOwnShop, findShop } from '../../model/shops'
import { type Holder, shopStock, stockOf } from '../../model/stock'
import type { Place } from '../../world'

/** The shop whose shelves a user sees: the one named, else their own. Its owner may, and the company. */
export function workingShop(call: Shopper, shopId?: number) {
  const own = findOwnShop(call)
  if (!own) throw new Refusal(403, '您还没有店铺')
  if (!shopId || shopId === own.shop_id) return own
  // Compared by identity: both finders must return the same object for the main shop, or its owner
  // would be shut out of the others.
  if (own !== findShop(call)) throw new Refusal(403, '无权操作该店铺')
  return findShop(call, shopId)
}

export const goodsOfShop = (place: Place, shopId: number) =>
  allGoods(place).filter((goods) => isInShop(place, shopId, goods))

export function stateInShop(place: Place, shopId: number, goods: Goods): ShopGoods['state'] {
  // The shop's own set comes first, so goods that are off in both ways show as 2, the state that
  // deleting requires.
  if (shelvedOff(place).get(shopId)?.has(goods.id)) return 2
  return goods.isOnSale ? 1 : 0
}

/**
 * Says that the goods is not the main shop's, not that it belongs to the shop or user asking.
 */
export const isOwnGoods = (place: Place, goods: Goods) => goods.shopId !== findShop(place).shop_id

/** The pieces that are sold and still lie with their holder. */
function unshipped(place: Place, holder: Holder, specId: number) {
  const lines = orders(place)
    .filter(({ state }) => ['unpaid', 'waiting', 'toShip'].includes(state))
    .flatMap((order) => order.lines.filter((line) => line.from === holder && line.specId === specId))
  // Returned pieces no longer count: 3 bought and 1 returned leave 2.
  return sum(lines, ({ count, returned }) => count - returned)
}

/**
 * The holder is the shop's own stock unless another is given, as the list does for an agent. The
 * total adds what is sold but not yet shipped: 7 available and 2 waiting make 9.
 */
export function toShopGoods(place: Place, shopId: number, goods: Goods, holder = shopStock(shopId)) {
  const specs = goods.specs.map(({ id, name }) => {
    const nAvailable = stockOf(place, holder, id)
    return {
      specId: id,
      specName: name,
      nAvailable,
      totalStockNum: nAvailable + unshipped(place, holder, id),
    }
  })
  // As buyers see it: by its cheapest spec.
  const priceOf = (spec: Spec) => priceInShop(place, shopId, spec)
  // `toSorted` leaves `goods.specs` alone, whose order the goods form shows. Without specs there
  // is no cheapest, and both prices are 0.
  const [cheapest] = goods.specs.toSorted((one, other) => priceOf(one) - priceOf(other))
  // `settlePrice` starts from the spec's own price and not the shop's: 1990 with a profit of 248
  // gives 1742.
  return {
    goodsId: goods.id,
    shopId,
    goodsName: goods.name,
    catId: goods.categoryId,
    img: goods.pictures[0],
    price: cheapest ? priceOf(cheapest) : 0,
    settlePrice: cheapest ? cheapest.price - cheapest.profit : 0,
    nAvailable: sum(specs, (spec) => spec.nAvailable),
    totalStockNum: sum(specs, (spec) => spec.totalStockNum),
    nSale: salesOf(place, goods),
    state: stateInShop(place, shopId, goods),
    isOwnGoods: isOwnGoods(place, goods) ? 1 : 0,
    config: { hasStock: goods.isVirtual ? 0 : 1 },
    specs,
  } satisfies ShopGoods
}
