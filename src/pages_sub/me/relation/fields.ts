import type { Customer, CustomerField, SavedField } from '@/common/api/customer'
import { isEmpty, testEmail, testNumber } from '@/common/method'
import { mobileOf } from '@/common/method/text'

/** 1: "基本信息"; 2: "其它信息". */
export type Block = 1 | 2

export interface Field extends CustomerField {
  /** Of the folded region: the rows that it stands for, in the order of its three names. */
  parts?: (CustomerField | undefined)[]
  /** While it is edited: how it read when it came. Null: it was sent with a change. */
  before?: string | null
}

const REGION_TITLES = ['省', '市', '区']
const CHARACTER_WIDTH = 28

/** Puts one row in place of the region's three. */
export function foldRegion(rows: CustomerField[]): Field[] {
  const regions = rows.filter(({ format }) => format === 'region')
  const parts = REGION_TITLES.map((title) => regions.find((row) => row.title === title))
  if (!parts.some(Boolean)) return rows
  const value = parts.map((part) => String(part?.value ?? ''))
  return rows.flatMap((row) => {
    if (row === regions[0]) return [{ ...row, title: '省市区', value, parts }]
    return regions.includes(row) ? [] : [row]
  })
}

export const fieldsIn = (customer: Customer, block: Block): Field[] =>
  block === 1 ? (customer.base_field_list ?? []) : foldRegion(customer.other_field_list ?? [])

const joined = ({ value }: Field, between: string) => [value ?? ''].flat().join(between)

export const textOf = (row: Field) => joined(row, row.format === 'region' ? '' : ' ')

export const isRequired = ({ required }: Field) => Number(required) === 1

export const labelWidth = (rows: Field[], least = 0) =>
  CHARACTER_WIDTH * Math.max(least, ...rows.map(({ title }) => title?.length ?? 0))

/** The server may hide digits of a phone, which only it could put back. */
const isMasked = (row: Field) => row.keyFlag === 'phone' && textOf(row).includes('*')

const CHECKS = {
  1: { keyFlag: 'email', test: testEmail, msg: '邮箱地址格式不正确' },
  2: { keyFlag: 'age', test: testNumber, msg: '年龄请输入数字' },
}

/** Beside a masked phone, only required rows are checked. */
export function mistakeIn(rows: Field[], block: Block): string | undefined {
  const required = rows.filter(isRequired)
  if (required.some((row) => isEmpty(textOf(row)))) return '请填写所有必填项！'
  if (rows.some((row) => isMasked(row) && textOf(row) !== row.before)) return '手机格式不正确'
  const { keyFlag, test, msg } = CHECKS[block]
  return required.some((row) => row.keyFlag === keyFlag && !test(textOf(row))) ? msg : undefined
}

export function toSaved(row: Field): SavedField[] {
  const { title, value, keyFlag, operationDimension, parts } = row
  if (isMasked(row)) return []
  if (!parts) {
    const text = joined(row, ' ')
    const entered = (keyFlag === 'phone' && mobileOf(text)) || text
    return [{ title, value: typeof value === 'number' ? value : entered, keyFlag, operationDimension }]
  }
  const names = [value].flat()
  return parts.flatMap((part, at) =>
    part ? [{ title: part.title, value: names[at] ?? '', keyFlag: part.keyFlag, operationDimension }] : [],
  )
}
