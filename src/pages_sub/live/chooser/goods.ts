/*
 * Gives a goods record the additional field names of live goods, and adds up the pieces that its
 * specs have available.
 */
import type { GoodsRecord } from '@/common/api/goods'
import type { LiveGoods } from '@/common/api/live/records'
import { sum } from '@/common/method/number'

export const toLiveGoods = (goods: GoodsRecord): GoodsRecord & LiveGoods => ({
  ...goods,
  goodsId: goods.goods_id,
  shopId: goods.shop_id,
  goodsCtype: 1,
  picThumb: goods.head?.[0]?.pic_thumb,
  goodsName: goods.goods_name,
})

/**
 * A count that is absent or no number adds 0 instead of turning the sum into NaN.
 */
export const availablePieces = ({ spec }: GoodsRecord) =>
  sum(spec ?? [], ({ n_available }) => Number(n_available) || 0)
