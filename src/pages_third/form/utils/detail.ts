/*
 * Turns a form definition into the cards of a record's detail, and a widget's value into display
 * text. Each row from handleData becomes one card, titled by the group found in it, and its
 * widgets are copied with a layout that sets the block types apart. The text is worked out
 * separately, from the widget alone.
 */
import type { FormDefinition } from '@/common/api/form'
import { isEmpty } from '@/common/method/form'
import { dataFormat, formatNumber, isPlain } from './format'
import { handleData } from './merge'
import { chosenOptions, isChoice } from './values'
import { cellsOf, type FormContext, hasField, type Widget } from './widgets'

/** A group of a record's detail, or a run of widgets outside any. */
export interface DetailCard {
  title?: string
  item: Widget[]
}

const BLOCKS = ['relation', 'autoRelation', 'attachments', 'subTable']

export function toDetailCards(definition: FormDefinition, formId: FormContext['formId']): DetailCard[] {
  return handleData(definition, { formId, whereFrom: 'detail' }).map((row) => {
    const group = row.find(({ type }) => type === 'group')
    // A blank stays only in a row without a group; other widgets stay only if hasField accepts
    // them.
    const shown = cellsOf(row).filter((widget) => (widget.type === 'blank' ? !group : hasField(widget)))
    const item = shown.map(
      (widget): Widget => ({ ...widget, layout: BLOCKS.includes(widget.type ?? '') ? 1 : 0 }),
    )
    return { title: group?.title, item }
  })
}

/** What a record's detail shows of a widget's value. */
export function detailText(widget: Widget): string {
  const { type, value, unit = '' } = widget
  if (isEmpty(value) || value === false) return ''
  if (isChoice(widget))
    return chosenOptions(widget)
      .map(({ name }) => name)
      .join(', ')
  if (type === 'number') return `${formatNumber(value, widget)}${unit}`
  // A list of region names counts as plain, and String would join it with commas, so an area goes
  // to dataFormat, which gives 省-市-区.
  return type === 'area' || !isPlain(value) ? dataFormat(widget) : String(value)
}
