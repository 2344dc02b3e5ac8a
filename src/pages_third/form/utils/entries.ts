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

/** Once it is sent the record may hold it, answer or not: from now on the old value would be a change, too. */
export function noteSent(widgets: Widget[]) {
  for (const widget of changedIn(widgets)) widget.given = undefined
}

export function putBack(widgets: Widget[], entered: FieldData = {}) {
  for (const widget of widgets)
    if (widget.field && Object.hasOwn(entered, widget.field)) widget.value = entered[widget.field]
}

const markOf = ({ customField }: FieldWidget, value: unknown) =>
  recordMark({ fields: [customField] }, { [customField.key]: value })

/** Whether others have left a field alone since it held `before`, as far as that is known. */
export function isLeftAlone(widget: FieldWidget, before: unknown, now = widget.given) {
  const mark = (value: unknown) => markOf(widget, submitValue({ ...widget, value }))
  return before === undefined || mark(before) === mark(now)
}

/** Several people add to such a field. One that takes a single picture or file is replaced as a whole. */
const isShared = ({ type = '', max, customField }: FieldWidget) =>
  ['subTable', 'image', 'attachments'].includes(type) &&
  max !== 1 &&
  customField.attachmentsConfig?.maxNum !== 1

/** A list as it is `now`, without what `mine` has lost since `before`, and then with what was added to that. */
export function withOwnParts<T>(widget: FieldWidget, now: T[], mine: T[], before: T[]): T[] {
  const without = (list: T[], others: T[]) => {
    const marks = others.map((part) => markOf(widget, [part]))
    return list.filter((part) => {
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
  const shared = changedIn(widgets).filter(
    (widget) => isShared(widget) && !isLeftAlone(widget, before[widget.field]),
  )
  for (const widget of shared)
    widget.value = withOwnParts(
      widget,
      listOf(widget.given),
      listOf(widget.value),
      listOf(before[widget.field]),
    )
  return shared
}
