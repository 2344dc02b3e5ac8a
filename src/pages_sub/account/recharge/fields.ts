/*
 * Turns the field list of an application into an empty form and its validation rules. A field's
 * front type picks a row of the table, whose verb and unit word the messages and whose cap stands
 * in where the field sets no maximum. Values and rules are both keyed by fieldName, so they line
 * up.
 */
import type { ExtendField } from '@/common/api/common'
import type { ApplyProfile } from '@/common/api/wallet/actions'
import type { ValidationRule } from '@/common/method'

interface RechargeFieldKind {
  verb: string
  most: number
  unit: string
}

const CHOSEN = { verb: '选择', most: 1000, unit: '' }
const KINDS = new Map<string | undefined, RechargeFieldKind>([
  ['image', { verb: '上传', most: 9, unit: '张' }],
  ['date', CHOSEN],
  ['date_time', CHOSEN],
  ['option', CHOSEN],
  ['string', { verb: '输入', most: 1000, unit: '个字符' }],
])

/** What an application carries when the company asks for nothing else. */
export const VOUCHER_FIELD: ExtendField = {
  frontFieldName: '支付凭证',
  fieldName: 'payVoucher',
  frontType: 'image',
  visible: 1,
  required: 1,
  limited: { min: 1, max: 6 },
}

const kindOf = ({ frontType }: ExtendField) => KINDS.get(frontType) ?? { verb: '输入', most: 1000, unit: '' }

/**
 * Compares by identity: the three chosen kinds must share this one object, as an equal copy would
 * not count.
 */
export const isChosen = (field: ExtendField) => kindOf(field) === CHOSEN
/**
 * A max of 0 falls back too, so an image field with max 0 allows 9.
 */
export const mostOf = (field: ExtendField) => field.limited?.max || kindOf(field).most

export const emptyValues = (fields: ExtendField[]): ApplyProfile =>
  Object.fromEntries(fields.map(({ fieldName, frontType }) => [fieldName, frontType === 'image' ? [] : '']))

function rulesOf(field: ExtendField): ValidationRule[] {
  const { verb, unit } = kindOf(field)
  const needed = { required: !!field.required, msg: `请${verb}${field.frontFieldName ?? ''}` }
  if (!field.limited) return [needed]
  const [min, max] = [field.limited.min, mostOf(field)]
  return [
    needed,
    { type: 'array', min, msg: `最少需要${verb}${min}${unit}` },
    { type: 'array', max, msg: `最多只能${verb}${max}${unit}` },
  ]
}

export const fieldRules = (fields: ExtendField[]) =>
  fields.map((field) => ({ key: field.fieldName, val: rulesOf(field) }))
