import { type Call, Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { cloudStock } from './stock'

/** A selling policy of a dealer company: each dealer has an account and stock in it. */
export interface Pool {
  id: number
  name: string
  isEnabled: boolean
  /** Its account is shown, and can be recharged. */
  hasFunds: boolean
  hasStock: boolean
  /** A purchase takes what the dealer holds in the cloud first, and buys only the rest. */
  deductsCloudStock?: boolean
  /** The title of what a dealer signs before ordering under it. */
  contract?: string
}

export const pools = memory((tenant): Pool[] => structuredClone(tenant.pools))

/** The pool that a call acts on, if it names one. */
export function poolOf(call: Place & Pick<Call, 'headers'>): Pool | undefined {
  const named = call.headers['x-policy']
  if (named === undefined) return undefined
  const found = pools(call).find(({ id }) => String(id) === named)
  if (!found) throw new Refusal(404, '销售政策不存在')
  return found
}

/** A dealer's cloud stock in one pool, or else outside the pools and in each of them. */
export const cloudsOf = (user: Place & { userId: number }, poolId?: number) =>
  (poolId ? [poolId] : [0, ...pools(user).map(({ id }) => id)]).map((id) => cloudStock(user.userId, id))
