/*
 * Turns a path, parameters and options into the `HttpRequest` to send. `writeRequest` recases the
 * parameters, has `identify` assemble the headers, then puts the parameters into the URL for a GET
 * or into the body otherwise. Nothing is sent here.
 */
import type { HttpRequest } from '@/platform/http'
import type { Services } from '../services'
import { objKeyTransfer } from './keyCase'
import type { RequestOptions } from './types'

const TIMEOUT = 60_000
export const TOKEN = 'X-User-Token'

/** Under which name a company's login is kept. */
export const loginKey = (company: string) => `${company}_token`

/** Who asks. */
export interface Asker {
  CONFIG: Pick<Services['CONFIG'], 'ua' | 'host' | 'getBaseUrl'>
  store: Pick<Services['store'], 'companyCode'>
}

/** The headers that name the phone, the app and the tenant. */
export function identify(
  { CONFIG, store }: Asker,
  { header, company = store.companyCode }: Pick<RequestOptions, 'header' | 'company'> = {},
) {
  const headers: Record<string, string> = { 'X-User-Ua': CONFIG.ua, ...header }
  // Set after the caller's headers, so it overrides the same name there. An empty `company` isn't
  // replaced by the default and falls through to the host.
  if (company) headers['x-platform'] = company
  else if (CONFIG.host) headers['x-host'] = CONFIG.host
  return headers
}

export function writeRequest(
  asker: Asker,
  path: string,
  given: object,
  { type = 'get', isJson, transferParam, base_url, header, company }: RequestOptions,
): HttpRequest {
  const params = objKeyTransfer(given, transferParam)
  const url = (base_url || asker.CONFIG.getBaseUrl()) + path
  const contentType =
    isJson || Array.isArray(given) ? 'application/json' : 'application/x-www-form-urlencoded'
  const headers = identify(asker, { header: { 'content-type': contentType, ...header }, company })
  const request = { method: type, url, headers, timeout: TIMEOUT }
  if (type.toLowerCase() === 'get') return { ...request, url: withQuery(url, toForm(params)) }
  // Follows the final header, not `isJson`: a caller's own `content-type`, spread over the
  // default, decides the body's format too.
  const body = headers['content-type']?.includes('json') ? JSON.stringify(params) : toForm(params)
  return { ...request, body }
}

/** Form fields. Records and lists go as their JSON text. */
function toForm(params: object): string {
  const form = new URLSearchParams()
  for (const [name, value] of Object.entries(params)) {
    if (value === undefined) continue
    // An undefined field was skipped above, but null is sent as an empty text; the list `[1, 2]`
    // goes as "[1,2]".
    form.append(name, typeof value === 'object' && value ? JSON.stringify(value) : String(value ?? ''))
  }
  return form.toString()
}

function withQuery(url: string, query: string): string {
  if (!query) return url
  return `${url}${url.includes('?') ? '&' : '?'}${query}`
}
