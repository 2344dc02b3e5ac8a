/*
 * Builds a share's title, picture and link from the page's configuration and the store, with the
 * sharer's codes and the time read at each call.
 */
import type { PageConfig } from '@/common/api/home/decoration'
import { serverNow } from '@/common/clock'
import { pageAddress } from '@/common/method'
import type { RootStore } from '@/common/store/types'
import type { ShareInfo } from '@/platform/pages'

interface SharedPage {
  config?: PageConfig
  pageId: string
  isPage: boolean
}

/** What the page shares at this moment; nothing without a shop. */
export function toShareInfo(
  { config, pageId, isPage }: SharedPage,
  { shop, userInfo, companyCode }: Pick<RootStore, 'shop' | 'userInfo' | 'companyCode'>,
): ShareInfo | undefined {
  if (!shop) return undefined
  const share = config?.configContent?.share
  // Without a user the invite code is undefined; an empty company code adds no header key.
  const sharer = {
    shop_id: shop.shop_id,
    invite_code: userInfo?.info.invite_code,
    share_time: serverNow(),
    ...(companyCode && { header: companyCode }),
  }
  // Empty strings fall through too: a blank share title gives way to the page's name.
  return {
    title: share?.title || config?.name || shop.share_title || shop.company?.company_name || shop.name,
    imageUrl: share?.cover || shop.cover,
    path: isPage
      ? pageAddress('/pages/home/page', { uri: pageId, ...sharer })
      : pageAddress('/pages/index', { name: `page_${pageId}`, ...sharer }),
  }
}
