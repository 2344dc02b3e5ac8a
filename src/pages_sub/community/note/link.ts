import type { Id } from '@/common/api'
import { decode } from '@/common/method/url'
import type { PageQuery } from '@/platform/pages'

/** What names a note, in addresses and in requests. */
export interface NoteLink {
  id: Id
  type?: string
  category?: string
}

export const linkOf = ({ id = '', t = '', c = '' }: PageQuery): NoteLink => ({
  id: decode(id),
  type: decode(t),
  category: decode(c),
})
