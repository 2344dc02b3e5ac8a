import { computed, reactive, shallowReactive } from 'vue'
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

export const piecesOf = ({ spec }: GoodsRecord) =>
  sum(spec ?? [], ({ n_available }) => Number(n_available) || 0)

/** Goods in the order in which they were ticked. A tick outlasts the list that it was made in. */
export function useGoodsChoice(listed: () => GoodsRecord[], takenIds: string[]) {
  const ticked = shallowReactive(new Map<string, GoodsRecord>())
  const isTaken = ({ goods_id }: GoodsRecord) => takenIds.includes(String(goods_id))
  const has = ({ goods_id }: GoodsRecord) => ticked.has(String(goods_id))

  function set(goods: GoodsRecord, isOn: boolean) {
    if (isOn && !isTaken(goods)) ticked.set(String(goods.goods_id), goods)
    else ticked.delete(String(goods.goods_id))
  }

  return reactive({
    isTaken,
    has,
    set,
    chosen: computed(() => [...ticked.values()]),
    /** Of the listed goods only. */
    all: computed({
      get: () => listed().length > 0 && listed().every((goods) => has(goods) || isTaken(goods)),
      set(isOn) {
        for (const goods of listed()) set(goods, isOn)
      },
    }),
  })
}
