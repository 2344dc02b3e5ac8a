import { parseAddress } from '@/platform/pages/address'

/** No encoding, number or JSON; JSON of nothing; nothing; and what every table inherits. */
const VALUES = ['%E0%A4%A', 'null', '', 'constructor']

/**
 * A query has no prototype, so one can be slipped below it that notes each key which it is asked for in vain. The key
 * "watched" tells it from other such records.
 */
export const noteAskedKeys = `{
  const { create, getOwnPropertyDescriptor: has } = Object
  globalThis.askedKeys = []
  const watcher = new Proxy(create(null), {
    get(_, key, record) {
      if (has(record, 'watched') && typeof key === 'string' && !key.startsWith('__')) askedKeys.push(key)
    },
  })
  Object.create = (prototype, fields) =>
    create(prototype ?? (location.hash.endsWith('watched') ? watcher : null), fields)
}`

export const takeAskedKeys = 'askedKeys.splice(0)'

export const watched = (address: string) => `${address}${address.includes('?') ? '&' : '?'}watched`

/** Once with every value malformed. Then with sound ids, for a page whose record isn't found reads no further. */
export function garble(address: string, askedKeys: string[]): string[] {
  const { route, query } = parseAddress(address)
  const keys = [...new Set([...Object.keys(query), ...askedKeys])]
  if (!keys.length) return []
  const ids = new Map(Object.entries(query).filter(([key]) => /(^|_)id$|Id$/.test(key)))
  const addressWith = (value: string, kept?: typeof ids) =>
    `/${route}?${keys.map((key) => `${key}=${kept?.get(key) ?? value}`).join('&')}`
  return [
    addressWith('{%'),
    ...(ids.size < keys.length ? VALUES.map((value) => addressWith(value, ids)) : []),
  ]
}
