import type { Id } from '@/common/api'

declare module '@/platform/events' {
  interface AppEvents {
    /** A record has been saved that another is about to relate to. */
    refreshRelationData: [saved: { recordId: Id }]
  }
}

/** In storage: the fields that a custom button lets the user fill in a related record. */
export const WRITE_LIST = 'two_one_data'
