import type { Id } from '../api'

/** An id is a number in an answer and a text in an address. */
export const isSameId = (one?: Id | null, other?: Id | null) => String(one) === String(other)

/** An id for a call that wants a number. One that no number holds, or that isn't written like one, goes as it came. */
export function sentId(given: Id = ''): Id {
  const number = Number(given)
  return Number.isSafeInteger(number) && String(number) === String(given) ? number : given
}

/** The server has said no. One that it has left out isn't off. */
export const isOff = (flag?: number | boolean | null) => flag === 0 || flag === false

/** Zero and false count as given. */
export const isGiven = (value: unknown) => value !== undefined && value !== null && value !== ''

const givenIn = (form: unknown) => JSON.stringify(form, (_, value) => (isGiven(value) ? value : undefined))

/** Whether two forms hold the same. An emptied field is as good as one that was never filled in. */
export const isSameForm = (one: unknown, other: unknown) => givenIn(one) === givenIn(other)

/** A record without what is empty, 0 or false, as most requests and links want it. */
export const withValues = <T extends object>(record: T) =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value)) as {
    [K in keyof T]?: NonNullable<T[K]>
  }

export function hasOwn(record: unknown, key: PropertyKey): boolean {
  return record !== null && record !== undefined && Object.hasOwn(record, key)
}

/** The record as it is now, with what was changed in `mine` since `before`, field by field. */
export function withChanges<T extends object>(now: T, mine: T, before: Partial<T>): T {
  const changed = Object.entries(mine).filter(([key, value]) => !isSameForm(value, before[key as keyof T]))
  return { ...now, ...Object.fromEntries(changed) }
}

/**
 * A new record with the keys of the sources, later ones winning. After a leading `true`, plain records
 * under the same key are merged too, one level deep.
 */
// biome-ignore lint/suspicious/noExplicitAny: callers that need no type of the result name none
export function merge<T extends object = Record<string, any>>(
  ...sources: (object | boolean | null | undefined)[]
): T {
  const deep = sources[0] === true
  const result: Record<string, unknown> = {}
  for (const [key, value] of sources.flatMap(entries)) {
    result[key] =
      deep && isPlainRecord(value) ? Object.fromEntries([...entries(result[key]), ...entries(value)]) : value
  }
  return result as T
}

function entries(source: unknown): [string, unknown][] {
  return isPlainRecord(source) ? Object.entries(source).filter(([key]) => key !== '__proto__') : []
}

function isPlainRecord(value: unknown): value is object {
  return Object.prototype.toString.call(value) === '[object Object]'
}

/** A copy without what is null, at any depth: the defaults of such fields hold, and a list closes its holes. */
export function withoutNulls<T>(value: T): T {
  if (Array.isArray(value)) return value.filter((inner) => inner !== null).map(withoutNulls) as T
  if (!isPlainRecord(value)) return value
  const given = entries(value).filter(([, inner]) => inner !== null)
  return Object.fromEntries(given.map(([key, inner]) => [key, withoutNulls(inner)])) as T
}

/** The value at a path such as "order.list[0].name". The walk ends at the first one that is empty, zero or false. */
export function readPath(root: unknown, path: string): unknown {
  let value = root
  for (const key of path.split(/[.[\]]/).filter(Boolean)) {
    if (!value) break
    value = hasOwn(value, key) ? (value as Record<string, unknown>)[key] : undefined
  }
  return value
}
