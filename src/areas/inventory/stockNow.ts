import type { Ajax } from '@/common/ajax/types'
import type { Id, ParamsOf } from '@/common/api'
import type { ShopGoods } from '@/common/api/shelf'
import { isSameId } from '@/common/method/record'

const PART = 200

/** What a count is refused with: what was sold since must not come back with it. */
export const STOCK_CHANGED = '盘点期间库存有变动，请核对盘点结果后重新提交'

/** These goods with the shop's stock of this moment, by their ids. */
export async function stockNow(
  $ajax: Ajax,
  wanted: { goodsId: Id }[],
  shelf: Partial<ParamsOf<'GET /api/shop/goods/list'>> = {},
) {
  const found = new Map<string, ShopGoods>()
  const isWanted = ({ goodsId }: ShopGoods) => wanted.some((one) => isSameId(one.goodsId, goodsId))
  // A server may give fewer at once than it is asked for.
  for (let page = 1, seen = 0; found.size < wanted.length; page++) {
    const params = { ...shelf, needSpecs: true, state: 'all', page, num: PART } as const
    const { data, page: whole } = await $ajax('/api/shop/goods/list', params, { loading: true }).promise()
    for (const goods of (data ?? []).filter(isWanted)) found.set(String(goods.goodsId), goods)
    seen += data?.length ?? 0
    if (!data?.length || seen >= (whole?.total ?? 0)) break
  }
  return found
}
