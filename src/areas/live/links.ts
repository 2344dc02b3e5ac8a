import type { Id } from '@/common/api'
import type { LiveCard, LivePlayback, LivePreview } from '@/common/api/live/records'
import { withValues } from '@/common/method/record'
import { decode, pageAddress } from '@/common/method/url'
import type { Services } from '@/common/services'

const THUMBNAIL = '?x-oss-process=image/resize,w_400,h_400/quality,q_50'

export const thumbnailOf = (cover?: string) => (cover ? cover.replace(THUMBNAIL, '') + THUMBNAIL : '')

export const roomAddress = ({ roomId, companyId, pbId, liveId }: LiveCard & { pbId?: Id }) =>
  pageAddress('/pages_sub/live/index', { roomId, companyId, ...withValues({ pbId, liveId }) })

export const playbackAddress = ({ roomId, companyId, id }: LivePlayback) =>
  roomAddress({ roomId, companyId, pbId: id })

export const previewAddress = ({ id, companyId }: LivePreview) =>
  pageAddress('/pages_sub/live/notice', { id, companyId })

export const anchorAddress = (id?: Id) => pageAddress('/pages_sub/live/user', { id })

/** An address as it is shared: behind its own query, if any, stand the sharer's code, shop and company, and `more`. */
export function withSharer({ userInfo, shop, companyCode }: Services['store'], address: string, more = {}) {
  const query = withValues({
    invite_code: userInfo?.info.invite_code,
    shop_id: shop?.shop_id,
    header: companyCode,
    ...more,
  })
  const added = pageAddress('', query)
  return address + (address.includes('?') ? added.replace('?', '&') : added)
}

/** Ids as the choosers' query holds them. */
export const idsText = (ids: Id[]) => ids.map(encodeURIComponent).join()

/** Where coupons are chosen; `ids` come up ticked. */
export const couponChooser = (ids: Id[]) => `/pages_sub/live/choose_coupon?ids=${idsText(ids)}`

export const readIds = (text = '') => decode(text).split(',').filter(Boolean)
