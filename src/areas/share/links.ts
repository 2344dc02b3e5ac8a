import { serverNow } from '@/common/clock'
import { pageAddress } from '@/common/method/url'
import type { RootStore } from '@/common/store/types'

export type Sharer = Pick<RootStore, 'shop' | 'userInfo' | 'companyCode'>

/**
 * A link that opens the home tab `name`, with the page `url` above it, in the user's company and shop, and names
 * the user as the inviter. Without a `time`, 0, it doesn't tell when it was shared.
 */
export function shareLink(
  { shop, userInfo, companyCode }: Sharer,
  { name, url, time = serverNow() }: { name?: string; url?: string; time?: number },
) {
  return pageAddress('/pages/index', {
    ...(name && { name }),
    shop_id: shop?.shop_id,
    ...(time && { share_time: time }),
    invite_code: userInfo?.info?.invite_code,
    ...(url && { url }),
    ...(companyCode && { header: companyCode }),
  })
}

export const invitationLink = (sharer: Sharer, url: string) => shareLink(sharer, { url, time: 0 })

export const sharerName = ({ userInfo }: Sharer) => userInfo?.info?.nickname ?? ''
