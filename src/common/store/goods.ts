import { defineStore, type Pinia } from 'pinia'
import { ref, watch } from 'vue'
import { platform } from '@/platform'
import type { GoodsDraft } from '../api/shelf/own'
import type { GoodsStore } from './types'

const MEMBERS = [
  'goodsId',
  'feature',
  'catId',
  'specList',
  'specProperty',
  'logisticsExpress',
  'expressTplId',
  'logisticsStore',
  'shopTplId',
  'logisticsSelfTake',
  'catName',
  'expressTpl',
  'shopTpl',
  'headImage',
  'detailImage',
] as const satisfies (keyof GoodsDraft)[]

const createDraft = (): GoodsDraft => ({
  goodsId: '',
  catId: '',
  catName: '',
  detailImage: [],
  logisticsExpress: 0,
  expressTplId: '',
  expressTpl: '',
  logisticsStore: 0,
  shopTplId: '',
  shopTpl: '',
  logisticsSelfTake: 0,
})

/** Copies records through and through, but shares lists with the form that they come from. */
function copyRecords(value: unknown): unknown {
  if (Object.prototype.toString.call(value) !== '[object Object]') return value
  return Object.fromEntries(Object.entries(value as object).map(([key, held]) => [key, copyRecords(held)]))
}

function pickMembers(record: GoodsDraft): GoodsDraft {
  const known = MEMBERS.filter((key) => Object.hasOwn(record, key))
  return Object.fromEntries(known.map((key) => [key, copyRecords(record[key])]))
}

/** The draft of a goods, which the pages of its form hand to one another. */
export function createGoodsStore(pinia: Pinia): GoodsStore {
  return defineStore('goods', () => {
    // A phone may drop the form and the page that fills in a part of it.
    const createGoods = ref<GoodsDraft>(platform.windowStorage.get('createGoods') ?? {})
    const keep = (draft: GoodsDraft) =>
      Object.keys(draft).length
        ? platform.windowStorage.set('createGoods', draft)
        : platform.windowStorage.remove('createGoods')
    watch(createGoods, keep, { flush: 'sync' })
    return {
      createGoods,
      setGoods(goods?: GoodsDraft | null) {
        createGoods.value = pickMembers(goods ?? createDraft())
      },
      setCombinedGoods(change?: Partial<GoodsDraft>) {
        createGoods.value = { ...createGoods.value, ...pickMembers(change ?? {}) }
      },
    }
  })(pinia)
}
