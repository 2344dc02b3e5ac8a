import type { PricedGoods } from '@/common/api/goods/lists'
import { type Area, endpoint, id, optional, Refusal } from '../../endpoint'
import { categories, isWithin } from '../../model/categories'
import type { Goods } from '../../model/goods'
import { filterGoods } from './catalogue'

/** `percent` is the share of the retail price that the level pays. */
const LEVELS = [
  { levelId: 1, levelName: '总代理', percent: 55 },
  { levelId: 2, levelName: '省级代理', percent: 65 },
  { levelId: 3, levelName: '市级代理', percent: 75 },
]

const toPricedGoods = ({ id, name, pictures, specs }: Goods, levels: typeof LEVELS): PricedGoods => ({
  goodsId: id,
  goodsName: name,
  img: pictures[0],
  spec: specs.map((spec) => ({ specId: spec.id, specName: spec.name, price: spec.price })),
  levelPrice: levels.map(({ percent, ...level }) => ({
    ...level,
    specPrice: specs.map((spec) => ({ specId: spec.id, price: Math.round((spec.price * percent) / 100) })),
  })),
})

export const endpoints: Area = {
  'GET /api/goods/agent/cat_list': endpoint({
    login: 'optional',
    params: { shopId: id() },
    answer(call) {
      const goods = filterGoods(call, { shop_id: call.params.shopId })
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
      const levels = LEVELS.filter(({ levelId }) => !level || levelId === level)
      if (!levels.length) throw new Refusal(404, '代理等级不存在')
      return filterGoods(call, { shop_id: shopId, cat_id: catId }).map((goods) =>
        toPricedGoods(goods, levels),
      )
    },
  }),
}
