import { serverNow } from './clock'
import { md5 } from './md5'

/** The headers by which the server knows a request for an SMS code as the app's own. */
export function signFields(fields: Record<string, string>, salt: string) {
  const timestamp = String(serverNow())
  const pairs = Object.entries({ ...fields, salt, timestamp }).map(([name, value]) => `${name}=${value}`)
  return { sign: md5(pairs.join('&')), timestamp }
}
