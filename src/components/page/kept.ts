import { watch } from 'vue'
import { platform } from '@/platform'
import { useHostPage, usePage } from '@/platform/pages'

/**
 * Keeps what the user has entered or chosen on a page until they leave it: a phone may drop the page, and build it
 * anew when they come back. `held` is what the page had then. For the page itself, as a part of it forgets when it goes.
 */
export function useKept<T>(name: string, source: () => T | undefined) {
  const { windowStorage } = platform
  const key = `${name}_${useHostPage().id}`
  const held = windowStorage.get<T>(key)
  const stop = watch(source, (value) => value !== undefined && windowStorage.set(key, value), { deep: true })

  /** Once it is used up. */
  function forget() {
    stop()
    windowStorage.remove(key)
  }
  usePage({ onUnload: forget })
  return { held, forget }
}
