import type { GoodsRecord } from '@/common/api/goods'
import { type Call, Paged } from '../../endpoint'
import { sum } from '../../model/amounts'
import { findGoods } from '../../model/goods'
import { findOwnShop } from '../../model/shops'
import { cloudStock, stockOf } from '../../model/stock'
import { roomOf } from './slips'

/** An owner who looks through a warehouse of their shop is told what lies there, not what can be bought. */
export function withOwnStock(
  call: Call<{ shop_id?: number; stock_type?: string }>,
  list: Paged<GoodsRecord[]>,
) {
  const { shop_id, stock_type = 'all' } = call.params
  const isOwner = !!shop_id && shop_id === findOwnShop(call)?.shop_id
  if (!isOwner || stock_type === 'all' || !('name_barcode' in call.sent)) return list
  const holder = stock_type === 'cloud' ? cloudStock(call.userId) : roomOf(call).holder
  const rows = list.data.map((row) => ({
    ...row,
    n_available: sum(findGoods(call, Number(row.goods_id)).specs, ({ id }) => stockOf(call, holder, id)),
  }))
  return new Paged(rows, list.total)
}
