import { parseAddress } from '@/platform/pages/address'
import { hasOwn } from './record'

/** URI-decodes once. A malformed text comes back as it is. */
export function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** The decoded query parameters of a link or of a bare query. */
export function parse_url(text?: string | null): Record<string, string> {
  const { query } = parseAddress(text?.includes('?') ? text : `?${text ?? ''}`)
  return Object.fromEntries(Object.entries(query).map(([key, value]) => [key, decode(value)]))
}

/**
 * Puts parameters into a link in place of, or after, its own. Their values are written as they are;
 * one without a value changes nothing.
 */
export function getParmsUrl(link: string, params: Record<string, unknown>): string {
  // Only a link that is encoded as a whole is decoded: else what its values hold would spill into it.
  const plain = link.includes('?') ? link : decode(link)
  const mark = plain.indexOf('?')
  const path = mark < 0 ? plain : plain.slice(0, mark)
  const pieces = mark < 0 ? [] : plain.slice(mark + 1).split('&')
  const given = Object.entries(params).filter(([, value]) => value !== undefined && value !== null)
  const names = Object.fromEntries(given)
  const kept = pieces.filter((piece) => piece && !hasOwn(names, piece.split('=', 1)[0] ?? ''))
  return `${path}?${[...kept, ...given.map(([key, value]) => `${key}=${value}`)].join('&')}`
}

/** The browser's address without the code that a login left in it. */
export function get_new_url(): string {
  const url = new URL(window.location.href)
  url.searchParams.delete('code')
  return url.href
}

/** The address of a page with its query, every value encoded. */
export function pageAddress(path: string, query: Record<string, string | number | null | undefined>): string {
  const pairs = Object.entries(query).map(([key, value]) => `${key}=${encodeURIComponent(value ?? '')}`)
  return pairs.length ? `${path}?${pairs.join('&')}` : path
}
