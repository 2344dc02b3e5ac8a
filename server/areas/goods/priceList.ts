/*
 * Serves a shop's price list by dealer level: first the categories to choose from, then the goods
 * with each spec priced at each level. Both endpoints take their goods from filterGoods, so they
 * go by the same rules for what a shop lists.
 */
import type { PricedGoods } from '@/common/api/goods/lists'
import { type Area, endpoint, id, optional, Refusal } from '../../endpoint'
import { categories, isWithin } from '../../model/categories'
import type { Goods } from '../../model/goods'
import { LEVELS, type Level, priceAtLevel } from '../../model/levels'
import { filterGoods } from './catalogue'

const toPricedGoods = ({ id, name, pictures, specs }: Goods, levels: Level[]): PricedGoods => ({
  goodsId: id,
  goodsName: name,
  img: pictures[0],
  spec: specs.map((spec) => ({ specId: spec.id, specName: spec.name, price: spec.price })),
  levelPrice: levels.map(({ level, name }) => ({
    levelId: level,
    levelName: name,
    specPrice: specs.map((spec) => ({ specId: spec.id, price: priceAtLevel(level, spec.price) })),
  })),
})

export const endpoints: Area = {
  'GET /api/goods/agent/cat_list': endpoint({
    login: 'optional',
    params: { shopId: id() },
    answer(call) {
      const goods = filterGoods(call, { shop_id: call.params.shopId })
      // Only top categories are offered, and one counts as filled when a goods lies in it or
      // anywhere that isWithin places beneath it. Empty ones are left out.
      return categories(call)
        .filter(
          ({ id, parentId }) => !parentId && goods.some(({ categoryId }) => isWithin(call, categoryId, id)),
        )
        .map(({ id, name }) => ({ catId: id, catName: name }))
    },
  }),
  'GET /api/agent/goods/level_price_list': endpoint({
    login: 'optional',
    params: { shopId: id(), catId: optional(id()), level: optional(id()) },
    answer(call) {
      const { shopId, catId, level } = call.params
      // No level means all of them. An unknown level leaves an empty list, which is refused below
      // instead of giving goods without prices.
      const levels = LEVELS.filter((one) => !level || one.level === level)
      if (!levels.length) throw new Refusal(404, '代理等级不存在')
      return filterGoods(call, { shop_id: shopId, cat_id: catId }).map((goods) =>
        toPricedGoods(goods, levels),
      )
    },
  }),
}
