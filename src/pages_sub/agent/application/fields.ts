import type { AgentAnswer, AgentField } from '@/common/api/agent'
import { serverDate } from '@/common/clock'
import { partsOf } from '@/common/method/instant'

export interface FilledField extends AgentField {
  value: string | number
  /** Of a province: the city and the area that are chosen with it. */
  _lian?: [FilledField, FilledField]
}

const isRegion = (field: FilledField | undefined, keyFlag: string): field is FilledField =>
  field?.format === 'region' && field.keyFlag === keyFlag

export function toRows(fields?: AgentField[] | null): FilledField[] {
  const rest = (fields ?? []).map((field): FilledField => ({ ...field, value: '' }))
  const rows: FilledField[] = []
  for (let field = rest.shift(); field; field = rest.shift()) {
    const [city, area] = rest
    rows.push(field)
    if (isRegion(field, 'province') && isRegion(city, 'city') && isRegion(area, 'area')) {
      field._lian = [city, area]
      rest.splice(0, 2)
    }
  }
  return rows
}

export const fieldsOf = (row: FilledField) => [row, ...(row._lian ?? [])]

/** A number is read only now: while it is typed, "1.0" must stay as it is. */
export const toAnswers = (rows: FilledField[]): AgentAnswer[] =>
  rows.flatMap(fieldsOf).map(({ fieldId, title, format, value }) => ({
    fieldId,
    name: title,
    value: format === 'number' ? numberOrText(String(value)) : value,
  }))

export const isBegun = (rows: FilledField[]) => toAnswers(rows).some(({ value }) => value !== '')

const VERBS: Record<string, string> = { region: '选择', radio: '选择', image: '上传' }

/** What to tell of the first needed row that is empty. */
export function findMissing(rows: FilledField[]): string | undefined {
  const row = rows.find(({ required, value }) => required && value === '')
  return row && `请${VERBS[row.format] ?? '输入'}${row.title}`
}

export const numberOrText = (text: string) => (/^-?\d+(\.\d+)?$/.test(text) ? Number(text) : text)

const DAY = '(0[1-9]|1[0-2])(0[1-9]|[12]\\d|3[01])'
const LONG_ID = new RegExp(`^\\d{6}((?:18|19|20)\\d\\d)${DAY}\\d\\d(\\d)[\\dXx]$`)
const SHORT_ID = new RegExp(`^\\d{6}(\\d\\d)${DAY}\\d\\d(\\d)$`)

/** Fills the rows of age and gender from an identity number, where they are still empty. */
export function handleIdCard(rows: FilledField[], idCard: string, now = serverDate()) {
  const [, year, month, day, order] = (LONG_ID.exec(idCard) ?? SHORT_ID.exec(idCard) ?? []).map(Number)
  if (year === undefined) return
  const today = partsOf(now)
  const isBirthdayAhead = (today.month - Number(month) || today.day - Number(day)) < 0
  const derived: Record<string, string | number> = {
    年龄: today.year - (year < 100 ? 1900 + year : year) - Number(isBirthdayAhead),
    性别: Number(order) % 2 ? '男' : '女',
  }
  for (const row of rows) if (row.value === '') row.value = derived[row.title] ?? ''
}
