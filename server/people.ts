import { type Call, Refusal } from './endpoint'
import type { Person } from './tenants'
import { memory } from './world'

/** The tenant's users with what they have changed. */
export const people = memory((tenant) => structuredClone(tenant.people))

export const findPerson = (call: Pick<Call, 'world' | 'tenant'>, userId: unknown) =>
  people(call).find(({ info }) => info.user_id === userId)

/** The signed-in user. */
export function me(call: Pick<Call, 'world' | 'tenant' | 'userId'>): Person {
  const found = findPerson(call, call.userId)
  if (!found) throw new Refusal(-23, '登录已失效')
  return found
}
