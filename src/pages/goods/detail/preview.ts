import type { GoodsPicture } from '@/common/api/goods'
import { platform } from '@/platform'

/** Opens all of them at full size, on the tapped one. */
export function previewPictures(pictures: GoodsPicture[], tapped: GoodsPicture) {
  const addresses = pictures.map(({ pic_origin, pic_middle }) => pic_origin || pic_middle || '')
  platform.pickers.previewImages(addresses, Math.max(0, pictures.indexOf(tapped)))
}
