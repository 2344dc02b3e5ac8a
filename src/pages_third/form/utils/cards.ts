/*
 * Turns a set of records into the cards of a list. `toCards` picks the columns that the view
 * names, joins each with the record's value and the form's settings, drops ranges and hidden
 * fields, and has `toRow` give the rest a look and a text. The title's row is then lifted out of
 * the others. Nothing is kept between calls, and `buttons` is left for the caller to fill.
 */
import type { Id } from '@/common/api'
import type { FormDefinition, FormRecord, FormView, RecordColumn, RecordSet } from '@/common/api/form'
import type { CustomButton } from '@/common/api/form/buttons'
import { dataFormat } from './format'
import { recordMark } from './recordMark'
import { relationData } from './relations'
import { isRange, listOf } from './widgets'

/** One field of a card, ready to be drawn. */
interface CardRow {
  key: string
  name?: string
  look: 'text' | 'picture' | 'rich' | 'file'
  /** Of a picture, its address. */
  text: string
}

/** One record in a list. */
export interface RecordCard {
  formId: Id
  recordId: Id
  /** Its `recordMark`. */
  mark: string
  title?: { text: string; picture: string; summary: string }
  rows: CardRow[]
  /** None until they have come. */
  buttons?: CustomButton[] | null
}

/** A form as one of its views lists it. */
export interface Listing {
  formId: Id
  definition: FormDefinition
  view: FormView
}

const toCell = (column: RecordColumn, { fieldData }: FormRecord, { fields, layout }: FormDefinition) =>
  relationData({ ...column, value: fieldData?.[column.key] }, fields, layout)

function toRow(cell: ReturnType<typeof toCell>, { fields }: FormDefinition): CardRow {
  const { key, name, type, customField } = cell
  const text = dataFormat(cell)
  const row: CardRow = { key, name, look: 'text', text }
  if (type === 'image' || type === 'ocr') return { ...row, look: 'picture' }
  if (type === 'otherTable') {
    const source = fields?.find((field) => field.key === customField?.otherTable?.associateKey)
    // The value may be one address or a list: `a.png` and `['a.png', 'b.png']` both give `a.png`.
    if (source?.type === 'PHOTO')
      return { ...row, look: 'picture', text: String([cell.value].flat()[0] ?? '') }
    return source ? row : { ...row, text: '' }
  }
  // A 0 has the text `0` and becomes `0元`, while an empty text stays empty instead of showing a
  // bare unit.
  if (type === 'number') return { ...row, text: text && text + (customField?.unit ?? '') }
  if (cell.text === 'rich') return { ...row, look: 'rich' }
  return type === 'attachments' ? { ...row, look: 'file' } : row
}

export function toCards(
  { formTitle, formData, titleKey }: RecordSet,
  { formId, definition, view }: Listing,
): RecordCard[] {
  const { imageKey = '', summaryKey = '' } = view
  const columnOf = (key: string) => formTitle?.find((column) => column.key === key)
  // The view's order counts, not that of `formTitle`, and a key without a column is left out.
  const columns = (view.fieldsToShow ?? []).flatMap((key) => columnOf(key) ?? [])

  return (formData ?? []).map((record) => {
    const rows = columns
      .map((column) => toCell(column, record, definition))
      .filter(({ type, customField }) => !isRange(type) && !customField?.hidden)
      .map((cell) => toRow(cell, definition))
    // Sought among the filtered rows, so a hidden title field leaves the card without a title, and
    // with it without picture and summary.
    const titleRow = rows.find(({ key }) => key === titleKey)
    const title = titleRow && {
      text: titleRow.text,
      picture: String(listOf(record.fieldData?.[imageKey])[0] ?? ''),
      summary: dataFormat(toCell(columnOf(summaryKey) ?? { key: summaryKey }, record, definition)),
    }
    // The mark is made from the record's full field data, not from the rows that are shown.
    return {
      formId: record.formId ?? formId,
      recordId: record.recordId,
      mark: recordMark(definition, record.fieldData ?? {}),
      title,
      rows: rows.filter((row) => row !== titleRow),
    }
  })
}
