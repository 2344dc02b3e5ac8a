/*
 * Works out what a dealer holds in the cloud warehouse and what may be chosen for a first
 * purchase, and serves both as paged goods lists. toLine builds the lines of both, with the held
 * count in one and the spec's available number in the other. The shop check, the reading of
 * requested items and the cloud count are shared with the rest of the warehouse code.
 */
import type { AgentStockGoods, StockItem } from '@/common/api/warehouse'
import {
  type Area,
  type Call,
  endpoint,
  id,
  json,
  listOf,
  optional,
  Paged,
  paged,
  paging,
  Refusal,
} from '../../endpoint'
import { groupBy } from '../../groupBy'
import { checkWhole, sum } from '../../model/amounts'
import { findApplication } from '../../model/applications'
import { activeDealer } from '../../model/dealers'
import { allGoods, findSpec, saleObstacle } from '../../model/goods'
import { priceAtLevel } from '../../model/levels'
import { cloudsOf, poolOf } from '../../model/pools'
import { holdings, stockOf } from '../../model/stock'
import type { Place } from '../../world'
import { toSpecRecord } from '../goods/specs'

export type User = Place & { userId: number }

export const cloudCount = (user: User, specId: number) =>
  sum(cloudsOf(user), (cloud) => stockOf(user, cloud, specId))

export function checkOwnShop(user: User, shopId?: number) {
  // activeDealer runs even when no shop id is given; the id itself is compared only when there is
  // one.
  const { agent } = activeDealer(user)
  if (shopId && shopId !== agent.shop_id) throw new Refusal(403, '没有权限')
}

export const goodsRule = listOf(json<StockItem>())

export function readItems(place: Place, goods: StockItem[]) {
  if (!goods.length) throw new Refusal(400, '请选择商品')
  return goods.map(({ spec_id, num }) => {
    // One bad count or unknown spec stops the whole list. A spec named twice stays as two items,
    // so callers must add up counts themselves.
    checkWhole(num, '数量', 1)
    return { specId: findSpec(place, Number(spec_id)).spec.id, count: num }
  })
}

function toLine(user: User, specId: number, num?: number): AgentStockGoods {
  const { goods, spec } = findSpec(user, specId)
  const { img, spec_config, n_available, price } = toSpecRecord(user, goods, spec, goods.shopId)
  return {
    goods_id: goods.id,
    shop_id: goods.shopId,
    goods_name: goods.name,
    spec_id: spec.id,
    spec_name: spec.name,
    spec_img: img,
    spec_config,
    price,
    num: num ?? n_available,
    orderItemSupportRemark: !!goods.isCombined,
  }
}

/** Of the call's pool; without one, of all together. */
function stockLines(call: Call<{ shop_id?: number }>) {
  checkOwnShop(call, call.params.shop_id)
  // Empty holdings are dropped first, so a spec that is used up gets no line. What is left is
  // added up per spec: 3 in one cloud and 5 in another become a single line of 8.
  const held = cloudsOf(call, poolOf(call)?.id)
    .flatMap((cloud) => holdings(call, cloud))
    .filter(({ count }) => count)
  return [...groupBy(held, ({ specId }) => specId)].map(([specId, parts]) =>
    toLine(
      call,
      specId,
      sum(parts, ({ count }) => count),
    ),
  )
}

/**
 * The purchase endpoint checks ordered specs against this same list, so a change here alters both
 * what is shown and what is accepted.
 */
export const firstPurchaseSpecs = (place: Place) =>
  allGoods(place)
    .filter((goods) => !saleObstacle(place, goods) && !goods.isVirtual && !goods.poolId)
    .flatMap(({ specs }) => specs.map(({ id }) => id))

export const endpoints: Area = {
  'GET /api/agent/goods/list/homepage': endpoint({
    params: { ...paging, shop_id: optional(id()) },
    answer(call) {
      const { data: items, total } = paged(stockLines(call), call.params)
      return new Paged({ items, n_goods_total: total }, total)
    },
  }),
  'GET /api/agent/goods/list': endpoint({
    params: { ...paging, shop_id: optional(id()), apply_id: optional(id()) },
    answer(call) {
      // A shop id asks for the dealer's own holdings. Without one the answer is the offer for an
      // application.
      if (call.params.shop_id) return paged(stockLines(call), call.params)
      const { level } = findApplication(call, call.params.apply_id)
      // The price stands after the spread to replace the one from toLine: it follows the level
      // applied for, not the user's present one.
      const lines = firstPurchaseSpecs(call).map((specId) => ({
        ...toLine(call, specId),
        price: priceAtLevel(level, findSpec(call, specId).spec.price),
      }))
      return paged(lines, call.params)
    },
  }),
}
