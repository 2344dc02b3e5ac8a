/*
 * Lists the goods of one promotion as rows with camel-case keys, login being optional. Goods that
 * are off sale, or whose shop takes no part in the promotion, drop out before paging, so the total
 * counts only what can be shown.
 */
import { type Area, endpoint, id, optional, paged, paging } from '../../endpoint'
import { inCamel } from '../../keyCase'
import { findGoods } from '../../model/goods'
import { takesPart } from '../../model/joining'
import { findPromotion } from '../../model/promotions'
import { toGoodsRow } from './records'

export const endpoints: Area = {
  'GET /api/goods/market/items': endpoint({
    login: 'optional',
    params: { ...paging, market_id: id(), shop_id: optional(id()) },
    answer(call) {
      const { market_id, shop_id: shopId } = call.params
      const rows = findPromotion(call, market_id)
        .goodsIds.map((goodsId) => findGoods(call, goodsId))
        .filter(({ isOnSale }) => isOnSale && takesPart(call, shopId, market_id))
        .map((goods) => inCamel(toGoodsRow(call, goods, { shopId })))
      return paged(rows, call.params)
    },
  }),
}
