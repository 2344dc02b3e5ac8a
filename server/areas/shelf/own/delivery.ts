/*
 * Translates between the delivery fields of the goods form and the carriage held for a goods in a
 * shop. `toDelivery` gives the carriage as flags, template ids and names, and `setDelivery` checks
 * what was sent before storing it. Its refusals all come before `setCarriage`, and `save` in the
 * goods form relies on that.
 */
import type { DeliveryWays } from '@/common/api/shelf/own'
import { flag, id, optional, Refusal, type Values } from '../../../endpoint'
import {
  carriageIn,
  findExpressTemplate,
  findStoreTemplate,
  GOODS_WAYS,
  setCarriage,
} from '../../../model/freight'
import type { Goods } from '../../../model/goods'
import { findShop } from '../../../model/shops'
import type { Place } from '../../../world'

export const deliveryFields = {
  logisticsExpress: flag(),
  logisticsStore: flag(),
  logisticsSelfTake: flag(),
  expressTplId: optional(id()),
  shopTplId: optional(id()),
}

export function toDelivery(place: Place, shopId: number, goods: Goods) {
  const { expressTplId, storeTplId: shopTplId, ways: set } = carriageIn(place, shopId, goods)
  // Where no ways were ever set, express and self-taking are on, and the store way only if there
  // is a store template; without one the last entry matches nothing.
  const ways = set ?? ['express', 'selfTake', shopTplId && 'store']
  const on = (way: 'express' | 'store' | 'selfTake') => (ways.includes(way) ? 1 : 0)
  return {
    ...({
      logisticsExpress: on('express'),
      logisticsStore: on('store'),
      logisticsSelfTake: on('selfTake'),
      expressTplId: expressTplId ?? '',
      shopTplId: shopTplId ?? '',
    } satisfies DeliveryWays),
    expressTpl: expressTplId ? findExpressTemplate(place, expressTplId).name : '',
    shopTpl: shopTplId ? findStoreTemplate(place, shopTplId).name : '',
  }
}

export function setDelivery(place: Place, shopId: number, goods: Goods, sent: Values<typeof deliveryFields>) {
  const { logisticsExpress, logisticsStore, logisticsSelfTake, expressTplId, shopTplId } = sent
  // Virtual goods may switch a way on without naming a template.
  if (!goods.isVirtual && logisticsExpress && !expressTplId) throw new Refusal(400, '请选择运费模板')
  if (!goods.isVirtual && logisticsStore && !shopTplId) throw new Refusal(400, '请选择门店模板')
  const held = carriageIn(place, shopId, goods)
  // Only a template that differs from the one held is looked up and checked for its owner, so
  // sending back the held one passes. The other entries are falsy, and `some` skips them.
  const chosen = [
    expressTplId && expressTplId !== held.expressTplId && findExpressTemplate(place, expressTplId),
    shopTplId && shopTplId !== held.storeTplId && findStoreTemplate(place, shopTplId),
  ]
  const owners = [shopId, findShop(place).shop_id]
  if (chosen.some((template) => template && !owners.includes(template.shopId)))
    throw new Refusal(403, '不能使用其他店铺的模板')

  const on = { express: logisticsExpress, store: logisticsStore, selfTake: logisticsSelfTake }
  // Filtering GOODS_WAYS keeps the stored ways in one fixed order.
  const ways = GOODS_WAYS.filter((way) => on[way])
  // A template is kept even while its way is off, so switching the way on again finds it still
  // chosen.
  setCarriage(place, shopId, goods, {
    ways,
    expressTplId: expressTplId || undefined,
    storeTplId: shopTplId || undefined,
  })
}
