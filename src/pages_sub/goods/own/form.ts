import type {
  GoodsDraft,
  GoodsToUpdate,
  OwnGoodsForm,
  OwnGoodsPicture,
  SpecRow,
} from '@/common/api/shelf/own'
import { type Check, firstFault } from '@/common/method/checks'
import { isGiven, withChanges } from '@/common/method/record'
import { TEMPLATE_WAYS, templateCheck, waysOf, waysText } from './delivery'
import {
  emptyRow,
  listChecks,
  loadedRow,
  propertyOf,
  settledChecks,
  settleRows,
  stockAfter,
  withTypedRows,
} from './specRows'

export const MOST_TITLE_LETTERS = 60

export const FEATURES = [
  { value: 'practical', title: '实体商品（需物流）', label: '实体商品' },
  { value: 'virtual', title: '虚拟商品（无物流）', label: '虚拟商品' },
] as const

/** Of a goods as it was loaded; of nothing, the draft of a new one. */
export const draftOf = ({ headImage, detailImage, specList, ...goods }: GoodsToUpdate): GoodsDraft => ({
  goodsId: '',
  feature: 'practical',
  catId: '',
  ...goods,
  ...waysOf(goods),
  detailImage: [...(headImage ?? []), ...(detailImage ?? [])],
  specList: specList?.map(loadedRow) ?? [emptyRow()],
})

export const formOf = (draft: GoodsDraft, goodsName: string): OwnGoodsForm => ({
  goodsId: draft.goodsId ?? '',
  // One that was copied from two lines or cells wouldn't be found by what is seen of it.
  goodsName: goodsName.replace(/\s+/g, ' '),
  feature: draft.feature ?? 'practical',
  catId: draft.catId ?? '',
  detailImage: draft.detailImage ?? [],
  specList: draft.specList ?? [],
  specProperty: draft.specProperty ?? [],
  ...waysOf(draft),
})

const picturesOf = ({ detailImage }: OwnGoodsForm) => {
  const ofType = (type: OwnGoodsPicture['type']) => detailImage.filter((picture) => picture.type === type)
  return { head: ofType('HEAD'), detail: ofType('DETAIL') }
}

/** The goods as it is now, with what was entered in `mine` since `before`. */
export const withEntries = (now: OwnGoodsForm, mine: OwnGoodsForm, before: OwnGoodsForm): OwnGoodsForm => ({
  ...withChanges(now, mine, before),
  detailImage: Object.values(withChanges(picturesOf(now), picturesOf(mine), picturesOf(before))).flat(),
  specList: withTypedRows(now.specList, mine.specList, before.specList),
})

const hasWeight = ({ _weight }: SpecRow) => isGiven(_weight)

/** A virtual goods isn't delivered, whatever its form still holds. */
function deliveryChecks(form: OwnGoodsForm): Check[] {
  if (form.feature === 'virtual') return []
  const [express, store] = TEMPLATE_WAYS
  return [
    [waysText(form), '请设置配送方式'],
    templateCheck(form, express),
    [!form.logisticsExpress || form.specList.every(hasWeight), '请输入商品规格的重量信息'],
    templateCheck(form, store),
  ]
}

export function findFault(form: OwnGoodsForm): string | undefined {
  return firstFault([
    [form.goodsName, '请输入商品名称'],
    [form.goodsName.length <= MOST_TITLE_LETTERS, '商品名称限60个字'],
    [form.detailImage.some(({ type }) => type === 'HEAD'), '请上传商品图片'],
    [form.feature, '请选择商品类型'],
    [FEATURES.some(({ value }) => value === form.feature), '商品类型异常'],
    [isGiven(form.catId), '请选择商品分类'],
    ...listChecks(settleRows(form.specList), settledChecks),
    ...deliveryChecks(form),
  ])
}

/** Leaves the form as it is, so that a save that has failed can be sent again. */
export function bodyOf(form: OwnGoodsForm): OwnGoodsForm {
  const specList = settleRows(form.specList).map((row) => ({
    ...row,
    weight: row.weight || 0,
    stockList: row.stockList.map((stock) => ({
      ...stock,
      num: row.specId ? (stock._num ?? 0) : Number(stock.num),
      _num: stockAfter(stock),
    })),
  }))
  return { ...form, specList, specProperty: [propertyOf(specList, form.specProperty[0])] }
}
