import type { GoodsRecord } from '@/common/api/goods'
import { type Call, Paged } from '../../endpoint'
import { sum } from '../../model/amounts'
import { findGoods } from '../../model/goods'
import { findOwnShop } from '../../model/shops'
import { stockOf } from '../../model/stock'
import { cloudCount } from '../warehouse/holdings'
import { roomOf } from './slips'

/** An owner who looks through a warehouse of their shop is told what lies there, not what can be bought. */
export function withOwnStock(
  call: Call<{ shop_id?: number; stock_type?: string }>,
  list: Paged<GoodsRecord[]>,
) {
  const { shop_id, stock_type = 'all' } = call.params
  const isOwner = !!shop_id && shop_id === findOwnShop(call)?.shop_id
  if (!isOwner || stock_type === 'all' || !('name_barcode' in call.sent)) return list
  const countOf = (specId: number) =>
    stock_type === 'cloud' ? cloudCount(call, specId) : stockOf(call, roomOf(call).holder, specId)
  const rows = list.data.map((row) => ({
    ...row,
    n_available: sum(findGoods(call, Number(row.goods_id)).specs, ({ id }) => countOf(id)),
  }))
  return new Paged(rows, list.total)
}
