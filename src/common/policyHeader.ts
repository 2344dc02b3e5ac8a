import type { Id } from './api'
import type { SellingPolicy } from './api/dealer'

/**
 * The `header` of a request that acts on a selling pool: `policyHeader(warehouse.policy)` for the pool in use,
 * `policyHeader(order.policy_id)` for another. Without a pool it is empty, and never falls back to the one in
 * use: that would pay an order from the wrong pool.
 */
export function policyHeader(
  pool: Pick<SellingPolicy, 'policyId'> | Id | false | null | undefined,
): Record<string, string> {
  const id = typeof pool === 'object' ? pool?.policyId : pool
  return id && id !== '0' ? { 'x-policy': String(id) } : {}
}
