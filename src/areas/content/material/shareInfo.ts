/*
 * Makes the cards under which the feed or a single material is shared, with their words, picture
 * and address. Both exports go through one helper, where a material settles the picture and the
 * address, and the page address counts just where there is no material.
 */
import type { Sharer } from '@/areas/share/links'
import type { Material } from '@/common/api/content/materials'
import { pageAddress } from '@/common/method/url'
import { toShareCard } from '../community/sharing'
import { materialAddress } from './rows'

/** A text has none. */
const pictureOf = ({ type = 'text', image, video, article }: Material) =>
  ({ image: image?.[0]?.pic_thumb, video: video?.cover, article: article?.image_url, text: undefined })[type]

const toInfo = (sharer: Sharer, words: string, material?: Material, page?: string) =>
  toShareCard(sharer, {
    words,
    imageUrl: material && pictureOf(material),
    name: 'dynamics',
    url: material ? materialAddress(material.moment_id) : page,
  })

/** The feed shares the material that it remembers, else itself. */
export function feedShareInfo(
  sharer: Sharer,
  feed: { material?: Material; isPage?: boolean; tagId?: string },
) {
  const { material, isPage, tagId } = feed
  // A feed that isn't a page has no address of its own, so without a material its card gets no
  // url.
  const page = isPage ? pageAddress('/pages/dynamics/index', tagId ? { tagId } : {}) : undefined
  return toInfo(sharer, '邀请您查看更多素材，了解从这里开始。', material, page)
}

export const detailShareInfo = (sharer: Sharer, material: Material) =>
  toInfo(sharer, '给您分享一条素材，快来看看吧', material)
