import type { CommunityNote } from '@/common/api/content/notes'
import { pageAddress } from '@/common/method'

const COVERS = { image: 'image', article: 'imageUrl', video: 'cover' } as const

export const coverOf = ({ type, bodySnapshot }: CommunityNote) => type && bodySnapshot?.[COVERS[type]]

/** Users write notes, so a note's own link is never trusted. */
export const noteAddress = ({ url, id, type, category }: CommunityNote) =>
  url || pageAddress('/pages_sub/community/detail', { id, t: type, c: category })

/** The note once the user's like has been given, or taken back. */
export function withLike(note: CommunityNote, liked: boolean): CommunityNote {
  if (!!note.liked === liked) return note
  return { ...note, liked, likedCount: Math.max(0, (Number(note.likedCount) || 0) + (liked ? 1 : -1)) }
}
