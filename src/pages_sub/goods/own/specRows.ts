import type { OwnSpecProperty, SpecRow, SpecStock } from '@/common/api/shelf/own'
import { getAmp, getNarrow, getYuan } from '@/common/filters/money'
import type { Check } from '@/common/method/checks'
import { isGiven, isSameForm, isSameId, withChanges } from '@/common/method/record'
import { testMoney, testNumber, testSanwei } from '@/common/method/tests'

export const MOST_NAME_LETTERS = 30

/** A text that is no decimal number gives NaN, which passes no check. */
const scaled = (text: string | undefined, factor: number) =>
  /^(-?(\d+\.?\d*|\.\d+))?$/.test(text ?? '') ? Number(getAmp(text, factor)) : Number.NaN
export const hundredfold = (text?: string) => scaled(text, 100)
export const yuanText = (fen: SpecRow['profitValue']) => (fen === '' ? '' : getYuan(fen))

export const emptyRow = (): SpecRow => ({
  specName: '',
  price: '',
  _price: '',
  weight: '',
  profitType: 0,
  profitValue: '',
  imageList: [],
  propertyTagList: [],
  stockList: [{ stockType: 'local', num: '' }],
})

export const copyRow = (row: SpecRow): SpecRow => ({
  ...row,
  _price: row._price ?? yuanText(row.price),
  imageList: (row.imageList ?? []).map((picture) => ({ ...picture })),
  stockList: (row.stockList ?? []).map((stock) => ({ ...stock })),
})

export const loadedRow = (row: SpecRow): SpecRow => ({
  ...copyRow(row),
  _price: getYuan(row.price),
  _weight: getNarrow(row.weight, { times: 1000, mLen: 3 }),
  stockList: (row.stockList ?? []).map((stock) => ({ ...stock, _num: 0 })),
})

export const stockAfter = ({ num, _num = 0 }: SpecStock) => Number(num) + _num

const findIn = (rows: SpecRow[], { specId }: SpecRow) => rows.find((row) => isSameId(row.specId, specId))

/**
 * The rows as typed, with the stock that the server holds. What it has saved since `before` is no new spec, unlike one
 * that has taken the name of an older one.
 */
export function withHeldStock(rows: SpecRow[], held: SpecRow[], before: SpecRow[]): SpecRow[] {
  const added = held.filter((row) => !findIn(before, row))
  return rows.map((row) => {
    const saved = row.specId ? findIn(held, row) : added.find(({ specName }) => specName === row.specName)
    return saved ? { ...row, specId: saved.specId, stockList: loadedRow(saved).stockList } : row
  })
}

/** The specs as they are now, with what was typed in `mine`, added to it and taken out of it since `before`. */
export function withTypedRows(now: SpecRow[], mine: SpecRow[], before: SpecRow[]): SpecRow[] {
  if (isSameForm(mine, before)) return now
  const rows = mine.flatMap((row) => {
    if (!row.specId) return row
    const held = findIn(now, row)
    if (!held) return []
    const pending = (stock: SpecStock, at: number) => ({ ...stock, _num: row.stockList[at]?._num ?? 0 })
    return {
      ...withChanges(held, row, findIn(before, row) ?? {}),
      stockList: held.stockList.map(pending),
    }
  })
  // A new one that was sent without an answer may be saved, and was renamed or taken out since.
  const isSent = ({ specName }: SpecRow) => before.some((row) => !row.specId && row.specName === specName)
  const added = now.filter((row) => !findIn(mine, row) && !findIn(before, row) && !isSent(row))
  return [...rows, ...added]
}

const tagAt = (index: number) => `1.${index + 1}`

/** The rows with what is typed in them as fen and grams, and each with the tag of its position. */
export const settleRows = (rows: SpecRow[]): SpecRow[] =>
  rows.map((row, index) => ({
    ...row,
    price: row._price ? hundredfold(row._price) : '',
    weight: row._weight ? scaled(row._weight, 1000) : '',
    propertyTagList: [tagAt(index)],
  }))

export const propertyOf = (rows: SpecRow[], named?: OwnSpecProperty): OwnSpecProperty => ({
  name: named?.name ?? '规格',
  tag: named?.tag ?? '1',
  options: rows.map(({ specName }, index) => ({ option: specName, tag: tagAt(index) })),
})

function rowChecks(row: SpecRow, isPrice: boolean, isWeight: boolean): Check[] {
  const [stock = { stockType: 'local', num: '' }] = row.stockList
  return [
    [row.specName, '请输入规格名称'],
    [row.specName?.length <= MOST_NAME_LETTERS, '规格名称最多30个字'],
    [row._price && !(Number(row._price) < 0), '请输入价格'],
    [isPrice, '价格不正确'],
    [row.specId || isGiven(stock.num), '请输入库存'],
    [!(stockAfter(stock) < 0), '库存数量不允许为负数'],
    [testNumber(stockAfter(stock)), '库存不正确'],
    [isWeight, '重量限制3位小数'],
  ]
}

/** The spec page judges the texts as they are typed. */
export const typedChecks = (row: SpecRow) =>
  rowChecks(row, testMoney(row._price), !row._weight || testSanwei(row._weight))

/** The form judges the fen and grams that it is about to send. */
export const settledChecks = (row: SpecRow) =>
  rowChecks(row, /^\d{1,10}$/.test(String(row.price)), !isGiven(row.weight) || testSanwei(row.weight))

export const listChecks = <Row>(rows: Row[], checksOf: (row: Row) => Check[]): Check[] => [
  [rows.length, '请添加规格'],
  ...rows.flatMap(checksOf),
]
