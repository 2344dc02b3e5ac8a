import { type Sharer, shareLink, sharerName } from '@/areas/share/links'
import type { ShareInfo } from '@/platform/pages'

interface Shared {
  /** Follows the sharer's nickname. */
  words: string
  /** Else the shop's cover. */
  imageUrl?: string
  name?: string
  url?: string
}

/** The card of what the user shares just now; none until the shop has loaded. */
export function toShareCard(store: Sharer, { words, imageUrl, ...target }: Shared): ShareInfo | undefined {
  if (!store.shop) return undefined
  return {
    title: sharerName(store) + words,
    imageUrl: imageUrl || store.shop.cover,
    path: shareLink(store, target),
  }
}
