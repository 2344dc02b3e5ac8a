/*
 * Answers requests for goods: a paged list, one goods in detail, recommendations and a batch by
 * ids. Goods are turned into records on each request, with stock and sales worked out from the
 * current state of the place. The lists share goodsOnSale, which drops what is off sale before any
 * record is built. None of the endpoints requires a login.
 */
import type { GoodsRecord, SpecRecord } from '@/common/api/goods'
import { type Area, endpoint, id, optional, paged, paging, text } from '../endpoint'
import { inCamel } from '../keyCase'
import { inSizes } from '../media'
import { sum } from '../model/amounts'
import { allGoods, findGoods, type Goods, type Spec } from '../model/goods'
import { orders } from '../model/orders'
import { shopStock, stockOf } from '../model/stock'
import type { Place } from '../world'

/**
 * Stock is that of the goods' own shop, whichever shop the request names.
 */
export const toSpecRecord = (place: Place, goods: Goods, spec: Spec): SpecRecord => ({
  spec_id: spec.id,
  spec_name: spec.name,
  price: spec.price,
  origin_price: spec.originPrice,
  profit: spec.profit,
  n_available: stockOf(place, shopStock(goods.shopId), spec.id),
  img: [inSizes(spec.picture)],
})

export const toHead = ({ pictures }: Goods) =>
  pictures.map((picture, index) => ({ ...inSizes(picture), is_cover: index === 0 }))

/**
 * Adds the net count of the order lines to the sales the goods started with: 100 sold before and a
 * line of 3 with 1 returned make 102.
 */
function salesOf(place: Place, goods: Goods): number {
  // Goes through the orders of the whole place for each goods, so the cost of a list grows with
  // goods times orders.
  const sold = orders(place).filter((order) => order.state !== 'unpaid')
  const lines = sold.flatMap(({ lines }) => lines).filter(({ goodsId }) => goodsId === goods.id)
  return goods.soldBefore + sum(lines, ({ count, returned }) => count - returned)
}

export const toGoodsRecord = (place: Place, goods: Goods): GoodsRecord => ({
  goods_id: goods.id,
  goods_name: goods.name,
  shop_id: goods.shopId,
  customized_no: `YX${goods.id}`,
  total_sales: salesOf(place, goods),
  head: toHead(goods),
  spec: goods.specs.map((spec) => toSpecRecord(place, goods, spec)),
})

const goodsOnSale = (place: Place) =>
  allGoods(place).flatMap((goods) => (goods.isOnSale ? toGoodsRecord(place, goods) : []))

export const endpoints: Area = {
  'GET /api/goods/list': endpoint({
    login: 'optional',
    params: { ...paging, shop_id: optional(id()) },
    answer(call) {
      const { shop_id } = call.params
      const wanted = goodsOnSale(call).filter((goods) => !shop_id || goods.shop_id === shop_id)
      return paged(wanted, call.params)
    },
  }),
  'GET /api/goods/detail': endpoint({
    login: 'optional',
    params: { goods_id: optional(id()), shop_id: optional(id()) },
    answer: (call) => toGoodsRecord(call, findGoods(call, call.params.goods_id ?? 0)),
  }),
  'GET /api/goods/recommend/new': endpoint({
    login: 'optional',
    params: { shop_id: optional(id()) },
    answer(call) {
      const goods = goodsOnSale(call)
      // Sorting a copy matters, because the second list takes the last four goods in their
      // original order.
      const bySales = goods.toSorted((one, other) => Number(other.total_sales) - Number(one.total_sales))
      return [
        { name: '猜你喜欢', list: bySales.slice(0, 6) },
        { name: '新品上架', list: goods.slice(-4) },
      ]
    },
  }),
  'GET /api/goods/config/list': endpoint({
    login: 'optional',
    params: { goodsIds: text(/^\d+(,\d+)*$/), shop_id: optional(id()) },
    answer(call) {
      // The pattern of goodsIds lets only digits and single commas through, so each piece is a
      // number. The answer keeps the order of the goods list, not of the ids; an id given twice
      // yields one record, and an id not on sale yields none.
      const ids = call.params.goodsIds.split(',').map(Number)
      return inCamel(goodsOnSale(call).filter(({ goods_id }) => ids.includes(goods_id)))
    },
  }),
}
