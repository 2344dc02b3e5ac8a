import type { GoodsRecord } from '@/common/api/goods'
import type { OpenPicture } from '@/common/api/member/settings'

/** The opening pictures that a member of this level sees. */
export const picturesFor = (pictures: readonly OpenPicture[] | null | undefined, level: number) =>
  (pictures ?? []).filter(
    ({ minLevel, maxLevel }) => (minLevel ?? level) <= level && level <= (maxLevel ?? level),
  )

export const GIFT_PAGE = '/pages_four/member/gift_package'

/** To a visitor, the lists of gift packages name the head shop. By the goods alone, they buy in the one that they see. */
export const withoutShop = (gifts?: readonly GoodsRecord[] | null): GoodsRecord[] | undefined =>
  gifts?.map(({ shop_id: _, ...gift }) => gift)
