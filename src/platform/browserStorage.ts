/**
 * The browser's storage, which may be full or denied. What it refuses to keep is held until the app is
 * closed, so that nothing fails for it.
 */
function createStorage(open: () => Storage) {
  const unkept = new Map<string, string>()

  function attempt<T>(step: (storage: Storage) => T): T | undefined {
    try {
      return step(open())
    } catch {
      return undefined
    }
  }

  function remove(key: string) {
    unkept.delete(key)
    attempt((storage) => storage.removeItem(key))
  }

  return {
    get: (key: string) => unkept.get(key) ?? attempt((storage) => storage.getItem(key)) ?? null,
    set(key: string, text: string) {
      try {
        open().setItem(key, text)
        unkept.delete(key)
      } catch {
        // The value before, such as another user's login, must not come back at the next start.
        remove(key)
        unkept.set(key, text)
      }
    },
    remove,
    keys: (prefix: string) =>
      [...new Set([...(attempt(Object.keys) ?? []), ...unkept.keys()])].filter((key) =>
        key.startsWith(prefix),
      ),
  }
}

export const localStore = createStorage(() => localStorage)
export const sessionStore = createStorage(() => sessionStorage)

/** The value in a kept text; none when there is no text or it is spoilt. */
export function parseKept(text: string | null): unknown {
  try {
    return text === null ? undefined : JSON.parse(text)
  } catch {
    return undefined
  }
}
