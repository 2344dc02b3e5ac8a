import type {
  AssociateConfig,
  FormDefinition,
  FormField,
  FormRecord,
  RecordColumn,
  RecordSet,
} from '@/common/api/form'
import { dataFormat } from './format'
import { cellsOf, isRange, listOf, type RelationCell, type RelationRow, type Widget } from './widgets'

type Fields = FormField[] | null | undefined

/** Gives a cell or column the settings of its field and, with a layout, the type and text mode of its widget. */
export function relationData<Cell extends { key: string }>(
  cell: Cell,
  fields: Fields,
  layout?: FormDefinition['layout'],
): Cell & Pick<Widget, 'customField' | 'type' | 'text'> {
  const customField = fields?.find(({ key }) => key === cell.key)
  const widget = cellsOf(layout?.widgets).find(({ field }) => field === cell.key)
  return Object.assign(
    cell,
    customField && { customField },
    widget && { type: widget.type, text: widget.text },
  )
}

function shownColumns(set?: RecordSet | null, config?: AssociateConfig | null): RecordColumn[] {
  const all = set?.formTitle ?? []
  const named = Object.entries(config?.fieldsToShow ?? {}).flatMap(([key, settings]) => {
    const column = all.find((known) => known.key === key)
    return column ? [{ ...column, ...settings }] : []
  })
  const columns = named.length || !config?.fieldsToShow ? named : all
  const shown = columns.filter(({ type }) => !isRange(type) && type !== 'blank')
  // The cells carry their record: without one, saving would take it out of the relation.
  return shown.length ? shown : [{ key: set?.titleKey ?? '' }]
}

/** Each record of a set as the cells that a relation shows of it: without columns, its title. */
export function handleRelation(
  set: RecordSet | null | undefined,
  config: AssociateConfig | null | undefined,
  fields?: Fields,
): RelationRow[] {
  const columns = shownColumns(set, config)

  return (set?.formData ?? []).map((record) => {
    const row: RelationRow = []
    for (const column of columns) {
      const stored = record.fieldData?.[column.key]
      const cell: RelationCell = relationData(
        { ...column, ...record, value: stored, formData: record },
        fields,
      )
      cell.value = dataFormat(cell)
      if (cell.key !== set?.titleKey) row.push(cell)
      else row.unshift({ ...cell, titleKey: true, checked: false, titleKeyValue: cell.key })
    }
    return row
  })
}

/** A set of records as the value of a relation widget. */
export function handleRelationFix(
  set: RecordSet | null | undefined,
  widget: Widget,
  fields?: Fields,
): RelationRow[] | RelationCell[] | FormRecord[] {
  const rows = handleRelation(set, widget.customField?.associateConfig, fields)
  if (widget.showType === 'table') return rows
  const cells = rows.flatMap((row) => row.slice(0, 1))
  return widget.showType === 'selectJoint' ? cells.map((cell) => cell.formData) : cells
}

/** The records in a relation's value, whichever of its shapes that has. */
export function relatedRecords({ value }: Pick<Widget, 'value'>): FormRecord[] {
  return listOf<RelationRow | RelationCell | FormRecord | null>(value).flatMap((entry) => {
    const first = Array.isArray(entry) ? entry[0] : entry
    if (!first) return []
    return (first as Partial<RelationCell>).formData ?? first
  })
}

/** What an "otherTable" field shows of the first record that another field relates to. */
export function getItTableValue(field: FormField, relation?: Widget): { isPicture: boolean; text: string } {
  const key = field.otherTable?.associateField ?? ''
  const [first] = listOf(relation?.value)
  if (relation?.showType === 'table') {
    const cell = listOf<RelationCell>(first).find((known) => known.key === key)
    return { isPicture: cell?.type === 'image', text: String(cell?.value ?? '') }
  }
  const stored = relation?.showType === 'select' ? relatedRecords(relation)[0]?.fieldData?.[key] : ''
  return { isPicture: false, text: dataFormat({ value: stored }) }
}
