import { localStore, parseKept } from './browserStorage'

/** Key-value storage that survives a restart. Values keep their type. */
export interface KeyValueStorage {
  get<T>(key: string): T | undefined
  set(key: string, value: unknown): void
  remove(key: string): void
  clear(): void
}

const PREFIX = 'velmora:'

export const storage: KeyValueStorage = {
  get: <T>(key: string) => parseKept(localStore.get(PREFIX + key)) as T | undefined,
  set: (key, value) => localStore.set(PREFIX + key, JSON.stringify(value ?? null)),
  remove: (key) => localStore.remove(PREFIX + key),
  clear() {
    for (const key of localStore.keys(PREFIX)) localStore.remove(key)
  },
}
