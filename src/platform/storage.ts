import { localStore, parseKept, sessionStore } from './browserStorage'
import { type Credentials, credentials, windowCredentials } from './credentials'

/** Key-value storage that survives a restart. Values keep their type. */
export interface KeyValueStorage {
  get<T>(key: string): T | undefined
  set(key: string, value: unknown): void
  remove(key: string): void
  clear(): void
}

/** Each user finds only what is theirs, also after others have used the phone. */
export interface UserStorage extends KeyValueStorage {
  /** Whose it is; empty: a visitor's. */
  readonly user: string
  /** What a visitor has left goes to whoever signs in next. */
  belongTo(user: string): void
}

const PREFIX = 'velmora:'
const USER = 'user'
/** In a user's storage, once they have logged out: their other windows still show what is theirs. */
export const LOGGED_OUT = 'logged_out'

type TextStore = Pick<typeof localStore, 'get' | 'set' | 'remove' | 'keys'>

const createStorage = (prefix: () => string, store: TextStore = localStore): KeyValueStorage => ({
  get: <T>(key: string) => parseKept(store.get(prefix() + key)) as T | undefined,
  set: (key, value) => store.set(prefix() + key, JSON.stringify(value ?? null)),
  remove: (key) => store.remove(prefix() + key),
  clear() {
    for (const key of store.keys(prefix())) store.remove(key)
  },
})

/** What belongs to the phone, whoever uses it. Clearing it clears that of all users too. */
export const phoneStorage = createStorage(() => PREFIX)

const prefixOf = (owner: string) => `${PREFIX}${USER}:${owner}:`

export function createUserStorage(): UserStorage {
  // Read once: another window may be another user's.
  let user = phoneStorage.get<string>(USER) ?? ''

  return {
    ...createStorage(() => prefixOf(user)),
    get user() {
      return user
    },
    belongTo(next) {
      const [from, to] = [prefixOf(user), prefixOf(next)]
      for (const store of user ? [] : [localStore, sessionStore, windowCredentials])
        for (const key of store.keys(from)) {
          const text = store.get(key)
          store.remove(key)
          if (text !== null) store.set(to + key.slice(from.length), text)
        }
      user = next
      phoneStorage.set(USER, next)
    },
  }
}

export const storage = createUserStorage()

/** For a window that still shows what was its last user's. */
export function loadAnew() {
  document.body.hidden = true
  window.location.reload()
}

/**
 * After a visit to another site, the browser may show a page as it was left. By then, somebody else may have signed
 * in, or the same user anew.
 */
window.addEventListener('pageshow', ({ persisted }) => {
  const isSameUser = storage.user === (phoneStorage.get(USER) ?? '')
  if (persisted && (!isSameUser || credentials.isOutdated())) loadAnew()
})

/** What one page hands to the next. It outlasts a reload, and another window has its own. */
export const windowStorage = createStorage(() => prefixOf(storage.user), sessionStore)

/** The same, encrypted, for numbers of cards and identities. `open` reads it once. */
export type SecretStorage = KeyValueStorage & Pick<Credentials, 'open'>

export const windowSecrets: SecretStorage = {
  ...createStorage(() => prefixOf(storage.user), windowCredentials),
  open: windowCredentials.open,
}
