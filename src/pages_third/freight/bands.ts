/*
 * Carries a store freight template from the server's terms to a form of typed text and back, and
 * checks the form in between. `toStoreForm` fills the page, `checkStore` gives the first message
 * or undefined, and `toStoreTerms` makes what is saved. The check has to pass before the way back,
 * since an empty field would otherwise turn into 0.
 */
import type { FeeBand, StoreTerms } from '@/common/api/freight'
import { firstFault } from '@/common/method/checks'
import { testMoney, testSanwei } from '@/common/method/tests'
import { FEN, KILO, toScreen, toWire } from './amounts'

/** Kilometres or kilograms, and yuan, as they are typed. */
export type BandRow = Record<keyof FeeBand, string>

export interface StoreForm {
  name: string
  basePrice: string
  distance: BandRow[]
  weight: BandRow[]
}

/**
 * The key is also the name of the list in the form, by which `checkStore` finds the rows to check.
 */
export const BAND_KINDS = [
  { key: 'distance', title: '距离附加费', measure: '里程', unit: 'km', malformed: '请输入正确的里程数' },
  { key: 'weight', title: '重量附加费', measure: '重量', unit: 'kg', malformed: '请输入正确的重量' },
] as const

const toRows = (bands?: FeeBand[] | null) =>
  bands?.map(({ rangeMin, rangeMax, fee }) => ({
    rangeMin: toScreen(rangeMin, KILO),
    rangeMax: toScreen(rangeMax, KILO),
    fee: toScreen(fee, FEN),
  })) ?? []

const toBands = (rows: BandRow[]) =>
  rows.map(({ rangeMin, rangeMax, fee }) => ({
    rangeMin: toWire(rangeMin, KILO),
    rangeMax: toWire(rangeMax, KILO),
    fee: toWire(fee, FEN),
  }))

/** Without a template, a new one. */
export const toStoreForm = (template?: Partial<StoreTerms>): StoreForm => ({
  name: template?.name ?? '',
  basePrice: toScreen(template?.basePrice, FEN),
  distance: toRows(template?.distance),
  weight: toRows(template?.weight),
})

export const toStoreTerms = ({ name, basePrice, distance, weight }: StoreForm): StoreTerms => ({
  name,
  basePrice: toWire(basePrice, FEN),
  distance: toBands(distance),
  weight: toBands(weight),
})

function checkBands(rows: BandRow[], { title, measure, malformed }: (typeof BAND_KINDS)[number]) {
  // The first band has nothing to follow. The ends are compared as numbers, so "3.0" goes on from
  // "3".
  const follows = ({ rangeMin }: BandRow, at: number) =>
    !at || Number(rangeMin) === Number(rows[at - 1]?.rangeMax)
  // The order counts: empty and malformed fields are reported before the comparisons, which would
  // read an empty field as 0. The text "0" is truthy, so a band may start at zero. A list without
  // bands passes.
  return firstFault([
    [rows.every(({ rangeMin, rangeMax, fee }) => rangeMin && rangeMax && fee), `请完善${title}字段`],
    [rows.every(({ fee }) => testMoney(fee)), '请输入正确的金额'],
    [rows.every(({ rangeMin, rangeMax }) => testSanwei(rangeMin) && testSanwei(rangeMax)), malformed],
    [
      rows.every((row) => Number(row.rangeMin) < Number(row.rangeMax)),
      `最小${measure}不能大于等于最大${measure}`,
    ],
    [rows.every(follows), `请输入连贯数字的${measure}`],
  ])
}

/**
 * The name and the base fee come first, then the distance, then the weight.
 */
export const checkStore = (form: StoreForm) =>
  firstFault([
    [form.name, '请输入模板名称'],
    [form.basePrice, '请输入基础费用'],
    [testMoney(form.basePrice), '请输入正确的金额'],
  ]) ?? BAND_KINDS.map((kind) => checkBands(form[kind.key], kind)).find(Boolean)
