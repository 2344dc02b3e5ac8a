import { hasOwn } from './record'
import * as tests from './tests'

const TESTS = new Map(Object.entries(tests))

/** One check on one field. */
export interface ValidationRule {
  required?: boolean
  /** Reported when the rule fails. */
  msg?: string
  /** The name of a test, such as "testPhone". */
  regexp?: keyof typeof tests | (string & {})
  /** A false-like result fails with `msg`, a text fails with that text. */
  // biome-ignore lint/suspicious/noExplicitAny: the field's type is the form's
  validator?: (value: any) => unknown
  /** What `min` and `max` bound: the length of an "array" or "string", else the value as a number. */
  type?: 'array' | 'string' | (string & {})
  min?: number | string | null
  max?: number | string | null
}

export type ValidationRules =
  Record<string, ValidationRule[]> | readonly { key: string; val: ValidationRule[] }[]

/** Rejects with the message of the first failing rule. */
export async function validate(form: object, rules: ValidationRules): Promise<void> {
  const fields = Array.isArray(rules)
    ? rules.map(({ key, val }): [string, ValidationRule[]] => [key, val])
    : Object.entries(rules as Record<string, ValidationRule[]>)
  const failures = fields.flatMap(([key, list]) => {
    const value = hasOwn(form, key) ? (form as Record<string, unknown>)[key] : undefined
    return list.map((rule) => check(value, rule)).filter((failure) => failure !== undefined)
  })
  if (failures[0]) return Promise.reject(failures[0].msg)
}

export function isEmpty(value: unknown): value is null | undefined | '' | [] {
  return value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length)
}

function check(value: unknown, rule: ValidationRule): { msg?: string } | undefined {
  if (isEmpty(value)) return rule.required ? rule : undefined
  if (rule.regexp && !TESTS.get(rule.regexp)?.(value)) return rule
  if (rule.validator) {
    const result = rule.validator(value)
    if (!result) return rule
    if (typeof result === 'string') return { msg: result }
  }
  return isWithinBounds(value, rule) ? undefined : rule
}

function isWithinBounds(value: unknown, { type, min, max }: ValidationRule) {
  const isLength = type === 'array' || type === 'string'
  const size = isLength ? ((value as ArrayLike<unknown>).length ?? 0) : Number(value)
  // What can't be read as a number passes.
  return !(min && size < Number(min)) && !(max !== undefined && size > Number(max))
}
