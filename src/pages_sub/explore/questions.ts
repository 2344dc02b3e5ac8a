import type { Id } from '@/common/api'
import { pageAddress } from '@/common/method/url'

declare module '@/platform/events' {
  interface AppEvents {
    questionOrAnswerDeleted: []
  }
}

export const FEED = '/pages_sub/explore/index'
export const LONGEST_TEXT = 1000

export const questionAddress = (id: Id) => pageAddress('/pages_sub/explore/detail', { id })

/** A text beyond this is offered to be unfolded. */
export const isLong = (text?: string) => (text?.length ?? 0) > 70
