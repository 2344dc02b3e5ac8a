import type { FieldData, FormField } from '@/common/api/form'
import { dataFormat } from './format'
import { relatedRecords } from './relations'
import { getSummary, summaryValue } from './summary'
import { type FieldWidget, listOf, type Widget, type WidgetMap } from './widgets'

/** The rows that a summary field sums up; undefined where its source isn't on the form. */
function sourceRows({ summaryConfig }: FormField, allItem: WidgetMap): FieldData[] | undefined {
  const source = allItem[summaryConfig?.fieldKey ?? '']
  if (!source?.customField) return
  const { type } = source.customField
  if (type === 'SUB_TABLE') return rowsNow(source)
  return type === 'ASSOCIATION_FORM' ? relatedRecords(source).map(({ fieldData }) => fieldData ?? {}) : []
}

/**
 * What a field holds now. A related record's field and a summary are only shown: they hold what came with the
 * record, and the server works them out anew when that is saved. Formulas and rules can't wait for it.
 */
export function valueNow({ customField, value }: Widget, allItem: WidgetMap): unknown {
  const { otherTable, summaryConfig, subTableConfigDto } = customField ?? {}
  if (otherTable?.associateField) {
    const relation = allItem[otherTable.associateKey ?? '']
    return relation ? (relatedRecords(relation)[0]?.fieldData?.[otherTable.associateField] ?? '') : value
  }
  const rows = customField && summaryConfig && sourceRows(customField, allItem)
  if (rows) return summaryValue(rows, customField)
  return subTableConfigDto ? rowsNow({ customField, value }) : value
}

/** A sub-table's rows, each with what follows from its other cells. */
export function rowsNow({ customField, value }: Widget): FieldData[] {
  const rows = listOf<FieldData>(value)
  const fields = customField?.subTableConfigDto?.fields ?? []
  const following = fields.filter(({ otherTable, summaryConfig }) => otherTable || summaryConfig)
  if (!following.length) return rows
  return rows.map((row) => {
    const cells: WidgetMap = Object.fromEntries(
      fields.map((field) => [field.key, { customField: field, value: row[field.key] }]),
    )
    return {
      ...row,
      ...Object.fromEntries(following.map(({ key }) => [key, valueNow(cells[key] ?? {}, cells)])),
    }
  })
}

export function widgetNow(widget: Widget, allItem: WidgetMap): Widget {
  const value = valueNow(widget, allItem)
  return value === widget.value ? widget : { ...widget, value }
}

/** What a summary widget shows. Where its source isn't at hand, that is the value which came with the record. */
export function summaryOf(widget: FieldWidget, allItem: WidgetMap): string {
  if (!widget.customField.summaryConfig) return ''
  const rows = sourceRows(widget.customField, allItem)
  return rows ? getSummary(rows, widget.customField) : dataFormat(widget) || '-'
}
