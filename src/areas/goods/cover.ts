import type { GoodsPicture } from '@/common/api/goods'

/** The picture that stands for a goods: the one marked so, else its first. */
export const findCover = (head?: readonly GoodsPicture[] | null) =>
  head?.find(({ is_cover }) => is_cover) ?? head?.[0]
