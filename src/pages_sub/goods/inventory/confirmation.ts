import { enteredPieces } from '@/areas/inventory/booking'
import { isTooMuch, mostOf } from '@/areas/inventory/stockNow'
import type { ShopGoods, ShopGoodsSpec } from '@/common/api/shelf'
import { isSameId } from '@/common/method/record'

/** Where the list of the shop's goods leaves the ticked ones in storage. A finished count removes them. */
export const HANDED_OVER = 'inventoryList'

export interface ConfirmMode {
  word: string
  title?: string
  /** Of a batch: 0 in, 1 out. */
  type?: 0 | 1
}

export interface ConfirmGoods extends ShopGoods {
  specs: (ShopGoodsSpec & { _num: number; _max?: number })[]
  _show: boolean
}

const BATCHES = new Map<string | undefined, ConfirmMode>([
  ['warehouse', { word: '入库', title: '批量入库', type: 0 }],
  ['out_stock', { word: '出库', title: '批量出库', type: 1 }],
])

export const modeOf = (action?: string): ConfirmMode => BATCHES.get(action) ?? { word: '盘点' }

export const toConfirmGoods = ({ type }: ConfirmMode, goods: ShopGoods): ConfirmGoods => ({
  ...goods,
  specs: (goods.specs ?? []).map((spec) => ({
    ...spec,
    _num: 0,
    _max: type ? mostOf(spec) : undefined,
  })),
  _show: true,
})

/** What was counted stays, beside the whole stock as it is `now`. A spec that was deleted goes. */
export const withStock = (goods: ConfirmGoods, now?: ShopGoods): ConfirmGoods => ({
  ...goods,
  specs: goods.specs.flatMap((spec) => {
    const today = now?.specs?.find(({ specId }) => isSameId(specId, spec.specId))
    if (!today) return now?.specs?.length ? [] : spec
    return { ...spec, totalStockNum: today.totalStockNum }
  }),
})

/** In a count a spec at 0 is counted too. */
export const countedOf = ({ type }: ConfirmMode, list: ConfirmGoods[]) =>
  list.filter(({ specs }) => specs.some(({ _num }) => (type === undefined ? _num >= 0 : _num > 0)))

/** Why the list can't be submitted. */
export function obstacleOf(mode: ConfirmMode, list: ConfirmGoods[]): string | undefined {
  const counted = countedOf(mode, list)
  if (mode.type === undefined)
    return counted.length < list.length ? '一个商品至少需要盘点一个规格' : undefined
  const specs = list.flatMap((goods) => goods.specs)
  if (!counted.some(enteredPieces)) return `请输入${mode.word}数量`
  if (specs.some(({ _num }) => _num < 0)) return `${mode.word}数量不能为负数`
  if (list.some(isTooMuch)) return '存在规格出库数量大于门店库存数量，请调整出货数量。'
}
