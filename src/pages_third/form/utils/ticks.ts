import { type MaybeRefOrGetter, reactive, toValue } from 'vue'
import type { Id } from '@/common/api'

/**
 * The records that are ticked in a chooser, by their ids: they outlast a search, and those that the field holds
 * stay until they are unticked, whether they have been listed or not.
 */
export function useTicks(multiply: MaybeRefOrGetter<unknown>) {
  const ids = reactive(new Set<string>())
  const has = (recordId?: Id) => ids.has(String(recordId))

  return {
    has,
    begin(held: (Id | undefined)[]) {
      ids.clear()
      for (const recordId of held) ids.add(String(recordId))
    },
    tick(recordId: Id | undefined, on: boolean) {
      if (!toValue(multiply)) ids.clear()
      if (on) ids.add(String(recordId))
      else ids.delete(String(recordId))
    },
    /** Those that aren't among the given records. */
    without(listed: Iterable<string>) {
      const among = new Set(listed)
      return [...ids].filter((id) => !among.has(id))
    },
  }
}
