/*
 * Checks what a user sends for a form and gives the values to be kept. For each field readValues
 * calls readValue, which picks a reader by widget type; a reader answers undefined for a value
 * that doesn't fit, and that becomes a refusal. Sub-tables lead back into readValues for each row.
 * Computed fields and the form's own complaint come last, since they look at the record as a
 * whole.
 */
import type { FieldData, FormRecord, LayerPathItem, WidgetType } from '@/common/api/form'
import { Refusal } from '../../endpoint'
import type { Place } from '../../world'
import { shownValues } from './answers'
import { type Field, type Form, RULE } from './forms/parts'
import { layerPath } from './layers'
import { findRecord, isEmpty, partsOf, relatedForm } from './store'

/** Gives a value that isn't empty as it is kept, or nothing when it doesn't fit its field. */
type Reader = (value: unknown, field: Field, place: Place) => unknown

/**
 * Serves for the length of texts and lists and for numbers themselves. Without limit all sizes
 * pass. With it, a missing min counts as 0, so -1 is refused, and a missing max is replaced by the
 * size itself, which then passes.
 */
function isWithin(size: number, { restrains }: Field) {
  return !restrains?.limit || (size >= Number(restrains.min ?? 0) && size <= Number(restrains.max ?? size))
}

const isText = (value: unknown): value is string => typeof value === 'string'

const matching =
  (pattern: RegExp): Reader =>
  (value) =>
    isText(value) && pattern.test(value) ? value : undefined

/**
 * One item that is empty or doesn't fit rejects the whole list.
 */
const listOf =
  <T>(fits: (item: T, field: Field) => unknown): Reader =>
  (value, field) =>
    Array.isArray(value) && isWithin(value.length, field) && value.every((item) => item && fits(item, field))
      ? value
      : undefined

const readOptions: Reader = (value, { options, multiply }) => {
  // A single choice must come as a bare value and a multiple one as an array; partsOf lets both be
  // checked in the same way.
  const isKnown = partsOf(value).every((one) => options?.some((option) => option.value === one))
  return isKnown && Array.isArray(value) === !!multiply ? value : undefined
}

/** Null: users write no value. */
const READERS: Record<WidgetType, Reader | null> = {
  text(value, field) {
    // Without a pattern the empty one is used, which matches all texts. A pattern can match
    // anywhere in the text unless it has its own anchors.
    const fits = isText(value) && isWithin(value.length, field) && value.match(field.restrains?.pattern ?? '')
    return fits ? value : undefined
  },
  number(value, field) {
    // The first entry is the whole match, not the part before the point: "12.50" gives "12.50" and
    // "50". Text that is no number leaves it undefined.
    const [whole, decimals = ''] = /^-?\d+(?:\.(\d+))?$/.exec(String(value)) ?? []
    const fits =
      whole && decimals.length <= Number(field.restrains?.scale ?? 8) && isWithin(Number(whole), field)
    if (!fits) return undefined
    // Numbers too large to be held exactly are kept as text, so that no digits are lost.
    return Number.isSafeInteger(Math.trunc(Number(whole))) ? Number(whole) : whole
  },
  date: matching(/^\d{4}-\d\d-\d\d$/),
  datetime: matching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/),
  time: matching(/^\d\d:\d\d:\d\d$/),
  area: (value) => (Array.isArray(value) && value.length === 3 ? value : undefined),
  image: listOf(isText),
  ocr: listOf(isText),
  attachments: listOf((file: FieldData) => isText(file.url) && isText(file.ext)),
  cascader: listOf((step: LayerPathItem, field) => layerPath(field.layerRelationId, step.value).length),
  check: readOptions,
  select: readOptions,
  flowSelect: readOptions,
  switch: readOptions,
  relation(value, field, place) {
    // An empty list is allowed. More than one record needs multiply.
    if (!Array.isArray(value) || (value.length > 1 && !field.multiply)) return undefined
    const related = relatedForm(place, field)
    // Looks up each record, then keeps just its id.
    return value.map((one: FormRecord | null) => findRecord(place, related, one?.recordId).recordId)
  },
  subTable(value, { subForm }, place) {
    if (!Array.isArray(value) || !subForm) return undefined
    // Rows are read without their earlier values, so each must be complete. One bad row refuses
    // the whole table.
    return value.map((row) => readValues(place, subForm, row ?? {}))
  },
  autoNumber: null,
  autoRelation: null,
  otherTable: null,
  summary: null,
  dateRange: null,
  dateTimeRange: null,
  timeRange: null,
  group: null,
  blank: null,
}

/** Keeps a value that users may write, or refuses it. */
export function readValue(place: Place, field: Field, value: unknown): unknown {
  // An empty value is kept as an empty text for all widgets; whether it may be empty is for
  // readValues to judge. A type without a reader gives undefined and is refused.
  const read = isEmpty(value) ? '' : READERS[field.widget.type]?.(value, field, place)
  if (read === undefined) throw new Refusal(400, field.restrains?.tip ?? `${field.name}格式不正确`)
  return read
}

/** An option that has been retired may stay, but not be chosen. */
function withHeld(field: Field, held: unknown): Field {
  // The held values are added to a copy of the options, for this one check, so the form itself
  // doesn't change.
  if (!field.options) return field
  return {
    ...field,
    options: [...field.options, ...partsOf<string>(held).map((value) => ({ name: value, value }))],
  }
}

/** A related record that the chooser doesn't let one choose may stay, but not be added. */
function checkAdded(place: Place, field: Field, ids: unknown, before: unknown) {
  if (!field.accepts) return
  // With 1 and 2 held and 2 and 3 sent, only 3 is tested.
  const added = partsOf(ids).filter((id) => !partsOf(before).includes(id))
  if (added.some((id) => !field.accepts?.(findRecord(place, relatedForm(place, field), id).values)))
    throw new Refusal(400, `${field.name}不能选择该记录`)
}

/**
 * The conditions of hiding rules aren't evaluated here. If a rule could hide the field, it may
 * stay empty, since the user may not have seen it.
 */
const mayBeHidden = ({ rules }: Form, field: Field) =>
  field.hidden ||
  rules
    ?.flatMap(({ ruleItems }) => ruleItems ?? [])
    .some(({ type, controls }) => type === RULE.hide && controls?.some(({ key }) => key === field.key))

/**
 * The values that a record holds once `sent` is saved over `before`. A field that isn't sent is emptied, unless the
 * update is partial.
 */
export function readValues(
  place: Place,
  form: Form,
  sent: FieldData,
  before: FieldData = {},
  isPartial = false,
): FieldData {
  const unknown = Object.keys(sent).find((key) => !form.fields.some((field) => field.key === key))
  if (unknown) throw new Refusal(400, `字段${unknown}不存在`)
  // A copy, so that a refusal halfway leaves the stored values untouched. Fields skipped below
  // keep what they held.
  const values = { ...before }
  for (const field of form.fields) {
    const { key, name, widget } = field
    // What is sent for a locked field is ignored: it keeps its value, or takes the default when it
    // has none yet.
    if (field.isLocked) values[key] ??= field.defaultValue ?? ''
    else if (READERS[widget.type] && (key in sent || !isPartial))
      values[key] = readValue(place, withHeld(field, before[key]), sent[key])
    checkAdded(place, field, values[key], before[key])
    if (field.required && isEmpty(values[key]) && !mayBeHidden(form, field))
      throw new Refusal(400, `${name}不能为空`)
  }
  // Worked out after the loop, because summaries and borrowed fields depend on the values just
  // read. They are handed to the expressions but not stored.
  const shown = shownValues(place, form, values)
  // Expressions run in field order and each sees the results of those before it, so one that
  // builds on another must come later in the form.
  for (const { key, expressionConfig } of form.fields)
    if (expressionConfig) values[key] = form.expressions?.[expressionConfig.id]?.({ ...values, ...shown })
  // Comes after the expressions so that it can judge their results too. A message refuses the
  // save.
  const complaint = form.complaint?.(values)
  if (complaint) throw new Refusal(400, complaint)
  return values
}
