import type { InCamel } from '@/common/api'

const toCamel = (key: string) => key.replace(/_[a-z]/g, (hump) => hump.slice(1).toUpperCase())

/** A record as the areas that speak camelCase send it. */
export function inCamel<T>(record: T): InCamel<T> {
  return JSON.parse(JSON.stringify(record), (_, value) =>
    value?.constructor === Object
      ? Object.fromEntries(Object.entries(value).map(([key, inner]) => [toCamel(key), inner]))
      : value,
  )
}
