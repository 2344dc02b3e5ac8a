/**
 * Renames the keys of nested data between snake_case and camelCase, at run time and in the types
 * alike. `objKeyTransfer` picks a conversion and `walk` applies it at every depth, while `Recased`
 * computes the resulting type. The template types mirror the regular expressions, so change both
 * together.
 */
export type KeyCase = 'lower' | 'camel'

type IsCapital<C extends string> = C extends Lowercase<C> ? false : true

/** `At`: after a small letter or digit, inside a hump, or elsewhere. */
type Lower<S, At = 'other', Done extends string = ''> = S extends `${infer C}${infer Rest}`
  ? IsCapital<C> extends false
    ? Lower<Rest, C extends '_' ? 'other' : 'small', `${Done}${C}`>
    : At extends 'other'
      ? Lower<Rest, 'other', `${Done}${C}`>
      : Lower<Rest, 'hump', `${Done}${At extends 'small' ? '_' : ''}${Lowercase<C>}`>
  : Done

/**
 * An underscore goes only before a small letter: `user_id` gives `userId`, while `line_2` stays,
 * as capitalizing "2" changes nothing.
 */
type Humps<S> = S extends `${infer Word}_${infer Rest}`
  ? Rest extends Capitalize<Rest>
    ? `${Word}_${Humps<Rest>}`
    : `${Word}${Humps<Capitalize<Rest>>}`
  : S & string

type Camel<S> = S extends `_${infer Rest}` ? `_${Humps<Rest>}` : Humps<S>

export type RecasedKey<K, Case> = string extends K
  ? K
  : K extends string
    ? Case extends 'lower'
      ? Lower<K>
      : Case extends 'camel'
        ? Camel<K>
        : K
    : K

/** What `objKeyTransfer` makes of a value. */
export type Recased<T, Case> = Case extends KeyCase
  ? T extends readonly unknown[]
    ? { [At in keyof T]: Recased<T[At], Case> }
    : T extends string | number
      ? T
      : T extends object
        ? { [K in keyof T as RecasedKey<K, Case>]: Recased<T[K], Case> }
        : T
  : T

const CONVERSIONS: Record<KeyCase, (key: string) => string> = {
  // A run of capitals counts as one hump: `userIDCard` becomes `user_idcard`. Leading capitals
  // stay, as nothing small precedes them.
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
  // Builds a new record, so the input stays untouched; when two keys convert to the same name, the
  // later value wins.
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [convert(key), walk(inner, convert)]))
}
