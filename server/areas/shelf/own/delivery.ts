import type { DeliveryWays } from '@/common/api/shelf/own'
import { flag, id, optional, Refusal, type Values } from '../../../endpoint'
import {
  findExpressTemplate,
  findStoreTemplate,
  storeTemplateOfGoods,
  templateOfGoods,
} from '../../../model/freight'
import { GOODS_WAYS, type Goods } from '../../../model/goods'
import { findShop } from '../../../model/shops'
import type { Place } from '../../../world'

export const deliveryFields = {
  ...{ logisticsExpress: flag(), logisticsStore: flag(), logisticsSelfTake: flag() },
  ...{ expressTplId: optional(id()), shopTplId: optional(id()) },
}

export function toDelivery(place: Place, goods: Goods) {
  const expressTplId = templateOfGoods(place).get(goods.id)
  const shopTplId = storeTemplateOfGoods(place).get(goods.id)
  const ways = goods.ways ?? ['express', 'selfTake', shopTplId && 'store']
  const on = (way: 'express' | 'store' | 'selfTake') => (ways.includes(way) ? 1 : 0)
  return {
    ...({
      ...{ logisticsExpress: on('express'), logisticsStore: on('store'), logisticsSelfTake: on('selfTake') },
      ...{ expressTplId: expressTplId ?? '', shopTplId: shopTplId ?? '' },
    } satisfies DeliveryWays),
    expressTpl: expressTplId ? findExpressTemplate(place, expressTplId).name : '',
    shopTpl: shopTplId ? findStoreTemplate(place, shopTplId).name : '',
  }
}

export function setDelivery(place: Place, shopId: number, goods: Goods, sent: Values<typeof deliveryFields>) {
  const { logisticsExpress, logisticsStore, logisticsSelfTake, expressTplId, shopTplId } = sent
  if (logisticsExpress && !expressTplId) throw new Refusal(400, '请选择运费模板')
  if (logisticsStore && !shopTplId) throw new Refusal(400, '请选择门店模板')
  const bindings = [
    { tplId: expressTplId, find: findExpressTemplate, bound: templateOfGoods(place) },
    { tplId: shopTplId, find: findStoreTemplate, bound: storeTemplateOfGoods(place) },
  ]
  const owners = [shopId, findShop(place).shop_id]
  for (const { tplId, find, bound } of bindings)
    if (tplId && tplId !== bound.get(goods.id) && !owners.includes(find(place, tplId).shopId))
      throw new Refusal(403, '不能使用其他店铺的模板')

  for (const { tplId, bound } of bindings) {
    if (tplId) bound.set(goods.id, tplId)
    else bound.delete(goods.id)
  }
  const on = { express: logisticsExpress, store: logisticsStore, selfTake: logisticsSelfTake }
  goods.ways = GOODS_WAYS.filter((way) => on[way])
}
