/*
 * Turns stored form records into what is sent out: list rows, sets of related records and full
 * definitions with values. Summaries and fields borrowed from another form are worked out on each
 * read by heldValue, and listedValue then makes the result fit for a list. The functions call one
 * another, since a row can hold relations and a borrowed field can itself be worked out. Inside a
 * listed record a relation shrinks to ids and titles, so two forms that relate to each other don't
 * unfold without end through those fields.
 */
import type {
  DetailValue,
  FieldData,
  FormDefinition,
  FormField,
  FormRecord,
  ListedValue,
  RecordSet,
} from '@/common/api/form'
import { sum } from '../../model/amounts'
import type { Place } from '../../world'
import type { Field, Form } from './forms/parts'
import { findField, partsOf, recordsOf, relatedForm, type StoredRecord } from './store'

/** A record, or a row of a sub-table. */
type Holder = Pick<StoredRecord, 'values'> & Partial<StoredRecord>

/**
 * A relation is stored on one side only. With a backKey the link lies in the other form, so its
 * records are searched for this recordId, which sub-table rows and unsaved values lack. Without
 * one the field's own ids are followed in their order, and ids that match no record are dropped.
 */
function relatedRecords(place: Place, field: Field, { values, recordId }: Holder): StoredRecord[] {
  const { key, backKey } = field
  const all = recordsOf(place, relatedForm(place, field))
  if (backKey) return all.filter((other) => partsOf(other.values[backKey]).includes(recordId))
  return partsOf(values[key]).flatMap((id) => all.find((other) => other.recordId === id) ?? [])
}

function summarise(place: Place, form: Form, { summaryConfig }: Field, holder: Holder) {
  // The field summed over is either a sub-table, whose rows lie in this record, or a relation,
  // whose records are fetched.
  const source = findField(form, summaryConfig?.fieldKey)
  const rows = source.subForm
    ? partsOf<FieldData>(holder.values[source.key])
    : relatedRecords(place, source, holder).map(({ values }) => values)
  // A missing or non-numeric value counts as 0. With no rows at all the result is empty, which
  // differs from rows that add up to 0. Rounding to two decimals turns 0.30000000000000004 into
  // 0.3.
  const total = sum(rows, (row) => Number(row[summaryConfig?.relationFieldKey ?? '']) || 0)
  return rows.length ? Number(total.toFixed(2)) : ''
}

/** What a field holds, be it kept or worked out. */
function heldValue(place: Place, form: Form, field: Field, holder: Holder): unknown {
  const { key, summaryConfig, otherTable, subForm } = field
  if (summaryConfig) return summarise(place, form, field, holder)
  if (subForm) return partsOf<FieldData>(holder.values[key]).map((row) => toRow(place, subForm, row))
  if (!otherTable) return holder.values[key] ?? ''
  // Two steps: associateKey names a relation field of this form, and associateField a field of the
  // form it leads to. Only the first related record is used.
  const source = findField(form, otherTable.associateKey)
  const [related] = relatedRecords(place, source, holder)
  if (!related) return ''
  const other = relatedForm(place, source)
  return listedValue(place, other, findField(other, otherTable.associateField), related)
}

/** What follows from a record's other fields and from those that it relates to. */
export const shownValues = (place: Place, form: Form, values: FieldData): FieldData =>
  Object.fromEntries(
    form.fields
      .filter(({ summaryConfig, otherTable }) => summaryConfig || otherTable)
      .map((field) => [field.key, heldValue(place, form, field, { values })]),
  )

/** A sub-table's row carries its related records whole. */
function toRow(place: Place, form: Form, values: FieldData): FieldData {
  const relations = form.fields.filter(({ associateConfig }) => associateConfig)
  const whole = relations.map((field) => {
    // The set's titleKey would be lost here, as only its records are kept, so each record carries
    // it. Despite its name, titleKeyValue holds the key of the title field, not the title.
    const { formData, titleKey } = toRelatedSet(place, field, { values })
    return [field.key, formData.map((record) => ({ ...record, titleKeyValue: titleKey }))]
  })
  return { ...values, ...Object.fromEntries(whole) }
}

function listedValue(place: Place, form: Form, field: Field, record: StoredRecord): ListedValue {
  // Comes before heldValue, which would give a relation's bare ids.
  if (field.associateConfig) {
    const { titleKey } = relatedForm(place, field)
    return relatedRecords(place, field, record).map(({ recordId, values }) => ({
      recordId,
      title: String(values[titleKey]),
    }))
  }
  const value = heldValue(place, form, field, record)
  if (!field.options) return value as ListedValue
  // A value that is no longer among the options is shown as it is stored.
  const nameOf = (one: string) => field.options?.find((option) => option.value === one)?.name ?? one
  // A level stored as "a" becomes its name. A multiple choice gives a list of names, a single one
  // gives the first name, or an empty text when nothing is chosen.
  const names = partsOf<string>(value).map(nameOf)
  return field.multiply ? names : (names[0] ?? '')
}

export function toListed(place: Place, form: Form, record: StoredRecord) {
  const values = form.fields.map((field) => [field.key, listedValue(place, form, field, record)] as const)
  return {
    recordId: record.recordId,
    formId: form.formId,
    fieldData: Object.fromEntries(values),
  } satisfies FormRecord
}

export const toSet = ({ fields, titleKey }: Form, formData: FormRecord[]) =>
  ({
    titleKey,
    formTitle: fields.map(({ key, name, widget }) => ({ key, name, type: widget.type })),
    formData,
  }) satisfies RecordSet

function toRelatedSet(place: Place, field: Field, holder: Holder) {
  const related = relatedForm(place, field)
  return toSet(
    related,
    relatedRecords(place, field, holder).map((record) => toListed(place, related, record)),
  )
}

/** A form's definition; with a record, each field has its value. */
export function toDefinition(place: Place, form: Form, record?: StoredRecord): FormDefinition {
  function toField(field: Field): FormField {
    // The names before told are taken out so that they don't reach the client. Among them, accepts
    // is a function, and subForm goes out as a definition of its own, without values.
    const { widget, isLocked, prefix, backKey, offers, accepts, subForm, ...told } = field
    // Without a record the value stays undefined, which makes this a blank form. A relation is
    // given as a whole set here, unlike in a list.
    const value =
      record &&
      (field.associateConfig ? toRelatedSet(place, field, record) : heldValue(place, form, field, record))
    return {
      ...told,
      subTableConfigDto: subForm && toDefinition(place, subForm),
      value: value as DetailValue,
    }
  }
  const { formId, name, rules, popUpConfig, widgets, fields, views = [] } = form
  // The lists function picks a view's records on the server, so it is left out.
  const viewConfigs = views.map(({ lists, ...view }) => view)
  return { formId, name, rules, popUpConfig, viewConfigs, layout: { widgets }, fields: fields.map(toField) }
}
