/*
 * Checks how a choice of goods behaves while the list on view changes under it, using a
 * `shallowRef` as that list.
 */
import { expect, test } from 'vitest'
import { shallowRef } from 'vue'
import type { GoodsRecord } from '@/common/api/goods'
import { useGoodsChoice } from './goods'

const goods = (goods_id: number) => ({ goods_id }) as GoodsRecord

test('"全选" skips what is taken, and leaves what was chosen in another list', () => {
  const listed = shallowRef([9].map(goods))
  const choice = useGoodsChoice(() => listed.value, ['2'])
  const chosen = () => choice.chosen.map(({ goods_id }) => goods_id)
  choice.all = true
  listed.value = [1, 2, 3].map(goods)
  choice.set(goods(3), true)
  expect(choice.all).toBe(false)
  choice.all = true
  // Goods 2 is taken, so 1 and 3 are enough for "all"; 3 stands before 1 because it was chosen by
  // hand earlier.
  expect([choice.all, chosen()]).toEqual([true, [9, 3, 1]])
  choice.all = false
  expect(chosen()).toEqual([9])
})
