/*
 * Turns a line of a transfer preview into the row that the goods list takes, and picks the tags
 * for such a row.
 */
import { objKeyTransfer, type Recased } from '@/common/ajax/keyCase'
import type { OrderLine } from '@/common/api/order'
import type { TransferPreviewLine } from '@/common/api/order/shipping'

type Told = 'num' | 'goods_name' | 'market_type' | 'is_present' | 'is_combined' | 'sale_unit_list'

/** A line as `OrderGoods` takes it: unlike an `OrderLine`, it keeps picture and price in its `spec`. */
export interface GoodsRow extends Pick<OrderLine, Told | 'child_order_item_list'> {
  spec?: { spec_id?: number; spec_name?: string; img?: string; price?: number } | null
  /** Why it can't be taken. */
  _disabled?: { msg: string }
  _deliver_time?: string
}

export function toGoodsRow(line: TransferPreviewLine): GoodsRow {
  const { specId, specName, image, price, unsupported } = line
  // Keys change from the `goodsName` style to `goods_name`, as the row expects.
  const told: Recased<TransferPreviewLine, 'lower'> = objKeyTransfer(line, 'lower')
  // `spec` comes after the spread, so it wins over a key of that name. `_disabled` is added only
  // when there is a reason.
  return {
    ...told,
    spec: { spec_id: specId, spec_name: specName, img: image, price },
    ...(unsupported && { _disabled: { msg: unsupported } }),
  }
}

const PRESENT_TAGS: Record<string, string> = { present: '赠品', present_gap: '加价购' }

export function rowTags({ market_type = '', is_present, is_combined }: GoodsRow) {
  // A present whose `market_type` has no entry gives `undefined`, and the filter below keeps
  // strings only.
  const present = !!is_present && PRESENT_TAGS[market_type]
  return [market_type === 'pre_sell' && '预售', present, !!is_combined && '组合商品'].filter(
    (tag) => typeof tag === 'string',
  )
}
