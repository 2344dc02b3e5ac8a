import { localStore, sessionStore } from './browserStorage'

/** Protected storage for credentials. `open` reads it once; after that it answers at once. */
export interface Credentials {
  open(): Promise<void>
  get(key: string): string | null
  set(key: string, value: string): void
  /** Leaves what another window has stored in the place of this one's value. */
  remove(key: string): void
  keys(prefix: string): string[]
  /** Another page has stored or removed one since this one did. */
  isOutdated(): boolean
}

const PREFIX = 'velmora-credentials:'
/** Some browsers never answer for their database. The app then starts without it. */
const PATIENCE_MS = 3000

/**
 * Keeps the values encrypted in the browser's storage, under a key that no script can read out. Without a
 * key (the browser offers no cryptography on an insecure origin) they live only as long as the app runs.
 */
export function createCredentials(
  findKey: () => Promise<CryptoKey | undefined>,
  store = localStore,
): Credentials {
  const held = new Map<string, { value: string }>()
  /** What this window has stored or found. */
  const texts = new Map<string, string>()
  let finding: Promise<CryptoKey | undefined> | undefined
  let late: Promise<undefined> | undefined

  /** Waits only once: later, a key counts that has come by then. */
  function getCipher() {
    finding ??= findKey().catch(() => undefined)
    late ??= new Promise((resolve) => setTimeout(resolve, PATIENCE_MS))
    return Promise.race([finding, late])
  }

  function drop(key: string) {
    if (store.get(PREFIX + key) === (texts.get(key) ?? null)) store.remove(PREFIX + key)
    texts.delete(key)
  }

  async function keep(key: string, entry: { value: string }) {
    const cipher = await getCipher()
    // The login before must not come back at the next start.
    if (!cipher) return drop(key)
    const text = await encrypt(cipher, entry.value)
    // A later change may have overtaken this one.
    if (held.get(key) !== entry) return
    store.set(PREFIX + key, text)
    texts.set(key, text)
  }

  return {
    async open() {
      const kept = store.keys(PREFIX)
      for (const name of kept) texts.set(name.slice(PREFIX.length), store.get(name) ?? '')
      // A start without a login doesn't wait for the key.
      const cipher = kept.length ? await getCipher() : undefined
      if (!cipher) return
      for (const name of kept) {
        const key = name.slice(PREFIX.length)
        const value = await decrypt(cipher, texts.get(key) ?? '').catch(() => undefined)
        if (value === undefined) drop(key)
        else held.set(key, { value })
      }
    },
    get: (key) => held.get(key)?.value ?? null,
    set(key, value) {
      const entry = { value }
      held.set(key, entry)
      keep(key, entry).catch((error) => console.error('A credential was not kept', error))
    },
    remove(key) {
      held.delete(key)
      drop(key)
    },
    keys: (prefix) => [...held.keys()].filter((key) => key.startsWith(prefix)),
    isOutdated() {
      const names = store.keys(PREFIX)
      return (
        names.length !== texts.size ||
        names.some((name) => store.get(name) !== texts.get(name.slice(PREFIX.length)))
      )
    },
  }
}

const IV_LENGTH = 12

async function encrypt(key: CryptoKey, value: string): Promise<string> {
  const iv = crypto.getRandomValues(new Uint8Array(IV_LENGTH))
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(value))
  // One by one: a long value has more bytes than a call takes arguments.
  return btoa([...iv, ...new Uint8Array(sealed)].map((byte) => String.fromCharCode(byte)).join(''))
}

async function decrypt(key: CryptoKey, text: string): Promise<string> {
  const bytes = Uint8Array.from(atob(text), (character) => character.charCodeAt(0))
  const algorithm = { name: 'AES-GCM', iv: bytes.subarray(0, IV_LENGTH) }
  return new TextDecoder().decode(await crypto.subtle.decrypt(algorithm, key, bytes.subarray(IV_LENGTH)))
}

/** The browser keeps the key itself in its database, from where it can be used but not exported. */
async function browserKey(): Promise<CryptoKey | undefined> {
  if (!globalThis.crypto?.subtle || !globalThis.indexedDB) return undefined
  const opening = indexedDB.open('velmora', 1)
  opening.onupgradeneeded = () => opening.result.createObjectStore('keys')
  const database = await settled(opening)
  const keys = () => database.transaction('keys', 'readwrite').objectStore('keys')
  const held = await settled<CryptoKey | undefined>(keys().get('credentials'))
  if (held) return held
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ])
  await settled(keys().put(made, 'credentials'))
  return made
}

const settled = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

/** Sought once: two that were made at the same time would shut each other out. */
let finding: Promise<CryptoKey | undefined> | undefined
const findKey = () => (finding ??= browserKey())

export const credentials = createCredentials(findKey)

/** Those of this window alone, until it closes. */
export const windowCredentials = createCredentials(findKey, sessionStore)
