import { invitationLink } from '@/areas/share/links'
import { OPEN_ID } from '@/common/navigator/placeholders'
import type { Services } from '@/common/services'
import type { ShareInfo } from '@/platform/pages'

/** What a shown page posts to set its share card. */
export interface PageMessage {
  type?: string
  obj?: { title?: string; imageUrl?: string; path?: string }
}

/** The last text that a page has posted, when it is a record. */
export function readMessage(texts: string[]): PageMessage | undefined {
  try {
    const message = JSON.parse(texts.at(-1) ?? '')
    return message && typeof message === 'object' ? message : undefined
  } catch {
    return undefined
  }
}

/** The share card of a page shown in the app: it opens the same page for the receiver, in the app. */
export function toShareCard(
  { store, METHOD }: Services,
  address: string,
  message: PageMessage | undefined,
): ShareInfo {
  const asked = message?.type === 'share' ? message.obj : undefined
  let path = address
  if (asked?.path) {
    // The receiver's own id takes the place of the sharer's.
    const ids = Object.entries(METHOD.parse_url(address)).filter(([, value]) => value === OPEN_ID)
    path = ids.length ? METHOD.getParmsUrl(asked.path, Object.fromEntries(ids)) : asked.path
  }
  const page = `/pages/home/webview?src=${encodeURIComponent(path)}`
  return {
    title: asked?.title || store.shop?.share_title || '',
    imageUrl: asked?.imageUrl || store.shop?.cover || '',
    path: invitationLink(store, page),
  }
}
