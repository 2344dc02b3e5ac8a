import { POST_JSON_UNMASKED, QUIET_PUBLIC } from '@/common/ajax/options'
import type { Id } from '@/common/api'
import type { Services } from '@/common/services'
import { NO_PICTURE, pictureAddress } from '@/components/media/picture'
import type { ShareInfo } from '@/platform/pages'

/** Counts a share of a note, a material or an article. Nobody waits for it. */
export function recordShare({ $ajax }: Pick<Services, '$ajax'>, moment_id: Id, content_type?: 'node') {
  void $ajax(
    '/api/moment/share/create',
    { moment_id, content_type },
    { ...POST_JSON_UNMASKED, ...QUIET_PUBLIC },
  )
}

/** WeChat takes no card without a picture. */
export function sendCard({ wechat, store, CONFIG }: Services, info: ShareInfo) {
  const imageUrl =
    info.imageUrl || store.shop?.shop_logo || pictureAddress(NO_PICTURE, CONFIG.settings.staticHost)
  return wechat.shareCard({ ...info, imageUrl })
}
