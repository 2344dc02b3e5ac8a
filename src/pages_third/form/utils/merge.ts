/*
 * Prepares the widgets of a form definition for display and saving. `handleData` walks the layout,
 * `getFields` joins each widget to its field by key, and the entry for its type in `SET_UPS` then
 * adjusts the value and settings. The work is done on the definition's own objects: its widgets
 * are changed in place, and with a button's write list its fields are too.
 */
import { markRaw } from 'vue'
import type { FormDefinition, FormField, RecordSet } from '@/common/api/form'
import { isEmpty } from '@/common/method/form'
import { isSameId } from '@/common/method/record'
import type { RuleMaps } from './linkage'
import { handleRelationFix } from './relations'
import { heldOptions } from './values'
import { boundOf, type FieldWidget, type FormContext, type LayoutRows, type Widget } from './widgets'

interface Merging extends FormContext {
  fields: FormField[]
  maps?: RuleMaps
}

type SetUp = (widget: FieldWidget, merging: Merging) => void

function setUpPictures(widget: FieldWidget, { isEdit }: Merging) {
  // Only a strict false drops the default pictures. With `isEdit` undefined a given list is kept.
  if (isEdit === false || isEmpty(widget.value)) widget.value = []
}

function setUpChoice(widget: FieldWidget) {
  widget.options = widget.customField.options ?? []
  widget.multiply = !!widget.customField.multiply
}

function setUpPicked(widget: FieldWidget) {
  // The options and `multiply` must be on the widget before `heldOptions` gets it.
  setUpChoice(widget)
  if (!isEmpty(widget.value)) widget.value = heldOptions(widget, widget.value)
}

function handRelation(widget: FieldWidget, { formId, isEdit, whereFrom, fields }: Merging) {
  if (widget.type === 'autoRelation' && !isEdit)
    Object.assign(widget, { hiddenOnAdding: true, editable: false })
  widget.showType = (whereFrom !== 'subtable' && widget.showType) || 'select'
  // An empty value has become '' by now and a list is left as it is, so only a whole record set is
  // converted.
  const isSet = typeof widget.value === 'object' && !Array.isArray(widget.value)
  // Another form's field may have the key of one of these, but not its format.
  const isOwnForm = isSameId(widget.customField.associateConfig?.formId, formId)
  if (isSet)
    widget.value = handleRelationFix(widget.value as RecordSet, widget, isOwnForm ? fields : undefined)
}

/** What each type of widget gets beyond the common settings. */
const SET_UPS: Record<string, SetUp> = {
  number(widget) {
    if (isEmpty(widget.method)) widget.method = 'input'
    // The method must have its default by now, or a plain input that names none would start at 0
    // instead of empty.
    if (widget.method !== 'input' && isEmpty(widget.value)) widget.value = 0
    widget.layout = widget.method === 'counter' ? 0 : 1
    widget.unit = widget.customField.unit ?? ''
  },
  image(widget, merging) {
    setUpPictures(widget, merging)
    widget.min = boundOf(widget.customField, 'min') ?? 1
    widget.max = boundOf(widget.customField, 'max') ?? 9
  },
  ocr: setUpPictures,
  check: setUpChoice,
  select: setUpPicked,
  flowSelect: setUpPicked,
  switch(widget) {
    setUpChoice(widget)
    // Any other value, the empty one included, means closed, so a switch that has been set up is
    // never empty.
    const isOpen = widget.value === true || widget.value === 'true' || widget.value === 'open'
    Object.assign(widget, { multiply: false, layout: 0, value: isOpen ? 'open' : 'close' })
  },
  autoNumber(widget) {
    widget.layout = 0
  },
  relation: handRelation,
  autoRelation: handRelation,
  subTable(widget) {
    if (isEmpty(widget.value)) widget.value = []
    widget.subFormId = widget.customField.subTableConfigDto?.formId ?? ''
  },
}

/** A button that writes to a related record opens only the fields that it lists. */
function accessTo(field: FormField, { whereFrom, showFields }: FormContext) {
  if (whereFrom !== 'cusBtnTwoOne') return { hidden: !!field.hidden, editable: !!(field.editable ?? true) }
  const listed = showFields?.find(({ fieldKey }) => fieldKey === field.key)
  // This overwrites the definition's own field, which `customField` also points to. A field that
  // is required by itself but not by the list is no longer required.
  field.required = !!listed?.required
  return { hidden: !listed, editable: !listed || !!listed.editable }
}

function getFields(widget: Widget, merging: Merging) {
  const customField = merging.fields.find(({ key }) => key === widget.field)
  if (!customField) return
  const { formId, recordId, isEdit, maps } = merging
  // An undefined `isEdit` counts as an existing record here and takes the stored value.
  const value = isEdit === false ? customField.defaultValue : customField.value
  const merged = Object.assign(widget, accessTo(customField, merging), {
    field: customField.key,
    customField,
    value: isEmpty(value) ? '' : value,
    // They never change, and each keystroke reads many.
    rules: markRaw(maps?.customRulesMap.get(customField.key) ?? []),
    formId,
    recordId,
    isEdit,
  })
  // The set-up comes after the common settings because it may override them, as `autoRelation`
  // does with `editable`. The test for an own property matters because a type such as
  // 'constructor' would otherwise find a function inherited from Object.
  if (Object.hasOwn(SET_UPS, widget.type ?? '')) SET_UPS[widget.type ?? '']?.(merged, merging)
  // Taken after the set-up, this is the adjusted value. For a list or an object it is the same
  // one, not a copy.
  merged.given = merged.value
}

const isGroup = (element?: Widget) => element?.type === 'group'

/** In a group, only the cells of lines show. */
const shownIn = ({ widgets }: Widget): Widget[] =>
  (widgets ?? []).flatMap((child) => (isGroup(child) ? shownIn(child) : (child.widgets ?? [])))

/** Gives the definition's own widgets their fields and values, and returns them in rows. */
export function handleData(definition: FormDefinition, context: FormContext, maps?: RuleMaps): LayoutRows {
  const merging = { ...context, fields: definition.fields ?? [], maps }
  const rows: LayoutRows = []
  for (const element of definition.layout?.widgets ?? []) {
    for (const widget of isGroup(element) ? shownIn(element) : [element]) getFields(widget, merging)
    const run = rows.at(-1)
    // A cell joins the last row unless that row holds a group, so two cells, a group and a cell
    // make rows of 2, 1 and 1.
    if (run && !isGroup(element) && !isGroup(run[0])) run.push(element)
    else rows.push([element])
  }
  return rows
}
