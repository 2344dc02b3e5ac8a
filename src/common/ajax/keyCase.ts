import type { KeyCase } from './types'

const CONVERSIONS: Record<KeyCase, (key: string) => string> = {
  lower: (key) => key.replace(/([a-z0-9])([A-Z]+)/g, (_, before, hump) => `${before}_${hump.toLowerCase()}`),
  camel: (key) => key.replace(/(?!^)_([a-z])/g, (_, letter) => letter.toUpperCase()),
}

/** Converts the keys of nested records and lists: "lower" to snake_case, "camel" to camelCase. */
export function objKeyTransfer<T>(value: T, mode?: KeyCase): T {
  const convert = mode && CONVERSIONS[mode]
  return convert ? (walk(value, convert) as T) : value
}

function walk(value: unknown, convert: (key: string) => string): unknown {
  if (Array.isArray(value)) return value.map((item) => walk(item, convert))
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [convert(key), walk(inner, convert)]))
}
