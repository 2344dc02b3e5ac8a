import type { Tenant } from './tenants'

/** What a test does to a path: "*" stands for every path of the API. */
export interface Fault {
  path: string
  /** refuse: code and msg; late: after `ms`; empty: success without data; drop: no answer at all. */
  kind: 'refuse' | 'late' | 'empty' | 'drop' | 'status'
  code?: number
  msg?: string
  status?: number
  ms?: number
}

/** One server's memory. Each browser session that names a world of its own gets one. */
export interface World {
  faults: Fault[]
  /** The calls that came, for tests. */
  calls: { method: string; path: string; params: Record<string, unknown>; headers: Record<string, unknown> }[]
  tables: Map<unknown, Map<string, unknown>>
}

export const createWorld = (): World => ({ faults: [], calls: [], tables: new Map() })

/**
 * Memory of one area: made from the tenant when it is first asked for, and kept until the world is reset.
 */
export function memory<T>(make: (tenant: Tenant) => T): (call: { world: World; tenant: Tenant }) => T {
  const key = {}
  return ({ world, tenant }) => {
    const tenants = world.tables.get(key) ?? new Map<string, unknown>()
    world.tables.set(key, tenants)
    if (!tenants.has(tenant.code)) tenants.set(tenant.code, make(tenant))
    return tenants.get(tenant.code) as T
  }
}
