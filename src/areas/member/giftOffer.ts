import type { OpenPicture } from '@/common/api/member/settings'

/** The opening pictures that a member of this level sees. */
export const picturesFor = (pictures: readonly OpenPicture[] | null | undefined, level: number) =>
  (pictures ?? []).filter(
    ({ minLevel, maxLevel }) => (minLevel ?? level) <= level && level <= (maxLevel ?? level),
  )

export const GIFT_PAGE = '/pages_four/member/gift_package'
