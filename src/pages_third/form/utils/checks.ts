import type { FieldData } from '@/common/api/form'
import { isEmpty } from '@/common/method/form'
import { mobileOf, plainAmount, plainCode } from '@/common/method/text'
import { boundOf, type FieldWidget } from './widgets'

export const LONGEST_TEXT = 140

/** One check of a field's value, and what is said when it fails. */
export interface ValidationRule {
  msg: string
  required?: true
  regExp?: string | RegExp
  /** Without bounds: that it is one. */
  number?: { min?: number; max?: number } | { scale: number }
}

/** By field key, in the order of the form. */
export type RulesMap = Map<string, ValidationRule[]>

const numberOf = (bound: unknown) => (isEmpty(bound) ? undefined : Number(bound))

function lengthRule({ customField: field }: FieldWidget): ValidationRule {
  const [min, max] = [boundOf(field, 'min') ?? 1, boundOf(field, 'max') ?? LONGEST_TEXT]
  return { regExp: `^[^]{${min},${max}}$`, msg: `${field.name}-长度范围：${min}~${max}` }
}

function rangeRule({ customField: { name, restrains } }: FieldWidget): ValidationRule | undefined {
  const [min, max] = [numberOf(restrains?.min), numberOf(restrains?.max)]
  if (min === undefined)
    return max === undefined ? undefined : { number: { max }, msg: `${name}-最大值：${max}` }
  if (max === undefined) return { number: { min }, msg: `${name}-最小值：${min}` }
  return { number: { min, max }, msg: `${name}-范围：${min}~${max}` }
}

export function assembleRules(widget: FieldWidget): ValidationRule[] {
  const { name = '', required, restrains } = widget.customField
  const { pattern, tip, limit, scale } = restrains ?? {}
  const isNumber = widget.type === 'number'
  const rules: (ValidationRule | false | undefined)[] = [
    !!required && { required: true, msg: `${name}不能为空` },
    !!pattern && { regExp: pattern, msg: tip || `${name}格式不正确` },
    !!limit && widget.type === 'text' && lengthRule(widget),
    !!limit && isNumber && rangeRule(widget),
    isNumber &&
      !isEmpty(scale) && { number: { scale: Number(scale) }, msg: `${name}-最多只能保留${scale}位小数` },
    isNumber && { number: {}, msg: `${name}格式不正确` },
  ]
  return rules.filter((rule) => !!rule)
}

/** No value could match what is no expression, so that is left to the server. */
function matches(text: string, pattern: string | RegExp): boolean {
  try {
    return new RegExp(pattern).test(text)
  } catch {
    return true
  }
}

/** A text as a user writes a number: not as a program does, such as 1e3 or 0x10. */
const isDecimal = (value: unknown) =>
  typeof value === 'number' || /^[+-]?(\d+\.?\d*|\.\d+)$/.test(String(value))

/** A number that was pasted is kept in the signs that its field takes; any other text as it was typed. */
export function plainEntry({ type, customField, unit }: FieldWidget, text: string): string {
  const plain = plainCode(text)
  if (type === 'number') {
    // As long as a phone or a card's number, its blanks part no amounts.
    const amount = /^\d{11,}$/.test(plain) ? plain : plainAmount(text, unit)
    return isDecimal(amount) ? amount : text
  }
  const { pattern } = customField.restrains ?? {}
  if (!pattern || matches(text, pattern) || !/^[\d+.-]+X?$/i.test(plain)) return text
  return [plain, mobileOf(text)].find((number) => number && matches(number, pattern)) ?? text
}

function passes(value: unknown, { required, regExp, number }: ValidationRule): boolean {
  if (isEmpty(value)) return !required
  if (regExp) return matches(String(value), regExp)
  if (!number) return true
  if ('scale' in number) return (String(value).split('.')[1]?.length ?? 0) <= number.scale
  const { min = Number.NEGATIVE_INFINITY, max = Number.POSITIVE_INFINITY } = number
  return isDecimal(value) && Number(value) >= min && Number(value) <= max
}

/** Rejects with the message of the first rule that fails. */
export async function validate(values: FieldData, rules: RulesMap): Promise<void> {
  for (const [key, list] of rules) {
    const failed = list.find((rule) => !passes(values[key], rule))
    if (failed) return Promise.reject(failed.msg)
  }
}
