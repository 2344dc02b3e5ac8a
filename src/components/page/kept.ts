import { watch } from 'vue'
import { platform } from '@/platform'
import { useHostPage, usePage } from '@/platform/pages'

/**
 * Keeps what the user has entered or chosen on a page until they leave it: a phone may drop the page, and build it
 * anew when they come back. `held` is what the page had then. For the page itself, as a part of it forgets when it goes.
 * With a number of a card or an identity it is a secret. `immediate`: also what the page was opened with.
 */
export function useKept<T>(
  name: string,
  source: () => T | undefined,
  { isSecret = false, immediate = false } = {},
) {
  const storage = isSecret ? platform.windowSecrets : platform.windowStorage
  const key = `${name}_${useHostPage().id}`
  const held = storage.get<T>(key)
  const keep = (value: T | undefined) => value !== undefined && storage.set(key, value)
  const stop = watch(source, keep, { deep: true, immediate: immediate && held === undefined })

  /** Once it is used up. */
  function forget() {
    stop()
    storage.remove(key)
  }
  usePage({ onUnload: forget })
  return { held, forget }
}
