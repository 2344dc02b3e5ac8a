import { type Area, endpoint, id, optional, paged, paging, Refusal, text } from '../endpoint'

export const endpoints: Area = {
  'GET /api/goods/list': endpoint({
    login: 'optional',
    params: { ...paging, shop_id: optional(id()) },
    answer({ tenant, params }) {
      const { shop_id } = params
      return paged(shop_id ? tenant.goods.filter((goods) => goods.shop_id === shop_id) : tenant.goods, params)
    },
  }),
  'GET /api/goods/detail': endpoint({
    login: 'optional',
    params: { goods_id: id(), shop_id: optional(id()) },
    answer({ tenant, params }) {
      const found = tenant.goods.find(({ goods_id }) => goods_id === params.goods_id)
      if (!found) throw new Refusal(404, '商品不存在')
      return found
    },
  }),
  'GET /api/goods/recommend/new': endpoint({
    login: 'optional',
    params: { shop_id: optional(id()) },
    answer({ tenant }) {
      const bySales = tenant.goods.toSorted(
        (one, other) => Number(other.total_sales) - Number(one.total_sales),
      )
      return [
        { name: '猜你喜欢', list: bySales.slice(0, 6) },
        { name: '新品上架', list: tenant.goods.slice(-4) },
      ]
    },
  }),
  'GET /api/goods/config/list': endpoint({
    login: 'optional',
    params: { goodsIds: text(/^\d+(,\d+)*$/), shop_id: id() },
    answer({ tenant, params }) {
      const ids = params.goodsIds.split(',').map(Number)
      return tenant.goods.filter(({ goods_id }) => ids.includes(goods_id))
    },
  }),
}
