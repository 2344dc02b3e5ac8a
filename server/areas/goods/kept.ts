/*
 * Answers for the goods that a user has kept: favourites and footprints, both read by the caller's
 * user id. Each goods id becomes a list row through toKeptGoods, which adds a picture, an original
 * price and a sale state to the usual row. Ids are paged before the goods are looked up, so rows
 * are built for the requested page only.
 */
import type { KeptGoods } from '@/common/api/goods/lists'
import { type Area, type Call, endpoint, id, optional, Paged, paged, paging } from '../../endpoint'
import { dayText } from '../../model/clock'
import { favouritesOf } from '../../model/favourites'
import { clearFootprints, footprintsOf } from '../../model/footprints'
import { findGoods } from '../../model/goods'
import { toGoodsRow } from './records'

function toKeptGoods(call: Call<unknown>, goodsId: number): KeptGoods {
  const goods = findGoods(call, goodsId)
  return {
    ...toGoodsRow(call, goods),
    img: goods.pictures[0],
    origin_price: goods.specs[0]?.originPrice,
    state: goods.isOnSale ? 1 : 0,
  }
}

export const endpoints: Area = {
  'GET /api/goods/collection/list': endpoint({
    params: paging,
    answer(call) {
      const { data, total } = paged([...favouritesOf(call, call.userId)], call.params)
      return new Paged(
        data.map((goodsId) => toKeptGoods(call, goodsId)),
        total,
      )
    },
  }),
  'GET /api/goods/visit_log/list': endpoint({
    params: { ...paging, last_id: optional(id()) },
    answer(call) {
      const { last_id, num } = call.params
      const all = footprintsOf(call, call.userId)
      // Without last_id everything passes. With it, only footprints of a smaller id do, so 50
      // continues with 49 and below.
      const older = all.filter(({ id }) => !last_id || id < last_id)
      // With last_id only num is passed on: the filter has already skipped the earlier rows, and a
      // page position on top would skip twice.
      const rows = paged(older, last_id ? { num } : call.params).data.map(({ id, goodsId, time }) => ({
        ...toKeptGoods(call, goodsId),
        act_id: id,
        visit_date: dayText(time),
      }))
      // The total counts all footprints, not just the older ones, so it doesn't shrink as the
      // cursor moves on.
      return new Paged(rows, all.length)
    },
  }),
  'POST /api/goods/remove/visit_log': endpoint({
    answer: (call) => clearFootprints(call, call.userId),
  }),
}
