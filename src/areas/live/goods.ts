import type { LiveGoods, PlannedGoods } from '@/common/api/live/records'

export const toPlanned = ({ goodsId, goodsCtype, shopId }: LiveGoods): PlannedGoods => ({
  goodsId,
  goodsCtype,
  shopId,
})

/** Why a goods can't be bought, if so. */
export function obstacleOf({ state, isSoldOut, navailable }: LiveGoods) {
  if (state === 2) return '已下架'
  return isSoldOut || navailable === 0 ? '库存不足' : undefined
}
