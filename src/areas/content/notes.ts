import type { Id } from '@/common/api'
import type { CommunityNote, NoteTopic } from '@/common/api/content/notes'
import { pageAddress } from '@/common/method/url'
import { platform } from '@/platform'

declare module '@/platform/events' {
  interface AppEvents {
    noteDeleted: [id: Id]
  }
}

/** A note in a column. `ratio` is its cover's width by its height, where that has been measured. */
export interface PlacedNote {
  note: CommunityNote
  ratio?: number
}

const COVERS = { image: 'image', article: 'imageUrl', video: 'cover' } as const

export const isKnownType = ({ type }: CommunityNote) => !!type && type in COVERS

export const coverOf = ({ type, bodySnapshot }: CommunityNote) => type && bodySnapshot?.[COVERS[type]]

/** The page "detail" leads on to one of the other two. */
export const detailAddress = (
  page: 'detail' | 'detail_image' | 'detail_video',
  { id, type, category }: { id?: Id; type?: string; category?: string },
) => pageAddress(`/pages_sub/community/${page}`, { id, t: type, c: category })

/** Users write notes, so a note's own link is never trusted. */
export const noteAddress = (note: CommunityNote) => note.url || detailAddress('detail', note)

export const homepageAddress = (id?: Id) => pageAddress('/pages_sub/community/homepage', { id })

export const topicAddress = ({ id, title }: NoteTopic) =>
  pageAddress('/pages/goods/search', { type: 'community', topicId: id, title })

/** Tells the user when it may not. */
export function mayBeLiked({ status }: CommunityNote) {
  if (status === 'wait') platform.feedback.toast('笔记正在审核中～,暂不支持点赞。', { duration: 2000 })
  return status !== 'wait'
}
