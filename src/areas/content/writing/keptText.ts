import { ref, watch } from 'vue'
import { platform } from '@/platform'

/** A text of a draft: it begins as it was stored, and is stored at every input. */
export function useKeptText(key: string) {
  const kept = platform.storage.get(key)
  const text = ref(typeof kept === 'string' ? kept : '')
  watch(text, (typed) => platform.storage.set(key, typed), { flush: 'sync' })
  return text
}
