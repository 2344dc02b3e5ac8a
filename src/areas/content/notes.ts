import type { CommunityNote } from '@/common/api/content/notes'
import { pageAddress } from '@/common/method'
import { likesAfter } from './likes'

const COVERS = { image: 'image', article: 'imageUrl', video: 'cover' } as const

export const coverOf = ({ type, bodySnapshot }: CommunityNote) => type && bodySnapshot?.[COVERS[type]]

/** Users write notes, so a note's own link is never trusted. */
export const noteAddress = ({ url, id, type, category }: CommunityNote) =>
  url || pageAddress('/pages_sub/community/detail', { id, t: type, c: category })

export const withLike = (note: CommunityNote, liked: boolean) => ({ ...note, ...likesAfter(note, liked) })
