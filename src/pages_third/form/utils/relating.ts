import type { FormRecord, FormWidget } from '@/common/api/form'
import { isEmpty } from '@/common/method/form'
import { dataFormat } from './format'
import { relatedRecords } from './relations'
import { submitValue } from './values'
import { type FieldWidget, listOf, type RelationCell, type Widget, type WidgetMap } from './widgets'

/** A listed value in words, where its column's type isn't known. */
export const valueText = (value: unknown) => dataFormat({ value })

/** A record's line, put together from texts and its own values. */
export function jointText({ selectJoint }: FormWidget, { fieldData }: FormRecord): string {
  return (selectJoint?.jointContent ?? [])
    .map(({ type, value = '' }) => valueText(type === 1 ? value : fieldData?.[value]))
    .join('')
}

/** Of a record in a sub-table's row. */
export const recordTitle = (record?: FormRecord) => valueText(record?.fieldData?.[record.titleKeyValue ?? ''])

/** The related records on one line. */
export function showRelation(widget: Widget, isInSubtable = false): string {
  if (widget.showType === 'selectJoint')
    return relatedRecords(widget)
      .map((record) => jointText(widget, record))
      .join(', ')
  return listOf<RelationCell>(widget.value)
    .map((cell) => (isInSubtable ? recordTitle(cell) : cell?.value))
    .join(', ')
}

const passedRecords = (widget: Widget) =>
  widget.showType === 'selectJoint' ? [] : relatedRecords(widget).map(({ fieldData }) => fieldData)

/** Gathers the values of the fields that must be filled first; `name` is that of the first empty one. */
export function isAllowTrigger({ customField }: FieldWidget, allItem: WidgetMap) {
  const { relateRequest, relateFields } = customField.associateConfig ?? {}
  const preData: Record<string, unknown> = {}
  for (const { key, type } of (relateRequest && relateFields) || []) {
    const needed = allItem[key]
    if (!needed) break
    if (isEmpty(needed.value)) return { allow: false, preData, name: needed.customField?.name ?? '' }
    preData[key] = type === 1 ? passedRecords(needed) : submitValue(needed)
  }
  return { allow: true, preData }
}

/** The form whose field a widget shows: in a sub-table's row, the sub form. */
export const owningFormId = (widget: FieldWidget) => widget.subFormId || widget.formId
