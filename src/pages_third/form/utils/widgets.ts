import type { Id } from '@/common/api'
import type {
  ColumnSettings,
  ExpressionConfig,
  FieldOption,
  FormField,
  FormRecord,
  FormWidget,
  LinkageCondition,
  RecordColumn,
  RuleItem,
} from '@/common/api/form'
import type { WriteField } from '@/common/api/form/buttons'
import { isGiven } from '@/common/method/record'

/** Who runs the form logic. Empty: the form page, opened to add or edit. */
export type WhereFrom =
  '' | 'relation' | 'cusBtnOneTwo' | 'cusBtnTwoOne' | 'detail' | 'subtable' | 'btn_dialog'

export interface FormContext {
  formId: Id
  recordId?: Id
  /** false starts from the defaults; true or unset, from the record's values. */
  isEdit?: boolean
  whereFrom: WhereFrom
  /** In the mode "cusBtnTwoOne": the only fields that show. */
  showFields?: WriteField[]
}

/** An element of the layout, with what the merge has set on it if it has a field. */
export interface Widget extends FormWidget {
  widgets?: Widget[] | null
  customField?: FormField
  /** Its shape depends on the type. Read a list with `listOf`. */
  value?: unknown
  /** What it held before the user has changed it: its first value, or the last result of its formula. */
  given?: unknown
  formId?: Id
  recordId?: Id
  isEdit?: boolean
  hidden?: boolean
  editable?: boolean
  /** Has no place in a new record. */
  hiddenOnAdding?: boolean
  rules?: LinkageEntry[]
  /** 0: label and control share a line. */
  layout?: 0 | 1
  unit?: string
  options?: FieldOption[]
  multiply?: boolean
  /** The count of pictures. */
  min?: number
  max?: number
  subFormId?: Id
  /** Tells the row of a sub-table that it edits from the others. */
  rowMark?: string
}

export type FieldWidget = Widget & { field: string; customField: FormField; formId: Id }

/** Each row is one group, or a run of widgets outside any group. */
export type LayoutRows = Widget[][]

/** A form's widgets by field key. */
export type WidgetMap = Record<string, Widget | undefined>

/** One item of a rule as the widget has it on which it acts. */
export interface LinkageEntry {
  type: RuleItem['type']
  filters: LinkageCondition[]
  expressionConfig?: ExpressionConfig | null
}

/** One field of one related record. */
export interface RelationCell extends RecordColumn, Omit<ColumnSettings, 'formId'>, FormRecord {
  /** As it is shown. */
  value: unknown
  formData: FormRecord
  customField?: FormField
  text?: FormWidget['text']
  /** It is the record's title. */
  titleKey?: boolean
  checked?: boolean
}

/** The cells of one related record, its title first. */
export type RelationRow = RelationCell[]

/** The form whose field a widget shows: in a sub-table's row, the sub form. */
export const owningFormId = (widget: FieldWidget) => widget.subFormId || widget.formId

/** Tells a field from all others that its page may show, such as those of a sub-table's row. */
export const nameOf = (widget: FieldWidget) =>
  [owningFormId(widget), widget.recordId, widget.rowMark, widget.field].join('/')

/** A value that should be a list; anything else is an empty one. */
export const listOf = <T = unknown>(value: unknown): T[] => (Array.isArray(value) ? value : [])

export const hasField = (widget?: Widget): widget is FieldWidget => !!widget?.customField

export const isRange = (type?: string) => ['dateRange', 'dateTimeRange', 'timeRange'].includes(type ?? '')

export const isRelation = ({ type }: Widget) => type === 'relation' || type === 'autoRelation'

/** A field's bound on a length or a count, where its limits apply and name one. */
export function boundOf({ restrains }: FormField, end: 'min' | 'max'): number | undefined {
  const bound = restrains?.[end]
  return restrains?.limit && isGiven(bound) && Number(bound) >= 0 ? Number(bound) : undefined
}

/** The widgets themselves, out of their groups and lines, in the order of the layout. */
export function cellsOf<W extends { widgets?: W[] | null }>(elements?: W[] | null): W[] {
  return (elements ?? []).flatMap((element) => (element.widgets ? cellsOf(element.widgets) : [element]))
}

/** Of two widgets with one key, the last counts. */
export function getAllItem(rows: LayoutRows): WidgetMap {
  const allItem: WidgetMap = Object.create(null)
  for (const widget of cellsOf(rows.flat())) if (widget.field) allItem[widget.field] = widget
  return allItem
}
