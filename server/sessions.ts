import { randomBytes } from 'node:crypto'
import { tenants } from './tenants'
import { memory, type Place, type World } from './world'

interface Session {
  userId: number
  /** With which it was begun, or the session that it was made from. */
  subAccount?: string
}

/**
 * By login token. "dev-login" is always the tenant's main user and "dev-login-" followed by an id
 * another one, so that a test need not log in first; no real server knows such tokens.
 */
const sessions = memory(
  ({ people }) =>
    new Map<string, Session>([
      ['dev-login', { userId: people[0]?.info.user_id ?? 0 }],
      ...people.map(({ info }) => [`dev-login-${info.user_id}`, { userId: info.user_id }] as const),
    ]),
)

const sessionOf = (place: Place, token: string | undefined) => sessions(place).get(token ?? '')

export const userOfToken = (place: Place, token: string | undefined) => sessionOf(place, token)?.userId ?? 0

export const subAccountOfToken = (place: Place, token: string | undefined) =>
  sessionOf(place, token)?.subAccount

export function logIn(place: Place, userId: number, subAccount?: string): string {
  const token = randomBytes(16).toString('hex')
  sessions(place).set(token, { userId, subAccount })
  return token
}

/** In all companies, as one may have been entered from another. */
export function endLoginsOf(world: World, subAccount: string) {
  for (const tenant of tenants) {
    const all = sessions({ world, tenant })
    for (const [token, session] of all) if (session.subAccount === subAccount) all.delete(token)
  }
}

/** The tokens that were issued for this company to an app of any platform code. */
const entered = memory(() => new Set<string>())

export function enterCompany(place: Place, userId: number, subAccount?: string): string {
  const token = logIn(place, userId, subAccount)
  entered(place).add(token)
  return token
}

/** The company that a login has entered, which holds over the app's own. */
export const tenantOfToken = (world: World, token: string | undefined) =>
  tenants.find((tenant) => entered({ world, tenant }).has(token ?? ''))

/** A socket names the build's platform code even when a link has chosen another company, so its login decides. */
export function tenantOfSocket(world: World, token: string, appCode: string | null) {
  const issuers = tenants.filter((tenant) => userOfToken({ world, tenant }, token))
  return issuers.find(({ code }) => code === appCode) ?? issuers[0]
}

export const logOut = (place: Place, token: string | undefined) => sessions(place).delete(token ?? '')

/** For a user who is seeded when the world opens. */
export const addDevLogin = (place: Place, userId: number) =>
  sessions(place).set(`dev-login-${userId}`, { userId })
