import type { OpenPicture } from '@/common/api/member/settings'
import { pageAddress } from '@/common/method/url'
import type { Services } from '@/common/services'

/** The opening pictures that a member of this level sees. */
export const picturesFor = (pictures: readonly OpenPicture[] | null | undefined, level: number) =>
  (pictures ?? []).filter(
    ({ minLevel, maxLevel }) => (minLevel ?? level) <= level && level <= (maxLevel ?? level),
  )

export const GIFT_PAGE = '/pages_four/member/gift_package'

/** The link that opens `url` in the user's shop, with the user as the inviter. */
export const invitationLink = ({ shop, userInfo }: Services['store'], url: string, header?: string) =>
  pageAddress('/pages/index', {
    shop_id: shop?.shop_id,
    invite_code: userInfo?.info.invite_code,
    url,
    ...(header && { header }),
  })
