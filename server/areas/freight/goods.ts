/*
 * Ties goods to express templates and unties them. The tie is kept in the carriage settings of a
 * shop for a goods, not in the template, so one goods can have different templates in different
 * shops. Adding and removing finish their checks before they change anything, so a refused request
 * leaves no half-done work.
 */
import { type Area, endpoint, id, listOf, Paged, paged, paging, Refusal } from '../../endpoint'
import { boundGoodsIds, carriages, findExpressTemplate, ownCarriage, setCarriage } from '../../model/freight'
import { findGoods, isInShop } from '../../model/goods'
import { findOwnShop } from '../../model/shops'
import { filterGoods, goodsFilter } from '../goods/catalogue'
import { toGoodsRow } from '../goods/records'
import { isOwnGoods } from '../shelf/records'
import { owned } from './templates'

export const endpoints: Area = {
  'GET /api/express/template/goods/add-list': endpoint({
    login: 'optional',
    params: { ...paging, ...goodsFilter, tpl_id: id() },
    answer(call) {
      const { tpl_id, shop_id: shopId } = call.params
      const owner = findExpressTemplate(call, tpl_id).shopId
      // Goods without an express template in the template's shop pass through the ?? fallback, and
      // those already under this template pass too. Goods tied to another template of that shop
      // are left out.
      const free = filterGoods(call, call.params).filter(
        (goods) => !goods.isVirtual && (ownCarriage(call, owner, goods).expressTplId ?? tpl_id) === tpl_id,
      )
      // Paging comes before toGoodsRow, so rows are built for one page while total still counts
      // the whole selection.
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
      const named = goods_ids.map((goodsId) => findGoods(call, goodsId))
      if (!shop || !named.every((goods) => isInShop(call, shop.shop_id, goods)))
        throw new Refusal(403, '只能关联自己店铺的商品')
      owned(call, findExpressTemplate(call, tpl_id))
      // Spreading the present carriage first carries over the shop's other delivery choices for
      // the goods; just expressTplId is replaced.
      for (const goods of named)
        setCarriage(call, shop.shop_id, goods, {
          ...ownCarriage(call, shop.shop_id, goods),
          expressTplId: tpl_id,
        })
    },
  }),
  'GET /api/express/template/goods/list': endpoint({
    params: { ...paging, tpl_id: id() },
    answer(call) {
      const { id: tplId, shopId } = owned(call, findExpressTemplate(call, call.params.tpl_id))
      const rows = boundGoodsIds(call, tplId)
        .map((goodsId) => findGoods(call, goodsId))
        .map((goods) => ({ ...toGoodsRow(call, goods, { shopId }), origin: isOwnGoods(call, goods) ? 2 : 1 }))
      return paged(rows, call.params)
    },
  }),
  'POST /api/express/template/goods/remove': endpoint({
    params: { tpl_id: id(), goods_ids: listOf(id()) },
    answer(call) {
      const { tpl_id, goods_ids } = call.params
      owned(call, findExpressTemplate(call, tpl_id))
      // Ids that aren't bound to this template are passed over silently.
      const bound = boundGoodsIds(call, tpl_id).filter((goodsId) => goods_ids.includes(goodsId))
      // A single goods of the shop's own making refuses the whole request, even if the others
      // could be removed.
      if (bound.some((goodsId) => isOwnGoods(call, findGoods(call, goodsId))))
        throw new Refusal(1, '自建商品不允许移除运费模板')
      // Shops that chose the company's template lose it too.
      for (const carriage of bound.flatMap((goodsId) => [...(carriages(call).get(goodsId)?.values() ?? [])]))
        if (carriage.expressTplId === tpl_id) delete carriage.expressTplId
    },
  }),
}
