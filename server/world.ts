import type { Tenant } from './tenants'
import type { Media } from './webPage'

/** What a test does to a path: "*" stands for every path of the API. */
export interface Fault {
  path: string
  /** refuse: code and msg; late: after `ms`; empty: success without data; drop: no answer at all; lapse: the login is unknown. */
  kind: 'refuse' | 'late' | 'empty' | 'drop' | 'status' | 'lapse'
  code?: number
  msg?: string
  status?: number
  ms?: number
}

export interface RecordedCall {
  method: string
  path: string
  params: Record<string, unknown>
  headers: Record<string, unknown>
}

/** One server's memory. Each browser session that names a world of its own gets one. */
export interface World {
  faults: Fault[]
  /** The last calls that came, for tests. */
  calls: RecordedCall[]
  tables: Map<unknown, Map<string, unknown>>
  /** What users uploaded. */
  files: Media[]
  /** How far its clock is ahead, in milliseconds. */
  clockShift: number
}

export const createWorld = (): World => ({
  faults: [],
  calls: [],
  tables: new Map(),
  files: [],
  clockShift: 0,
})

export function remember(world: World, call: RecordedCall) {
  world.calls.push(call)
  if (world.calls.length > 1000) world.calls.shift()
}

/** What a part of the server remembers of one tenant in one world. */
export interface Place {
  world: World
  tenant: Tenant
}

/**
 * Memory of one area: made from the tenant when it is first asked for, and kept until the world is reset. It holds
 * plain records, lists, maps and sets, so that a refused operation can put it back.
 */
export function memory<T>(make: (tenant: Tenant) => T): (place: Place) => T {
  const key = {}
  return ({ world, tenant }) => {
    const tenants = world.tables.get(key) ?? new Map<string, unknown>()
    world.tables.set(key, tenants)
    if (!tenants.has(tenant.code)) tenants.set(tenant.code, make(tenant))
    return tenants.get(tenant.code) as T
  }
}
