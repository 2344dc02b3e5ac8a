import { randomBytes } from 'node:crypto'
import type { Tenant } from './tenants'
import { memory, type World } from './world'

interface Place {
  world: World
  tenant: Tenant
}

/** User ids by login token. */
const sessions = memory(() => new Map<string, number>())

export const userOfToken = (place: Place, token: string | undefined) => sessions(place).get(token ?? '') ?? 0

export function logIn(place: Place, userId: number): string {
  const token = randomBytes(16).toString('hex')
  sessions(place).set(token, userId)
  return token
}

export const logOut = (place: Place, token: string | undefined) => sessions(place).delete(token ?? '')
