import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure } from '@/common/api'
import type { FieldData } from '@/common/api/form'
import { recordMark } from './recordMark'
import { submitValue } from './values'
import { type FieldWidget, hasField, listOf, type Widget } from './widgets'

const changedIn = (widgets: Widget[]) =>
  widgets.filter(hasField).filter(({ value, given }) => value !== given)

/** What the user has entered, by field key. */
export const enteredIn = (widgets: Widget[]): FieldData =>
  Object.fromEntries(changedIn(widgets).map(({ field, value }) => [field, value]))

/** What the same fields held before; of those that were sent since, nobody knows. */
export const heldBefore = (widgets: Widget[]): FieldData =>
  Object.fromEntries(changedIn(widgets).map(({ field, given }) => [field, given]))

/**
 * Once it is sent the record may hold it, answer or not: from now on the old value would be a change, too. Only a
 * refusal, which the returned function is to catch, leaves all as it was.
 */
export function noteSent(widgets: Widget[]) {
  const sent = changedIn(widgets).map((widget) => ({ widget, given: widget.given }))
  for (const { widget } of sent) widget.given = undefined
  return (failure: Failure) => {
    if (!isUnanswered(failure)) for (const { widget, given } of sent) widget.given = given
    throw failure
  }
}

export function putBack(widgets: Widget[], entered: FieldData = {}) {
  for (const widget of widgets)
    if (widget.field && Object.hasOwn(entered, widget.field)) widget.value = entered[widget.field]
}

/** Of what would be sent: a related record, say, is shown in several shapes. */
const markOf = (widget: FieldWidget, value: unknown) =>
  recordMark(
    { fields: [widget.customField] },
    { [widget.customField.key]: submitValue({ ...widget, value }) },
  )

/** Whether others have left a field alone since it held `before`, as far as that is known. */
export function isLeftAlone(widget: FieldWidget, before: unknown, now = widget.given) {
  return before === undefined || markOf(widget, before) === markOf(widget, now)
}

/** Several people add to such a field. One that takes a single picture, file or record is replaced as a whole. */
const isShared = ({ type = '', max, customField }: FieldWidget) =>
  (['subTable', 'image', 'attachments'].includes(type) || (type === 'relation' && !!customField.multiply)) &&
  max !== 1 &&
  customField.attachmentsConfig?.maxNum !== 1

/** The list `mine`, entered over `before`, with what others have made of that by `now`. None if `mine` stands alone. */
export function withOthers(widget: FieldWidget, now: unknown, mine: unknown, before: unknown) {
  if (!isShared(widget) || isLeftAlone(widget, before, now)) return
  const without = (list: unknown, others: unknown) => {
    const marks = listOf(others).map((part) => markOf(widget, [part]))
    return listOf(list).filter((part) => {
      const at = marks.indexOf(markOf(widget, [part]))
      if (at >= 0) marks.splice(at, 1)
      return at < 0
    })
  }
  return [...without(now, without(before, mine)), ...without(mine, before)]
}

/** Puts back what was entered over `before`. Returns the lists that others have changed since, which now hold both. */
export function putBackBeside(widgets: Widget[], entered: FieldData = {}, before: FieldData = {}) {
  putBack(widgets, entered)
  return changedIn(widgets).filter((widget) => {
    const both = withOthers(widget, widget.given, widget.value, before[widget.field])
    if (both) widget.value = both
    return both
  })
}
