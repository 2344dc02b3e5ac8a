/*
 * Reads the code that a lottery page was launched with, and builds the card by which the page is
 * shared onward with its inviter, shop and company.
 */
import type { LotteryActivity } from '@/common/api/lottery'
import { pageAddress } from '@/common/method'
import { decode, parse_url } from '@/common/method/url'
import type { RootStore } from '@/common/store/types'
import type { PageQuery, ShareInfo } from '@/platform/pages'

/** The anti-counterfeit code that the page was opened with: as it is, or inside a scanned link. */
export function launchCode({ q, sn = '' }: PageQuery): string {
  if (!q) return decode(sn)
  const link = decode(q)
  // Without a "#" the index is -1, which `slice` would take as the last character, hence the floor
  // of 0. The split keeps everything after the first "?".
  const [, query] = link.slice(Math.max(0, link.indexOf('#'))).split(/\?(.*)/s)
  return parse_url(`?${query ?? ''}`).sn ?? ''
}

/**
 * What the store lacks adds no key to the path, since spreading a missing value gives nothing.
 */
export function shareCard(
  { userInfo, shop, companyCode }: RootStore,
  { id, decorate }: LotteryActivity,
  shareTime?: number,
): ShareInfo {
  return {
    title: (userInfo?.info.nickname ?? '') + (decorate?.shareTitle ?? ''),
    imageUrl: decorate?.shareCover || shop?.cover,
    path: pageAddress('/pages_third/active/lottery', {
      id,
      share_time: shareTime,
      ...(userInfo && { invite_code: userInfo.info.invite_code }),
      ...(shop && { shop_id: shop.shop_id }),
      ...(companyCode && { header: companyCode }),
    }),
  }
}
