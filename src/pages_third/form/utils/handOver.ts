import type { Id } from '@/common/api'
import { useKept } from '@/components/page/kept'
import { platform } from '@/platform'

declare module '@/platform/events' {
  interface AppEvents {
    /** A record has been saved that another is about to relate to. */
    refreshRelationData: [saved: { recordId: Id }]
  }
}

/** In storage: the fields that a custom button lets the user fill in a related record. */
export const WRITE_LIST = 'two_one_data'

/** What this page was handed in storage. It gets a copy of its own, as the next page of its kind is handed another. */
export function useHanded<T>(key: string): T | undefined {
  const handed = platform.windowStorage.get<T>(key)
  return useKept(key, () => handed, { immediate: true }).held ?? handed
}
