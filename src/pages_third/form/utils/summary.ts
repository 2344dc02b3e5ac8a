/*
 * Reduces one field of many rows to a single figure. Rows are filtered by the field's conditions,
 * their values that aren't empty are collected, and the reducer for the summary type is applied.
 * The result leaves either as display text or as a value to calculate with, and both ways share
 * the same reduction.
 */
import type { FieldData, FormField, QueryFieldsFilter } from '@/common/api/form'
import { isEmpty } from '@/common/method/form'
import { sum } from '@/common/method/number'
import { dateFtt, formatNumber, withUnit } from './format'
import { listOf } from './widgets'

const text = (value: unknown) => String(value ?? '')
/**
 * A missing end gives NaN, which fails each comparison: filter 7 then passes no row, while 8 still
 * goes by the other end.
 */
const bound = (range: unknown, end: 0 | 1) => Number(listOf(range)[end])

/** By `filterType`: whether a row's value passes. */
const FILTERS: Record<number, (value: unknown, wanted: unknown) => boolean> = {
  // Compared as texts, so 1 equals '1' and null equals an empty text.
  1: (value, wanted) => text(value) === text(wanted),
  2: (value, wanted) => text(value) !== text(wanted),
  3: (value, wanted) => Number(value) > Number(wanted),
  4: (value, wanted) => Number(value) < Number(wanted),
  5: (value, wanted) => Number(value) >= Number(wanted),
  6: (value, wanted) => Number(value) <= Number(wanted),
  7: (value, range) => Number(value) >= bound(range, 0) && Number(value) <= bound(range, 1),
  8: (value, range) => Number(value) < bound(range, 0) || Number(value) > bound(range, 1),
  9: (value) => isEmpty(value),
  10: (value) => !isEmpty(value),
  11: (value, wanted) => text(value).includes(text(wanted)),
  12: (value, wanted) => !text(value).includes(text(wanted)),
  13: (value, wanted) => text(value).startsWith(text(wanted)),
  14: (value, wanted) => text(value).endsWith(text(wanted)),
}

function counts(row: FieldData, filter?: QueryFieldsFilter | null): boolean {
  // An unknown filter type fails its condition instead of being ignored.
  const results = (filter?.queryConditions ?? []).map(
    ({ fieldKey, filterType, values }) => FILTERS[filterType]?.(row[fieldKey], values) ?? false,
  )
  // Without conditions each row counts: `every` is true of an empty list, where `some` would drop
  // all rows.
  return filter?.spliceType === 1 || !results.length ? results.every(Boolean) : results.some(Boolean)
}

/** Without the binary dust of 0.1 + 0.2. */
const tidy = (value: number) => Number(value.toPrecision(12))
const total = (values: unknown[]) => tidy(sum(values, Number))

/** A typed number is a text, and still 10 is more than 9. */
function inOrder(values: unknown[]): unknown[] {
  // A single value that isn't a number makes the whole list sort as texts, which is how dates are
  // ordered.
  if (values.every((value) => Number.isFinite(Number(value))))
    return values.toSorted((one, other) => Number(one) - Number(other))
  return values.map(text).sort()
}
const smallest = (values: unknown[]) => inOrder(values)[0]
const largest = (values: unknown[]) => inOrder(values).at(-1)

/** By `summaryType`. */
const SUMMARIES: Record<number, (values: unknown[]) => unknown> = {
  1: total,
  // The divisor includes values that aren't numbers: 1, 2 and 'x' average 3 / 3 = 1.
  2: (values) => tidy(total(values) / values.length),
  3: largest,
  4: smallest,
  5: (values) => values.length,
  6: smallest,
  7: largest,
}
const OF_DATES = [6, 7]

/** Undefined where there is nothing to sum up. */
function summarise(rows: FieldData[], { summaryConfig }: FormField): unknown {
  const { queryFieldsFilter, relationFieldKey = '', summaryType = 0 } = summaryConfig ?? {}
  const values = rows
    .filter((row) => counts(row, queryFieldsFilter))
    .map((row) => row[relationFieldKey])
    .filter((value) => !isEmpty(value))
  // Stopping at an empty list keeps the average from dividing by zero, and makes a count of
  // nothing undefined, not 0.
  return values.length ? SUMMARIES[summaryType]?.(values) : undefined
}

/** The text of a summary field over the given rows. */
export function getSummary(rows: FieldData[], field: FormField): string {
  const { summaryType = 0, dateFormat } = field.summaryConfig ?? {}
  const result = summarise(rows, field)
  // A sum of 0 isn't empty and is shown with its unit.
  if (isEmpty(result)) return '-'
  const shown = text(formatNumber(result, { customField: field }))
  const isDate = dateFormat && OF_DATES.includes(summaryType)
  return withUnit(isDate ? dateFtt(dateFormat, shown) : shown, field.summaryConfig)
}

/** The same to count with: a number as it is shown, but without its unit and separators. */
export function summaryValue(rows: FieldData[], field: FormField): unknown {
  const result = summarise(rows, field) ?? ''
  // Largest and smallest return a row's own value, so a typed '10' stays a text here.
  if (typeof result !== 'number') return result
  // Separators must be off, as `Number('1,234.50')` is NaN. Rounding stays: 1002.6 with a scale of
  // 0 counts as 1003.
  return Number(formatNumber(result, { customField: { ...field, showThousandFlag: false } }))
}
