import type { Id } from '@/common/api'
import type { FieldData } from '@/common/api/form'
import { Refusal } from '../../endpoint'
import { memory, type Place } from '../../world'
import { customers } from './forms/customers'
import { expenses } from './forms/expenses'
import type { Field, Form } from './forms/parts'
import { visits } from './forms/visits'

export interface StoredRecord {
  recordId: string
  formId: number
  /** Options by their values, related records by their ids. What is worked out from others isn't kept. */
  values: FieldData
}

/** The newest first. */
export const storedRecords = memory((): StoredRecord[] => [])

export const hasForms = ({ tenant }: Place) => tenant.config.app?.purpose === 'admin'

const withSubForms = (form: Form) => [form, ...form.fields.flatMap(({ subForm }) => subForm ?? [])]

const FORMS = [customers, visits, expenses].flatMap(withSubForms)

export function findForm(place: Place, formId: Id | undefined): Form {
  const found = hasForms(place) && FORMS.find((form) => String(form.formId) === String(formId))
  if (!found) throw new Refusal(404, '表单不存在')
  return found
}

/** A field of a form, or of one of its sub-tables. */
export function findField(form: Form, key: string | undefined): Field {
  const found = withSubForms(form)
    .flatMap(({ fields }) => fields)
    .find((field) => field.key === key)
  if (!found) throw new Refusal(404, '字段不存在')
  return found
}

export const relatedForm = (place: Place, { associateConfig }: Field) =>
  findForm(place, associateConfig?.formId)

export const recordsOf = (place: Place, form: Form) =>
  storedRecords(place).filter(({ formId }) => formId === form.formId)

export function findRecord(place: Place, form: Form, recordId: unknown): StoredRecord {
  const found = recordsOf(place, form).find((record) => record.recordId === String(recordId))
  if (!found) throw new Refusal(404, '记录不存在或已被删除')
  return found
}

export const isEmpty = (value: unknown) => (value ?? '') === '' || (Array.isArray(value) && !value.length)

/** A value as a list of its parts: none, one or several. */
export const partsOf = <T = unknown>(value: unknown) => (isEmpty(value) ? [] : [value].flat()) as T[]
