import type { ExtendField } from '@/common/api/common'
import type { ExtendFieldValue } from '@/common/api/customer'
import { type ValidationRule, validate } from '@/common/method'

/** A line of the form. */
export interface Line {
  field: ExtendField
  /** What it is sent as: the field itself, or province, city and county. */
  parts: ExtendField[]
  label: string
  /** The names of a region are joined by blanks. */
  value: string
}

const TESTS: Record<string, ValidationRule> = {
  phone: { regexp: 'testPhone', msg: '手机格式不正确' },
  email: { regexp: 'testEmail', msg: '邮箱格式不正确' },
}

export const isChosen = ({ frontType = '' }: ExtendField) => ['option', 'date', 'region'].includes(frontType)

const isRegion = (three: ExtendField[]) =>
  three[0]?.frontType === 'region' &&
  three.map(({ fieldName }) => fieldName).join() === 'province,city,county'

/** The lines by their group's title, in the order in which the groups first occur. */
export function toGroups(fields: ExtendField[]): Map<string, Line[]> {
  const groups = new Map<string, Line[]>()
  const left = [...fields]
  for (let field = left[0]; field; field = left[0]) {
    const parts = left.splice(0, isRegion(left.slice(0, 3)) ? 3 : 1)
    const label = parts.map(({ frontFieldName }) => frontFieldName).join('')
    const title = field.category ?? ''
    groups.set(title, [...(groups.get(title) ?? []), { field, parts, label, value: '' }])
  }
  return groups
}

export function valuesOf({ parts, value }: Line): ExtendFieldValue[] {
  const values = parts.length > 1 ? value.split(' ') : [value]
  return parts.map(({ frontFieldName = '', fieldName }, at) => ({
    frontFieldName,
    fieldName,
    fieldValue: values[at] ?? '',
  }))
}

/** Rejects with the message of the first mistake. */
export async function checkLines(lines: Line[]) {
  for (const line of lines) {
    const { field, label } = line
    const needed = { required: !!field.required, msg: `${isChosen(field) ? '请选择' : '请输入'}${label}` }
    const rules = [needed, TESTS[field.frontType ?? ''] ?? {}]
    for (const part of valuesOf(line)) await validate(part, { fieldValue: rules })
  }
}
