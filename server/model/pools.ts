import { type Call, Refusal } from '../endpoint'
import { memory, type Place } from '../world'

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
