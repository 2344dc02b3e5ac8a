/*
 * Serves the catalogue: goods lists, categories, details, recommendations and favourites.
 * filterGoods is the core, used wherever more than one goods is shown: it settles the shop and the
 * pool, drops what does not match and sorts the rest. listGoods adds paging and rows for the three
 * goods lists and the policy list. Details take another path, through goodsToShow, which refuses
 * goods that are off sale unless the request may see them.
 */
import type { CategoryRecord, GoodsRecord } from '@/common/api/goods'
import {
  type Area,
  type Call,
  endpoint,
  flag,
  id,
  oneOf,
  optional,
  Paged,
  paged,
  paging,
  Refusal,
  text,
  type Values,
} from '../../endpoint'
import { inCamel } from '../../keyCase'
import { activityOf, findActivity, stateOf } from '../../model/activities'
import { type Category, categories, isWithin, pathOf } from '../../model/categories'
import { setFavourite } from '../../model/favourites'
import { allGoods, findGoods, type Goods, isInShop, isSoldBy, specOfCode } from '../../model/goods'
import { takesPart } from '../../model/joining'
import { poolOf } from '../../model/pools'
import { type Shopper, salesOf } from '../../model/purchases'
import { currentShop, findOwnShop, findShop } from '../../model/shops'
import { shelfOf, stockOf } from '../../model/stock'
import type { Place } from '../../world'
import { covers } from '../coupon/offers'
import { withOwnStock } from '../inventory/ownStock'
import { toGoodsDetail, toGoodsRow } from './records'

/**
 * Only digits parted by single commas pass, so the handlers can split and convert without checking
 * for bad numbers.
 */
const numbers = text(/^\d+(,\d+)*$/)
const stockType = optional(oneOf('local', 'cloud', 'all'))

/**
 * Shared by the list endpoints, and the source of the Filter type. A field added here is accepted
 * by all of them but has no effect until matches or askedShop reads it.
 */
export const goodsFilter = {
  shop_id: optional(id()),
  cat_id: optional(id()),
  tag_id: optional(id()),
  coupon_id: optional(id()),
  goods_name: optional(text()),
  queryStr: optional(text()),
  name_barcode: optional(text()),
  goods_type: optional(text()),
  feature: optional(oneOf('practical', 'virtual')),
  is_shows: optional(text(/^[01](,[01])?$/)),
  stock_type: stockType,
  read: optional(oneOf('company')),
}

type Filter = Partial<Values<typeof goodsFilter>>

/** Coupons are not for giveaways, nor for what an activity sells at a special price. */
function takesCoupon(place: Place, goods: Goods, couponId: number, shopId?: number): boolean {
  const activity = activityOf(place, goods.id, shopId)
  // An activity bars coupons only while its state is 1; before it starts and after it ends, the
  // goods take them again.
  if (goods.type === 'free' || (activity && stateOf(place, activity) === 1)) return false
  return takesPart(place, shopId, couponId) && covers(place, couponId, goods)
}

function matches(place: Place, goods: Goods, filter: Filter): boolean {
  // Hidden goods are left out by default. A value of '0' lists only hidden goods and '0,1' lists
  // both, as the goods' own digit is looked up in the text.
  const { cat_id, tag_id, coupon_id, goods_type, feature, is_shows = '1', stock_type = 'all' } = filter
  // queryStr takes precedence over name_barcode. When goods_name is given too, it supplies the
  // words, and the code still finds goods by their spec.
  const code = filter.queryStr ?? filter.name_barcode ?? ''
  const words = (filter.goods_name ?? code).toLowerCase().split(/\s+/)
  // All conditions must hold, and a filter that is not given passes. Words may stand in any order
  // in the name, but each must occur. Goods without a type count as 'common', and goods without a
  // stockType match both 'local' and 'cloud'.
  return [
    words.every((word) => goods.name.toLowerCase().includes(word)) || !!specOfCode(goods, code),
    is_shows.includes(goods.isHidden ? '0' : '1'),
    !cat_id || isWithin(place, goods.categoryId, cat_id),
    !tag_id || goods.tag?.id === tag_id,
    !coupon_id || takesCoupon(place, goods, coupon_id, filter.shop_id),
    !goods_type || (goods.type ?? 'common') === goods_type,
    !feature || (feature === 'virtual') === Boolean(goods.isVirtual),
    stock_type === 'all' || (goods.stockType ?? stock_type) === stock_type,
  ].every(Boolean)
}

/**
 * Asks for no more than the functions read, so that the tests can pass a plain object in place of
 * a full call.
 */
type Asking = Shopper & Pick<Call, 'headers'>

/** The shop whose goods are asked for. Shops pick theirs from the head shop's. */
const askedShop = (call: Asking, { shop_id, read }: Filter) =>
  read || shop_id ? findShop(call, read ? undefined : shop_id) : currentShop(call)

/**
 * Every spec must be at exactly 0 on the shelf that serves this shop. A goods without specs counts
 * as sold out as well.
 */
const isSoldOut = (place: Place, shopId: number, goods: Goods) =>
  goods.specs.every(({ id }) => stockOf(place, shelfOf(place, shopId, goods), id) === 0)

/** The goods on sale that a filter leaves, in the call's pool: by category, and in each the sold-out ones last. */
export function filterGoods(call: Asking, filter: Filter): Goods[] {
  const { shop_id: shopId } = askedShop(call, filter)
  // A pool narrows the list only when both sides have one: without a pool in the call, or on goods
  // without a poolId, nothing is dropped.
  const pool = poolOf(call)
  // Doubling the category leaves room for the sold-out flag: category 100 gives 200 or 201, and
  // 101 starts at 202, so the flag never moves goods into another category.
  const rank = (goods: Goods) => goods.categoryId * 2 + Number(isSoldOut(call, shopId, goods))
  // sort works in place, which is fine here only because filter has already made a new array; the
  // list from allGoods keeps its order.
  return allGoods(call)
    .filter((goods) => goods.isOnSale && isSoldBy(call, shopId, goods) && matches(call, goods, filter))
    .filter(({ poolId }) => !pool || !poolId || poolId === pool.id)
    .sort((one, other) => rank(one) - rank(other))
}

function listGoods(call: Call<Filter & Values<typeof paging>>): Paged<GoodsRecord[]> {
  const { shop_id, read } = call.params
  const { shop_id: shopId } = askedShop(call, call.params)
  // Paging comes before the rows are built, so only the goods of the page asked for are worked out
  // in full.
  const { data, total } = paged(filterGoods(call, call.params), call.params)
  function toRow(goods: Goods): GoodsRecord {
    const row = toGoodsRow(call, goods, { shopId, isPicked: Boolean(read) })
    // The rest is for a shop that picks goods. A price of 3000 with a profit of 500 gives an
    // origin_price of 2500. has_sync looks at the shop named by shop_id, although the list itself
    // ignores that id when read is set.
    if (!read) return row
    // To a shop that picks its goods, the other price is what they cost it.
    const spec = row.spec?.map((one) => ({ ...one, origin_price: one.price - Number(one.profit ?? 0) }))
    return { ...row, spec, has_sync: isInShop(call, findShop(call, shop_id).shop_id, goods) }
  }
  return new Paged(data.map(toRow), total)
}

const toCategoryRecord = (place: Place, category: Category, goods: Goods[]): CategoryRecord => {
  // The level is the length of the category's path. Only level 2 counts its direct children, and
  // num takes in goods from all levels below.
  const level = pathOf(place, category.id).length
  return {
    cat_id: category.id,
    cat_name: category.name,
    parent_id: category.parentId,
    cat_level: level,
    icon: category.icon,
    banner: category.banner,
    num: goods.filter(({ categoryId }) => isWithin(place, categoryId, category.id)).length,
    third_cat_num:
      level === 2 ? categories(place).filter(({ parentId }) => parentId === category.id).length : 0,
  }
}

/** A goods that is off sale is shown only to who picks goods, or has its review key: "review-" and its id. */
function goodsToShow(place: Place, asked: { goods_id?: number; review_key?: string; read?: string }): Goods {
  const { goods_id = 0, review_key, read } = asked
  // A review key settles the goods by itself: goods_id is ignored and the check for being on sale
  // is skipped. The key review-10118 gives 10118, and a key of another form becomes NaN, which
  // equals no id.
  if (review_key) return findGoods(place, Number(review_key.match(/^review-(\d+)$/)?.[1]))
  const goods = findGoods(place, goods_id)
  if (!goods.isOnSale && !read) throw new Refusal(1, '商品已下架')
  return goods
}

export const endpoints: Area = {
  'GET /api/goods/list': endpoint({
    login: 'optional',
    params: { ...paging, ...goodsFilter },
    answer: listGoods,
  }),
  'GET /api/goods/list/search': endpoint({
    login: 'optional',
    params: { ...paging, ...goodsFilter },
    answer: listGoods,
  }),
  'GET /api/sell/goods/list': endpoint({
    login: 'optional',
    params: { ...paging, ...goodsFilter },
    answer: (call) => withOwnStock(call, listGoods(call)),
  }),
  'GET /api/policy/goods/list': endpoint({
    params: { ...paging, ...goodsFilter, policy_id: id() },
    // The pool is read from the x-policy header, so policy_id is placed there, in a copy that
    // leaves the original call as it was. It replaces a pool that the request's own header names.
    answer: (call) =>
      listGoods({ ...call, headers: { ...call.headers, 'x-policy': String(call.params.policy_id) } }),
  }),
  'GET /api/goods/config/list': endpoint({
    login: 'optional',
    params: { goodsIds: numbers, shop_id: optional(id()), is_shows: goodsFilter.is_shows },
    answer(call) {
      const { goodsIds, shop_id, is_shows } = call.params
      // Here the order of the ids asked for is kept, and an id given twice yields two rows. An id
      // that the filter does not leave is dropped without an error. The filter looks at the shop,
      // pool and visibility too, not just at the sale.
      const offered = filterGoods(call, { shop_id, is_shows })
      const named = goodsIds
        .split(',')
        .flatMap((goodsId) => offered.find(({ id }) => id === Number(goodsId)) ?? [])
      return named.map((goods) => inCamel(toGoodsRow(call, goods, { shopId: shop_id })))
    },
  }),
  'GET /api/goods/category/list': endpoint({
    login: 'optional',
    params: {
      ...paging,
      shop_id: optional(id()),
      cat_level_list: optional(numbers),
      parent_id: optional(id()),
      root_parent_id: optional(id()),
    },
    answer(call) {
      const { shop_id, cat_level_list = '1,2,3', parent_id, root_parent_id } = call.params
      // Filtered once and shared by all the records, so each num counts only goods that this shop
      // offers in this pool.
      const goods = filterGoods(call, { shop_id })
      // parent_id picks direct children, while root_parent_id picks everything below a category.
      // The latter tests the parent, so the root category itself is not in its own answer.
      const records = categories(call)
        .filter(({ parentId }) => parent_id === undefined || parentId === parent_id)
        .filter(({ parentId }) => !root_parent_id || isWithin(call, parentId, root_parent_id))
        .map((category) => toCategoryRecord(call, category, goods))
        .filter(({ cat_level }) => cat_level_list.split(',').includes(String(cat_level)))
      return paged(inCamel(records), call.params)
    },
  }),
  'GET /api/goods/detail': endpoint({
    login: 'optional',
    params: {
      goods_id: optional(id()),
      shop_id: optional(id()),
      gb_id: optional(id()),
      stock_type: stockType,
      read: optional(oneOf('company', 'goods_manage')),
      review_key: optional(text()),
    },
    answer(call) {
      const { shop_id, gb_id, read } = call.params
      const goods = goodsToShow(call, call.params)
      // The link counts only if gb_id is the id of the activity found for this goods; the id of
      // another one does not.
      const throughLink = gb_id === activityOf(call, goods.id)?.id
      // Who manages goods sees them as in their own shop, unless the request names a shop.
      const managed = read === 'goods_manage' ? findOwnShop(call)?.shop_id : undefined
      return toGoodsDetail(call, goods, { shopId: shop_id ?? managed, throughLink })
    },
  }),
  'GET /api/goods/resale/detail': endpoint({
    login: 'optional',
    params: { goodsId: optional(id()), shopId: optional(id()), marketId: optional(id()) },
    answer(call) {
      const { goodsId, shopId, marketId } = call.params
      const resale = findActivity(call, 'resale', marketId)
      // The resale must be for the goods asked for and in state 1. A request without goodsId is
      // refused here as well, since it matches no resale.
      if (resale.goodsId !== goodsId || stateOf(call, resale) !== 1) throw new Refusal(1, '转售已结束')
      // Called without read or a review key, so goods that are off sale are refused even when
      // their resale runs.
      return toGoodsDetail(call, goodsToShow(call, { goods_id: goodsId }), {
        shopId,
        resale,
      })
    },
  }),
  'GET /api/goods/recommend/new': endpoint({
    login: 'optional',
    params: { shop_id: optional(id()) },
    answer(call) {
      const { shop_id } = askedShop(call, call.params)
      // Sold-out goods go before the lists are cut to six, so they take up no places. Fewer than
      // six in stock make shorter lists.
      const goods = filterGoods(call, { shop_id }).filter((one) => !isSoldOut(call, shop_id, one))
      // Cuts first and builds rows after, which limits the work to six goods a list. Each list
      // gets its own sorted copy, and the second takes a higher id as newer.
      const toRows = (list: Goods[]) =>
        list.slice(0, 6).map((one) => toGoodsRow(call, one, { shopId: shop_id }))
      return [
        {
          name: '猜你喜欢',
          list: toRows(goods.toSorted((one, other) => salesOf(call, other) - salesOf(call, one))),
        },
        { name: '新品上架', list: toRows(goods.toSorted((one, other) => other.id - one.id)) },
      ]
    },
  }),
  'POST /api/goods/collection': endpoint({
    params: { goods_id: id(), shop_id: optional(id()), is_collection: flag() },
    answer(call) {
      const { goods_id, is_collection } = call.params
      setFavourite(call, call.userId, findGoods(call, goods_id).id, is_collection)
    },
  }),
}
