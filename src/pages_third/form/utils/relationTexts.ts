import type { FormRecord, FormWidget } from '@/common/api/form'
import { dataFormat } from './format'
import { relatedRecords } from './relations'
import { listOf, type RelationCell, type Widget } from './widgets'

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

/** Each related record in words. Those of a sub-table's saved row have only their title. */
export function relationTexts(widget: Widget, isInSubtable = false): unknown[] {
  if (widget.showType === 'selectJoint')
    return relatedRecords(widget).map((record) => jointText(widget, record))
  return listOf<RelationCell>(widget.value).map((cell) =>
    isInSubtable ? recordTitle(cell) : (cell?.value ?? recordTitle(cell)),
  )
}
