/*
 * Ties goods to freight templates and lists the goods that can still be added to one. The map is
 * kept per world through memory and holds one template per goods id. The add endpoint writes it
 * and the list endpoint reads it, so an assignment shows in the next listing.
 */
import { type Area, endpoint, id, listOf, Paged, paged, paging, Refusal } from '../../endpoint'
import { findGoods, isInShop } from '../../model/goods'
import { findOwnShop } from '../../model/shops'
import { memory } from '../../world'
import { filterGoods, goodsFilter } from './catalogue'
import { toGoodsRow } from './records'

/** The freight template of each goods that has one. */
export const templateOfGoods = memory(() => new Map<number, number>())

export const endpoints: Area = {
  'GET /api/express/template/goods/add-list': endpoint({
    login: 'optional',
    params: { ...paging, ...goodsFilter, tpl_id: id() },
    answer(call) {
      const { tpl_id, shop_id: shopId } = call.params
      // A goods without a template falls back to the requested id and so passes, as does one
      // already on it. For template 7, an unassigned goods and one on 7 are listed, but one on 9
      // is not. Virtual goods need no freight.
      const free = filterGoods(call, call.params).filter(
        ({ id, isVirtual }) => !isVirtual && (templateOfGoods(call).get(id) ?? tpl_id) === tpl_id,
      )
      const { data, total } = paged(free, call.params)
      return new Paged(
        data.map((goods) => toGoodsRow(call, goods, { shopId })),
        total,
      )
    },
  }),
  'POST /api/express/template/goods/add': endpoint({
    params: { tpl_id: id(), goods_ids: listOf(id()) },
    answer(call) {
      const { tpl_id, goods_ids } = call.params
      const shop = findOwnShop(call)
      // Every goods is checked before the first is assigned, so a refused request changes nothing.
      if (!shop || !goods_ids.every((goodsId) => isInShop(call, shop.shop_id, findGoods(call, goodsId))))
        throw new Refusal(403, '只能关联自己店铺的商品')
      // Setting replaces an earlier template, so this also moves goods from one to another.
      for (const goodsId of goods_ids) templateOfGoods(call).set(goodsId, tpl_id)
    },
  }),
}
