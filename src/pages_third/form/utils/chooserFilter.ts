/*
 * Decides which fields can be filtered by, and turns what was entered for them into a query.
 * `filterFieldsOf` gives the fields, `layerQueryOf` the query for the first level of a layered
 * one, and `toFilter` makes conditions of the filled entries.
 */
import type { AssociateConfig, ColumnSettings, QueryCondition, QueryFieldsFilter } from '@/common/api/form'
import { isGiven } from '@/common/method/record'
import { firstLayer, type LayerQuery } from './choosers'
import { isRange } from './widgets'

export type FilterField = ColumnSettings & { key: string }

/** What the user has entered for one field. An option is sent as its `value`. */
export interface ChooserEntry {
  text?: string
  value?: string | number
  start?: string
  end?: string
}

/** Beside the ranges, the types that the drawer has a way to enter. */
const ENTERED = ['text', 'number', 'cascader', 'select']
const BETWEEN = 7
const CONTAINS = 11

export function filterFieldsOf(config?: AssociateConfig | null): FilterField[] {
  const { fieldsToShift, fieldsToShow } = config ?? {}
  if (!fieldsToShift || !fieldsToShow) return []
  // Settings in `fieldsToShow` win over those of the same name in the entry. A field left without
  // a type is dropped.
  return fieldsToShift
    .map((entry) => ({ ...entry, ...fieldsToShow[entry.key] }))
    .filter(({ type = '' }) => isRange(type) || ENTERED.includes(type))
}

export function layerQueryOf(field: FilterField): LayerQuery {
  const { formSource, layerRelationId, formId, key } = field
  return formSource === 'SYSTEM'
    ? { ...firstLayer(field), layerRelationId, where: 'SYSTEM' }
    : { ...firstLayer(field), formId, field: key, where: 'CUSTOM' }
}

function toCondition({ key, dataType, type }: FilterField, entry: ChooserEntry): QueryCondition | [] {
  const { text, value, start, end } = entry
  // A range counts only with both ends, sent as `08:00,09:30`. Otherwise `value` goes before
  // `text`, and `??` keeps an option whose value is 0.
  const values = isRange(type) ? start && end && `${start},${end}` : (value ?? text)
  return isGiven(values)
    ? { fieldKey: key, dataType, filterType: isRange(type) ? BETWEEN : CONTAINS, values }
    : []
}

export function toFilter(lines: { field: FilterField; entry: ChooserEntry }[]): QueryFieldsFilter {
  return { spliceType: 1, queryConditions: lines.flatMap(({ field, entry }) => toCondition(field, entry)) }
}
