import { randomBytes } from 'node:crypto'
import { memory, type Place } from './world'

/**
 * User ids by login token. "dev-login" is always the tenant's main user and "dev-login-" followed by an id
 * another one, so that a test need not log in first; no real server knows such tokens.
 */
const sessions = memory(
  ({ people }) =>
    new Map([
      ['dev-login', people[0]?.info.user_id ?? 0],
      ...people.map(({ info }) => [`dev-login-${info.user_id}`, info.user_id] as const),
    ]),
)

export const userOfToken = (place: Place, token: string | undefined) => sessions(place).get(token ?? '') ?? 0

export function logIn(place: Place, userId: number): string {
  const token = randomBytes(16).toString('hex')
  sessions(place).set(token, userId)
  return token
}

export const logOut = (place: Place, token: string | undefined) => sessions(place).delete(token ?? '')

/** For a user who is seeded when the world opens. */
export const addDevLogin = (place: Place, userId: number) =>
  sessions(place).set(`dev-login-${userId}`, userId)
