import type { Id } from '@/common/api'
import type {
  FieldDataType,
  FieldOption,
  FormField,
  QueryCondition,
  QueryFieldsFilter,
} from '@/common/api/form'
import { isEmpty } from '@/common/method/form'
import type { Listing } from './cards'
import { isRange, listOf, type RelationCell } from './widgets'

/** A field to filter by, and what is entered for it. Its `type` is the field's widget type. */
export interface FilterRow extends Omit<FormField, 'value'>, FilterEntry {
  dataType?: FieldDataType
  formId: Id
}

export interface FilterEntry {
  /** A text, or a list: of options, region names, cells of related records or names of layers. */
  value?: unknown
  start?: string
  end?: string
}

const BETWEEN = 7
const CONTAINS = 11

/** A view filters only by fields that it also shows. */
export function toFilterRows({ formId, definition, view }: Listing): FilterRow[] {
  return (view.fieldsToShift ?? [])
    .filter((key) => view.fieldsToShow?.includes(key))
    .flatMap((key) => definition.fields?.find((field) => field.key === key) ?? [])
    .map((field) => ({ ...field, dataType: field.type, type: field.widgetType, formId, value: '' }))
}

export const takesSeveral = ({ type, multiply }: FilterRow) => type !== 'flowSelect' && !!multiply

export const chosenValues = ({ value }: FilterRow) => listOf<FieldOption>(value).map((option) => option.value)

const chosenIds = ({ value }: FilterRow) =>
  listOf<RelationCell>(value)
    .map(({ recordId }) => recordId)
    .join(',')

/** How a row is filled in: what it shows, and what it sends. */
interface FilterKind {
  text(row: FilterRow): string
  values(row: FilterRow): unknown
}

const asTyped = ({ value }: FilterRow) => String(value ?? '').trim()
const dashed = ({ value }: FilterRow) => listOf(value).join('-')

const KINDS = {
  options: {
    text: ({ value }) =>
      listOf<FieldOption>(value)
        .map(({ name }) => name)
        .join(', '),
    values: (row) => (takesSeveral(row) ? chosenValues(row) : chosenValues(row)[0]),
  },
  relation: {
    text: ({ value }) =>
      listOf<RelationCell>(value)
        .map((cell) => cell.value)
        .join(', '),
    values: chosenIds,
  },
  area: { text: dashed, values: ({ value }) => value },
  cascader: { text: dashed, values: ({ value }) => listOf(value).join(',') },
  time: { text: asTyped, values: asTyped },
  range: { text: asTyped, values: ({ start, end }) => start && end && `${start},${end}` },
  typed: { text: asTyped, values: asTyped },
} satisfies Record<string, FilterKind>

const TIME_TYPES = {
  time: 'time',
  timeRange: 'time',
  date: 'date',
  dateRange: 'date',
  datetime: 'datetime',
  dateTimeRange: 'datetime',
} as const

/** Which picker of times a row opens. */
export const timeTypeOf = ({ type }: FilterRow) =>
  Object.entries(TIME_TYPES).find(([known]) => known === type)?.[1]

const CHOSEN_KINDS = new Map<string | undefined, keyof typeof KINDS>([
  ['select', 'options'],
  ['check', 'options'],
  ['flowSelect', 'options'],
  ['relation', 'relation'],
  ['area', 'area'],
  ['cascader', 'cascader'],
])

export function filterKindOf(row: FilterRow): keyof typeof KINDS {
  if (isRange(row.type)) return 'range'
  return CHOSEN_KINDS.get(row.type) ?? (timeTypeOf(row) ? 'time' : 'typed')
}

export const filterText = (row: FilterRow) => KINDS[filterKindOf(row)].text(row)

/** The filter that the rows make, or what the user has to put right first. */
export function toQueryFilter(rows: FilterRow[]): QueryFieldsFilter | string {
  const half = rows.find(({ type, start, end }) => isRange(type) && !start !== !end)
  if (half) return `请选择-${half.name ?? ''}的-${half.start ? '结束时间' : '开始时间'}`
  const queryConditions = rows
    .map(
      (row): QueryCondition => ({
        fieldKey: row.key,
        dataType: row.dataType,
        filterType: isRange(row.type) ? BETWEEN : CONTAINS,
        values: KINDS[filterKindOf(row)].values(row),
      }),
    )
    .filter(({ values }) => !isEmpty(values))
  return queryConditions.length ? { spliceType: 1, queryConditions } : '请填入筛选条件'
}
