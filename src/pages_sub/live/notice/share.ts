import { thumbnailOf, withSharer } from '@/areas/live/links'
import type { PosterData } from '@/areas/share/poster'
import { getPosterBase } from '@/areas/share/poster/base'
import type { LivePreview } from '@/common/api/live/records'
import { pageAddress } from '@/common/method/url'
import type { Services } from '@/common/services'

export function shareInfo({ store }: Services, { id, companyId, roomTitle, roomPic }: LivePreview) {
  const address = pageAddress('/pages_sub/live/notice', { companyId, id })
  const path = withSharer(store, address, { header: store.queryVal?.header, share_time: Date.now() })
  return { title: roomTitle, imageUrl: thumbnailOf(roomPic), path }
}

export async function getPoster(services: Services, preview: LivePreview): Promise<PosterData> {
  const { id, companyId = '', roomTitle, roomPic } = preview
  const base = await getPosterBase(services, 'live', { company_id: companyId, notice_id: id })
  return { ...base, title: roomTitle, titleRows: 4, cover: thumbnailOf(roomPic) }
}
