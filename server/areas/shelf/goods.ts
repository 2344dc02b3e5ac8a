/*
 * Lists and counts the goods on a shop's shelves, puts them on sale or takes them off, and removes
 * them. A shop's own `shelvedOff` set records what it took off, while `isOnSale` belongs to the
 * goods itself and so holds for every shop that has it. Both endpoints that write first check the
 * shop's right and each goods named, and change things only after that, so a refusal leaves the
 * shelves as they were.
 */
import type { ShelfFilter, ShopGoods } from '@/common/api/shelf'
import type { ShopSwitches } from '@/common/api/shop'
import {
  type Area,
  endpoint,
  flag,
  id,
  listOf,
  oneOf,
  optional,
  Paged,
  paged,
  paging,
  Refusal,
  text,
} from '../../endpoint'
import { isWithin } from '../../model/categories'
import { carriages } from '../../model/freight'
import { findGoods, isInShop, removedGoods, shelvedOff, specOfCode } from '../../model/goods'
import type { Shopper } from '../../model/purchases'
import { findOwnShop, findShop } from '../../model/shops'
import { localStock } from '../../model/stock'
import type { Place } from '../../world'
import { goodsOfShop, isOwnGoods, stateInShop, toShopGoods, workingShop } from './records'

/**
 * The limits themselves fall on the better side: 20 pieces are adequate, and 200 sold are not
 * unsalable.
 */
const LOW_STOCK = 20
const SLOW_SALES = 200

/** The user's shop, if it has the right. */
export function shopThatMay(call: Shopper, right: keyof ShopSwitches): number {
  // No shop, no config and a switch that is off are all refused alike.
  const shop = findOwnShop(call)
  if (!shop?.config?.[right]) throw new Refusal(403, '没有权限')
  return shop.shop_id
}

export function findInShop(call: Shopper, shopId: number, goodsId: number) {
  const goods = findGoods(call, goodsId)
  if (!isInShop(call, shopId, goods)) throw new Refusal(1, '商品不在店铺中')
  return goods
}

/**
 * A row must pass all four tests, and a filter that was not sent lets it through. `off_shelf`
 * takes any state but 1, so both goods the shop took off and goods off sale everywhere.
 */
function matches(place: Place, row: ShopGoods, filter: Omit<ShelfFilter, 'is_agent'>) {
  const { state, goodsName, name_barcode = '', stock_state, sales_state } = filter
  // `goodsName` wins for the match by name, while the code is looked up by `name_barcode` alone.
  // With neither sent the word is empty, which every name includes.
  const word = goodsName ?? name_barcode
  // Each line compares "this side was asked for" with "the row is on this side", so it serves both
  // values: with 20 in stock, `adequate` gives false === false and passes. `<` binds tighter than
  // `===`.
  return [
    state === 'all' || (state === 'in_sale') === (row.state === 1),
    row.goodsName.toLowerCase().includes(word.toLowerCase()) ||
      !!specOfCode(findGoods(place, row.goodsId), name_barcode),
    !stock_state || (stock_state === 'insufficient') === row.nAvailable < LOW_STOCK,
    !sales_state || (sales_state === 'unsalable') === row.nSale < SLOW_SALES,
  ].every(Boolean)
}

export const endpoints: Area = {
  'GET /api/shop/goods/list': endpoint({
    params: {
      ...paging,
      state: oneOf('in_sale', 'off_shelf', 'all'),
      shop_id: optional(id()),
      cat_id: optional(id()),
      goodsName: optional(text()),
      name_barcode: optional(text()),
      stock_state: optional(oneOf('adequate', 'insufficient')),
      sales_state: optional(oneOf('unsalable', 'non_unsalable')),
      needSpecs: optional(flag()),
      is_agent: optional(flag()),
    },
    answer(call) {
      const { shop_id, cat_id, needSpecs, is_agent } = call.params
      // An agent sees the main shop's shelves with the stock held by the user, and any shop_id
      // sent is ignored.
      const shopId = (is_agent ? findShop(call) : workingShop(call, shop_id)).shop_id
      // The category is filtered first because building a row searches the orders for each spec;
      // the other filters need the finished row. Sorting puts own goods first and otherwise keeps
      // the order. It works in place, but on the new array from `goodsOfShop`.
      const rows = goodsOfShop(call, shopId)
        .filter(({ categoryId }) => !cat_id || isWithin(call, categoryId, cat_id))
        .sort((one, other) => Number(isOwnGoods(call, other)) - Number(isOwnGoods(call, one)))
        .map((goods) => toShopGoods(call, shopId, goods, is_agent ? localStock(call.userId) : undefined))
        .filter((row) => matches(call, row, call.params))
      const { data, total } = paged(rows, call.params)
      return new Paged(needSpecs ? data : data.map(({ specs: _, ...row }) => row), total)
    },
  }),
  'GET /api/shop/goods/count': endpoint({
    answer(call) {
      const { shop_id } = workingShop(call)
      const all = goodsOfShop(call, shop_id)
      // Whatever is not in state 1 counts as off, so the two numbers add up to all.
      const onSale = all.filter((goods) => stateInShop(call, shop_id, goods) === 1).length
      return { in: onSale, off: all.length - onSale, all: all.length }
    },
  }),
  'POST /api/shop/goods/update_shelves': endpoint({
    params: { goodsIds: listOf(id()), type: oneOf('on', 'off') },
    answer(call) {
      const { goodsIds, type } = call.params
      const shopId = shopThatMay(call, 'modify_shelves')
      // Finds all the goods before changing one, so a bad id late in the list leaves the earlier
      // ones alone.
      const named = goodsIds.map((goodsId) => findInShop(call, shopId, goodsId))
      // Another shop's goods that is off sale cannot be put back on sale from here.
      const withdrawn = named.find((goods) => !goods.isOnSale && goods.shopId !== shopId)
      if (type === 'on' && withdrawn) throw new Refusal(1, `${withdrawn.name}已被总店下架`)
      for (const goods of named) {
        shelvedOff(call).get(shopId)?.[type === 'off' ? 'add' : 'delete'](goods.id)
        // Past the check above, this changes the flag only for goods of this very shop. Taking off
        // the company's goods leaves their flag alone, as other shops may still sell them.
        if (type === 'on') goods.isOnSale = true
        else if (isOwnGoods(call, goods)) goods.isOnSale = false
      }
    },
  }),
  'POST /api/shop/goods/delete': endpoint({
    params: { goodsIds: listOf(id()) },
    answer(call) {
      const shopId = shopThatMay(call, 'select_goods')
      const named = call.params.goodsIds.map((goodsId) => findInShop(call, shopId, goodsId))
      if (!named.every((goods) => isOwnGoods(call, goods))) throw new Refusal(1, '总店商品不能删除')
      // State 2 is required, so goods must be in this shop's own set; a cleared `isOnSale` alone
      // is not enough.
      if (named.some((goods) => stateInShop(call, shopId, goods) !== 2)) throw new Refusal(1, '请先下架商品')
      for (const goods of named) {
        carriages(call).delete(goods.id)
        removedGoods(call).add(goods.id)
      }
    },
  }),
}
