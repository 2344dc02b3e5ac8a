import type { FieldOption, LayerPathItem, RecordSet } from '@/common/api/form'
import { isEmpty } from '@/common/method/form'
import { isSameForm, isSameId } from '@/common/method/record'
import { dataFormat, exactNumber, isPlain } from './format'
import { handleRelationFix, relatedRecords } from './relations'
import { relationTexts } from './relationTexts'
import {
  isRelation,
  listOf,
  type RelationCell,
  type RelationRow,
  type WhereFrom,
  type Widget,
} from './widgets'

/** It holds the options themselves; "check" and "switch" hold their values. */
const isPicked = ({ type }: Widget) => type === 'select' || type === 'flowSelect'

export const isChoice = (widget: Widget) =>
  isPicked(widget) || widget.type === 'check' || widget.type === 'switch'

/** The options with the given value or values, in the order of these. */
function optionsWith({ options = [] }: Widget, values: unknown): FieldOption[] {
  if (isEmpty(values)) return []
  return [values].flat().flatMap((value) => options.filter((option) => isSameId(option.value, `${value}`)))
}

/** The same of stored values. One whose option has been retired stands for itself. */
export const heldOptions = (widget: Widget, values: unknown): FieldOption[] =>
  ([values].flat() as (FieldOption | FieldOption['value'])[]).flatMap((value) => {
    if (isEmpty(value)) return []
    if (typeof value === 'object') return value
    return optionsWith(widget, value)[0] ?? { name: String(value), value }
  })

/** The options to choose from: the field's own, and of the retired ones those that are `held`. */
export const offeredOptions = (widget: Widget, held: FieldOption[]): FieldOption[] => [
  ...(widget.options ?? []),
  ...held.filter(({ value }) => !optionsWith(widget, value).length),
]

export const chosenOptions = (widget: Widget): FieldOption[] =>
  (widget.type === 'switch' ? optionsWith : heldOptions)(widget, widget.value)

function submittedRecords({ value, showType }: Widget, whereFrom?: WhereFrom): unknown[] {
  if (showType === 'selectJoint') return listOf(value)
  if (showType === 'table') return listOf<RelationRow>(value).map((row) => row[0]?.formData ?? '')
  return listOf<Partial<RelationCell>>(value).map((cell) => {
    if (!cell.formData) return cell
    return whereFrom === 'subtable' ? { ...cell.formData, titleKeyValue: cell.titleKeyValue } : cell.formData
  })
}

/** What the server is sent for a widget; undefined where its key is left out. */
export function submitValue(widget: Widget, whereFrom?: WhereFrom): unknown {
  if (isPicked(widget)) {
    const values = chosenOptions(widget).map(({ value }) => value)
    return widget.type === 'select' && widget.multiply && values.length ? values : (values[0] ?? '')
  }
  if (isRelation(widget)) {
    // Where other fields keep their values, a key that is left out empties nothing.
    const isPartial = whereFrom === 'btn_dialog'
    return listOf(widget.value).length || isPartial ? submittedRecords(widget, whereFrom) : undefined
  }
  if (widget.type === 'autoNumber' && whereFrom !== 'subtable') return undefined
  return widget.type === 'image' && isEmpty(widget.value) ? [] : widget.value
}

/** What tells a value from others, whichever of its shapes it has. */
function markOf(widget: Widget): unknown {
  if (isRelation(widget))
    return relatedRecords(widget)
      .map(({ recordId }) => String(recordId))
      .sort()
  if (widget.type === 'cascader')
    return listOf<LayerPathItem | null>(widget.value).map((step) => String(step?.value))
  return submitValue(widget)
}

/** Whether a chosen value is what the widget holds anyway. */
export const isHeld = (widget: Widget, value: unknown) =>
  isSameForm(markOf(widget), markOf({ ...widget, value }))

/** What a widget holds once a formula or a link has given it a value. */
export function givenValue(widget: Widget, given: unknown): unknown {
  if (isRelation(widget)) return handleRelationFix(given as RecordSet, widget)
  if (widget.type === 'number') return Number.isFinite(Number(given)) ? exactNumber(given) : ''
  if (widget.type === 'check' && widget.multiply) return isEmpty(given) ? [] : [given].flat()
  return isPicked(widget) ? optionsWith(widget, given) : given
}

/** What a field takes of an item that was read from a document. */
export function recognisedValue(widget: Widget, item: unknown): unknown {
  const read = String(item ?? '')
  const text = read.includes('FailIn') ? '' : read
  if (widget.type === 'switch') return text ? 'open' : 'close'
  if (widget.type === 'date')
    return text.includes('长期') ? '2999-12-31' : text.replace(/^(.{4})(.{2})(.{2}).*/, '$1-$2-$3')
  if (widget.type !== 'select') return text
  const option = widget.options?.find(({ value }) => value === text)
  return option ? [option] : widget.value
}

/** A widget's value as the clipboard gets it. */
export function copiedText(widget: Widget): string {
  const { value } = widget
  if (!value) return ''
  if (isChoice(widget))
    return chosenOptions(widget)
      .map(({ name }) => name)
      .join(',')
  if (isRelation(widget)) return relationTexts(widget).join(',')
  return isPlain(value) ? String(value) : dataFormat(widget)
}
