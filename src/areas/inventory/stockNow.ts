import type { Ref } from 'vue'
import { QUIET } from '@/common/ajax/options'
import type { Ajax, RequestOptions } from '@/common/ajax/types'
import type { Id, ParamsOf } from '@/common/api'
import type { ShopGoods, ShopGoodsSpec } from '@/common/api/shelf'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useLoad } from '@/components/page/load'
import { useLostAnswers } from '@/components/page/lostAnswers'

const PART = 200

type Shelf = Partial<ParamsOf<'GET /api/shop/goods/list'>>

interface PickedGoods extends ShopGoods {
  specs: (ShopGoodsSpec & { _num: number; _max?: number })[]
}

/** What a count is refused with: what was sold since must not come back with it. */
export const stockMoved = (moved: ShopGoods[]) => ({
  content: `盘点期间，${moved.map(({ goodsName }) => `“${goodsName}”`).join('、')}的库存有变动，请核对后重新提交`,
  confirmText: '知道了',
})

/** These goods with the shop's stock of this moment, by their ids. */
export async function stockNow(
  $ajax: Ajax,
  wanted: { goodsId: Id }[],
  shelf: Shelf = {},
  manner: Pick<RequestOptions, 'loading' | 'noAlert'> = { loading: true },
) {
  const found = new Map<string, ShopGoods>()
  const isWanted = ({ goodsId }: ShopGoods) => wanted.some((one) => isSameId(one.goodsId, goodsId))
  // A server may give fewer at once than it is asked for.
  for (let page = 1, seen = 0; found.size < wanted.length; page++) {
    const params = { ...shelf, needSpecs: true, state: 'all', page, num: PART } as const
    const { data, page: whole } = await $ajax('/api/shop/goods/list', params, manner).promise()
    for (const goods of (data ?? []).filter(isWanted)) found.set(String(goods.goodsId), goods)
    seen += data?.length ?? 0
    if (!data?.length || seen >= (whole?.total ?? 0)) break
  }
  return found
}

/** How many can leave. What was sold beyond the stock has one below 0. */
export const mostOf = ({ nAvailable }: Pick<ShopGoodsSpec, 'nAvailable'>) =>
  Math.max(Number(nAvailable) || 0, 0)

/** By the stock that is shown: more may have come in since. */
export const isTooMuch = ({ specs }: Pick<PickedGoods, 'specs'>) =>
  specs.some(({ _num, _max }) => _num > (_max ?? _num))

/** What was entered stays, also where it is too much by now. */
function withStockLeft<Goods extends PickedGoods>(goods: Goods, now?: ShopGoods): Goods {
  if (!now) return goods
  const { totalStockNum, nAvailable } = now
  const specs = goods.specs.map((spec) => {
    const left = now.specs?.find(({ specId }) => isSameId(specId, spec.specId)) ?? spec
    return { ...spec, nAvailable: left.nAvailable, _max: spec._max === undefined ? undefined : mostOf(left) }
  })
  return { ...goods, totalStockNum, nAvailable, specs }
}

/** Shows how many are left of the goods to be moved, once more than that was refused or an answer was lost, or at a call. */
export function useStockLeft<Goods extends PickedGoods>(list: Ref<Goods[]>, shelf?: () => Shelf) {
  const { $ajax } = useApp()
  const left = useLoad(() => stockNow($ajax, list.value, shelf?.(), QUIET), {
    on: 'call',
    done(now) {
      list.value = list.value.map((goods) => withStockLeft(goods, now.get(String(goods.goodsId))))
    },
  })
  useLostAnswers(left.reload)
  return left
}
