/*
 * Builds what a user passes on of a live preview: the share card with its link, and the poster.
 */
import { thumbnailOf, withSharer } from '@/areas/live/links'
import { livePoster } from '@/areas/live/poster'
import type { LivePreview } from '@/common/api/live/records'
import { serverNow } from '@/common/clock'
import { pageAddress } from '@/common/method/url'
import type { Services } from '@/common/services'

export function shareInfo({ store }: Services, { id, companyId, roomTitle, roomPic }: LivePreview) {
  // The company goes into the link because the preview page reads it from there and switches to it
  // before asking for the preview.
  const address = pageAddress('/pages_sub/live/notice', { companyId, id })
  const path = withSharer(store, address, { share_time: serverNow() })
  return { title: roomTitle, imageUrl: thumbnailOf(roomPic), path }
}

/**
 * A preview without a company gets an empty `company_id`.
 */
export function getPoster(services: Services, { id, companyId = '', roomTitle, roomPic }: LivePreview) {
  const subject = { company_id: companyId, notice_id: id }
  return livePoster(services, subject, { title: roomTitle, cover: thumbnailOf(roomPic) })
}
