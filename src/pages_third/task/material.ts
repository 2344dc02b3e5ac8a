/*
 * Reads the material of a task: its link, the way its card is shown in the list, and the share
 * card made from it. Every part may be missing, so the functions answer with undefined or a kind
 * of their own instead of failing.
 */
import type { MotTask, TaskMaterial } from '@/common/api/task'
import { serverNow } from '@/common/clock'
import { isEmpty } from '@/common/method/form'
import { pageAddress } from '@/common/method/url'
import type { RootStore } from '@/common/store/types'
import type { ShareInfo } from '@/platform/pages'

export const linkOf = (task?: MotTask | null) => task?.extendedInfo?.shareLink?.links?.[0]

export const isShopCard = ({ shareLink }: TaskMaterial) => Number(shareLink?.type) === 2

/** A card of the list shows a text or a shop card only where that is all the material. */
export function materialKind({ extendedInfo: material }: MotTask) {
  // The order decides: an image makes it "other" whatever else there is, and a text counts as
  // "text" only without a link.
  if (!material) return 'none'
  if (!isEmpty(material.image)) return 'other'
  if (material.content) return material.shareLink ? 'other' : 'text'
  return isShopCard(material) ? 'shop' : 'other'
}

export function shareCardOf(
  { shop, userInfo, companyCode }: RootStore,
  task?: MotTask | null,
): ShareInfo | undefined {
  const link = linkOf(task)
  if (!link) return undefined
  // The card opens the home page, which gets the link as a parameter along with shop and inviter.
  // The header is left out when there is no company code.
  const path = pageAddress('/pages/index', {
    shop_id: shop?.shop_id,
    invite_code: userInfo?.info?.invite_code,
    share_time: serverNow(),
    url: link.url,
    ...(companyCode && { header: companyCode }),
  })
  return { title: '链接分享', imageUrl: '', path }
}
