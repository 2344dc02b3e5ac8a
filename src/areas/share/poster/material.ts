/*
 * Picks from a poster's record what the user can save: the text with the video or pictures of a
 * note, or else the pictures and first video of a goods, without a text.
 */
import type { PosterData } from './types'

/** What a page shares besides its posters, for the user's own use. */
interface Material {
  text: string
  pictures: string[]
  video?: string
}

const given = (addresses: (string | undefined)[]) => addresses.filter((address) => !!address) as string[]

export function getMaterial({ title, recommend, proDetail }: PosterData): Material {
  if (!recommend) {
    const pictures = given((proDetail?.head ?? []).map(({ pic_origin }) => pic_origin))
    return { text: '', pictures, video: proDetail?.video?.[0]?.url }
  }
  // An empty title or content is dropped before joining, so no stray line break is left.
  const text = given([title, recommend.content]).join('\n')
  return recommend.type === 'video'
    ? { text, pictures: [], video: recommend.url }
    : { text, pictures: given(recommend.imgs ?? []) }
}
