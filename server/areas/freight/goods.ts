import { type Area, endpoint, id, listOf, Paged, paged, paging, Refusal } from '../../endpoint'
import { findExpressTemplate, templateOfGoods } from '../../model/freight'
import { allGoods, findGoods, isInShop } from '../../model/goods'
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
      if (!shop || !goods_ids.every((goodsId) => isInShop(call, shop.shop_id, findGoods(call, goodsId))))
        throw new Refusal(403, '只能关联自己店铺的商品')
      owned(call, findExpressTemplate(call, tpl_id))
      const present = goods_ids.flatMap((goodsId) => templateOfGoods(call).get(goodsId) ?? [])
      if (present.some((other) => findExpressTemplate(call, other).shopId !== shop.shop_id))
        throw new Refusal(1, '商品已关联其他店铺的运费模板')
      for (const goodsId of goods_ids) templateOfGoods(call).set(goodsId, tpl_id)
    },
  }),
  'GET /api/express/template/goods/list': endpoint({
    params: { ...paging, tpl_id: id() },
    answer(call) {
      const { id: tplId, shopId } = owned(call, findExpressTemplate(call, call.params.tpl_id))
      const rows = allGoods(call)
        .filter((goods) => templateOfGoods(call).get(goods.id) === tplId)
        .map((goods) => ({ ...toGoodsRow(call, goods, { shopId }), origin: isOwnGoods(call, goods) ? 2 : 1 }))
      return paged(rows, call.params)
    },
  }),
  'POST /api/express/template/goods/remove': endpoint({
    params: { tpl_id: id(), goods_ids: listOf(id()) },
    answer(call) {
      const { tpl_id, goods_ids } = call.params
      owned(call, findExpressTemplate(call, tpl_id))
      const bound = goods_ids.filter((goodsId) => templateOfGoods(call).get(goodsId) === tpl_id)
      if (bound.some((goodsId) => isOwnGoods(call, findGoods(call, goodsId))))
        throw new Refusal(1, '自建商品不允许移除运费模板')
      for (const goodsId of bound) templateOfGoods(call).delete(goodsId)
    },
  }),
}
