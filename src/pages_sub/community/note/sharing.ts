/*
 * Turns a note, as one of its two pages shows it, into a share card and into the data of a poster.
 * Both start from the same `ShownNote` and work before the note has loaded: the card then has no
 * cover, and the poster is just its base. The page decides between video and picture fields, and
 * the note's own type decides whether its pictures count.
 */
import { toShareCard } from '@/areas/content/community/sharing'
import { detailAddress } from '@/areas/content/notes'
import { getPosterBase } from '@/areas/share/poster/base'
import type { PosterData } from '@/areas/share/poster/types'
import type { NoteDetail, NoteMedia } from '@/common/api/content/notes'
import { numberFilter } from '@/common/filters/count'
import type { Services } from '@/common/services'
import type { NoteLink } from './link'

/** A picture with its size in pixels, once it has loaded. */
export interface SizedPicture extends NoteMedia {
  _w?: number
  _h?: number
}

/** A note as one of its two pages shows it. */
export interface ShownNote {
  page: 'detail_image' | 'detail_video'
  link: NoteLink
  note?: NoteDetail | null
  /** The one on show, of a picture note. */
  picture?: SizedPicture
}

/**
 * A note of another type yields no pictures even if it has some, so an article's cover falls
 * through to `imageUrl`.
 */
const picturesOf = ({ type, image }: NoteDetail) => (type === 'image' && image) || []

export function getShareInfo({ store }: Pick<Services, 'store'>, { page, link, note }: ShownNote) {
  const cover =
    note && (page === 'detail_video' ? note.cover : (picturesOf(note)[0]?.originUrl ?? note.imageUrl))
  const url = detailAddress(page, link)
  return toShareCard(store, { words: '分享了一篇超赞的笔记，快点来看！', imageUrl: cover ?? undefined, url })
}

export async function getPoster(
  services: Services,
  { page, link, note, picture }: ShownNote,
): Promise<PosterData> {
  // Asked for first, as it needs the link alone and is the whole result while there is no note.
  const base = await getPosterBase(services, 'note', { id: link.id, seeding_type: link.type })
  if (!note) return base
  const { title, liked, likedCount, nickName, avatar, textBody } = note
  const recommend = {
    isLiked: liked,
    likedCount: numberFilter(likedCount ?? 0),
    nickname: nickName,
    avatar,
    type: link.type,
    content: textBody ?? '',
  }
  if (page === 'detail_video')
    return { ...base, title, cover: note.cover, recommend: { ...recommend, url: note.url } }
  // Pictures without an original address are left out, so positions here may differ from those in
  // the note.
  const imgs = picturesOf(note).flatMap(({ originUrl }) => originUrl ?? [])
  // The cover is the picture on show, or else the head image; its sizes are 0 until the picture
  // has loaded.
  return {
    ...base,
    title,
    cover: picture?.thumbUrl ?? note.imageUrl ?? '',
    recommend: { ...recommend, imgs, cover_w: picture?._w ?? 0, cover_h: picture?._h ?? 0 },
  }
}
