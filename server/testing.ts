/*
 * Runs an endpoint's rules and then its `answer` in-process, so that a test gets typed data back,
 * taken out of its `Paged` wrapping where there is one.
 */
import type { CallName, DataOf, ParamsOf } from '@/common/api'
import { areas } from './areas'
import { type Call, type Endpoint, Paged } from './endpoint'
import type { Place } from './world'

/** Calls an endpoint as a user, without the network. A refusal is thrown. */
export function callAs<C extends CallName>(
  user: Place & { userId: number },
  name: C,
  sent: ParamsOf<C> & object,
  headers: Call['headers'] = {},
) {
  const { params: rules = {}, answer } = areas[name] as Endpoint
  const given: Record<string, unknown> = { ...sent }
  // Only keys that have a rule reach `params`; `sent` keeps the rest. A rule also runs for an
  // absent key and then reads undefined.
  const params = Object.fromEntries(Object.entries(rules).map(([key, rule]) => [key, rule.read(given[key])]))
  const data = answer({ ...user, params, sent: given, headers, token: headers['x-user-token'] })
  return (data instanceof Paged ? data.data : data) as DataOf<C>
}
