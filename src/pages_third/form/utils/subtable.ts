import type { FieldData, FormDefinition, FormField, FormRecord, LayerPathItem } from '@/common/api/form'
import { md5 } from '@/common/md5'
import { isEmpty } from '@/common/method/form'
import { pathText } from './choosers'
import { settled } from './expressions'
import { formatNumber } from './format'
import { Layout } from './layout'
import { recordMark } from './recordMark'
import { recordTitle, valueText } from './relationTexts'
import { heldOptions } from './values'
import {
  cellsOf,
  type FormContext,
  getAllItem,
  hasField,
  listOf,
  type Widget,
  type WidgetMap,
} from './widgets'

const deepCopy = <T>(value: T): T => JSON.parse(JSON.stringify(value))

export const columnsOf = ({ customField }: Widget) =>
  (customField?.subTableConfigDto?.fields ?? []).filter(({ hidden }) => !hidden)

const plainText = (value: unknown, column: FormField) =>
  valueText(column.showThousandFlag ? formatNumber(value, { customField: column }) : value)

const CELL_TEXTS = new Map<FormField['type'], typeof plainText>([
  ['PHOTO', (value) => valueText(listOf(value)[0])],
  [
    'OPTION',
    (value, column) =>
      column.options
        ? heldOptions({ options: column.options }, value)
            .map(({ name }) => name)
            .join(',')
        : plainText(value, column),
  ],
  ['AREA', (value) => listOf(value).join(' ')],
  ['LAYER_RELATION', (value) => pathText(listOf<LayerPathItem>(value))],
  ['ASSOCIATION_FORM', (value) => listOf<FormRecord>(value).map(recordTitle).filter(Boolean).join(',')],
])

/** Of a column of pictures, the first one's address. */
export function cellText(row: FieldData, column: FormField): string {
  const value = row?.[column.key]
  return isEmpty(value) ? '' : (CELL_TEXTS.get(column.type) ?? plainText)(value, column)
}

/** What the editor of one field of a row is given. */
export interface RowField {
  item: Widget
  sources: WidgetMap
}

export interface RowDraft {
  widgets: Widget[]
  /** What the row's formulas read: these widgets and the hidden ones. */
  sources: WidgetMap
  context: FormContext
  /** The row that is edited; none for a new one. */
  row?: FieldData
}

const markOf = ({ customField }: Widget, row: FieldData) =>
  recordMark(customField?.subTableConfigDto ?? {}, row)

/** Where a row stands by now, if nobody has changed it. Others may look like it but for what is worked out in them. */
export function findRow(item: Widget, rows: FieldData[], row: FieldData): number {
  const [text, mark] = [JSON.stringify(row), markOf(item, row)]
  const exact = rows.findIndex((one) => JSON.stringify(one) === text)
  return exact >= 0 ? exact : rows.findIndex((one) => markOf(item, one) === mark)
}

/** The widgets in which a row is filled. They share nothing with the row, which stays until it is saved. */
export function draftRow(item: Widget, row?: FieldData): RowDraft {
  const definition: FormDefinition = deepCopy(item.customField?.subTableConfigDto ?? {})
  for (const field of definition.fields ?? []) {
    if (row && !isEmpty(row[field.key])) field.value = deepCopy(row[field.key]) as FormField['value']
  }
  const context: FormContext = { formId: item.formId ?? '', isEdit: !!row, whereFrom: 'subtable' }
  const rows = Layout.handleData(definition, context)
  const rowMark = row && md5(markOf(item, row))
  const widgets = cellsOf(rows.flat())
    .filter((widget) => hasField(widget) && !widget.customField.hidden)
    .map((widget) => ({ ...widget, subFormId: item.subFormId, rowMark }))
  return { widgets, sources: getAllItem([...rows, widgets]), context, row }
}

/** The row as it is to be kept. Rejects with the message of the first check that fails. */
export async function finishRow({ widgets, sources, context, row }: RowDraft): Promise<FieldData> {
  await settled(sources)
  const { obj, rules } = Layout.getObjRules([widgets], context)
  await Layout.validate(obj.fieldData, rules)
  return deepCopy({ ...row, ...obj.fieldData })
}
