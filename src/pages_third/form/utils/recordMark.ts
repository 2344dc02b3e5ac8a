import type { AttachmentItem, FieldData, FormDefinition, FormField, RecordSet } from '@/common/api/form'
import { isEmpty } from '@/common/method/form'
import { valuesOf } from './buttons'
import { listOf } from './widgets'

/** Such a value may be another one in each answer, though nobody has touched the record. */
const isWorkedOut = ({ widgetType, useExpression, expressionConfig, summaryConfig, otherTable }: FormField) =>
  widgetType === 'autoRelation' ||
  !!(useExpression && !expressionConfig?.onlyUpdateAtAdded) ||
  !!summaryConfig?.fieldKey ||
  !!otherTable?.associateField

/** A file's folder and name. The rest of its address may be signed anew in each answer. */
const fileOf = (address: unknown) => String(address).split(/[?#]/)[0]?.split('/').slice(-2)

function markOf(part: unknown, { type }: FormField): unknown {
  const { recordId, url } = Object(part) as Partial<AttachmentItem & { recordId: unknown }>
  if (recordId) return recordId
  return url || type === 'PHOTO' ? fileOf(url ?? part) : part
}

const heldIn = ({ fields }: FormDefinition, values: FieldData): unknown[] =>
  (fields ?? [])
    .filter((field) => !isWorkedOut(field))
    .map((field) => {
      const value = values[field.key]
      const { subTableConfigDto } = field
      if (subTableConfigDto) return listOf<FieldData>(value).map((row) => heldIn(subTableConfigDto, row))
      const held = (value as RecordSet | null)?.formData ?? value
      return isEmpty(held) ? [] : [held].flat().map((part) => markOf(part, field))
    })

/**
 * What a record holds, as a text that differs once somebody has changed it. Only those of the same call can be
 * compared, and a definition is to be read before `handleData` has changed it.
 */
export const recordMark = (definition: FormDefinition, values = valuesOf(definition)) =>
  JSON.stringify(heldIn(definition, values))
