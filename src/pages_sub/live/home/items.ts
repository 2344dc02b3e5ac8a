/*
 * Turns previews, rooms and playbacks into one union tagged by `_status`, so that a single list
 * can hold all three. `itemAddress` reads the tag to choose an address, and `itemCard` puts the
 * sharer onto that address.
 */
import { playbackAddress, previewAddress, roomAddress, thumbnailOf, withSharer } from '@/areas/live/links'
import type { LiveSubscription } from '@/common/api/live/home'
import type { LivePlayback, LivePreview, LiveRoom } from '@/common/api/live/records'
import { serverNow } from '@/common/clock'
import type { Services } from '@/common/services'

export const PREVIEW = 0
export const ON_AIR = 1
export const PLAYBACK = 2

export interface PreviewItem extends LivePreview {
  _status: typeof PREVIEW
  /** When its count-down ends, by this phone's clock; none for one that is due. */
  until?: number
}

/** What a list of lives shows. */
export type LiveItem =
  PreviewItem | (LiveRoom & { _status: typeof ON_AIR }) | (LivePlayback & { _status: typeof PLAYBACK })

export function previewItem(preview: LivePreview): PreviewItem {
  const { liveSecond = 0 } = preview
  // The seconds left become a fixed moment in milliseconds: 90 with the clock at 1,000,000 gives
  // 1,090,000.
  return { ...preview, _status: PREVIEW, until: liveSecond > 0 ? serverNow() + liveSecond * 1000 : undefined }
}

export const roomItem = (room: LiveRoom): LiveItem => ({ ...room, _status: ON_AIR })
export const playbackItem = (playback: LivePlayback): LiveItem => ({ ...playback, _status: PLAYBACK })

export const subscriptionItems = (rows: LiveSubscription[]) =>
  rows.flatMap(({ subscribe, playback, preacquaint }): LiveItem | never[] => {
    // The order decides: a live with status 1 wins over a playback, and a playback over a preview.
    // A row with none of them gives an empty array, which `flatMap` drops.
    if (subscribe?.status === 1) return roomItem(subscribe)
    if (playback) return playbackItem(playback)
    return preacquaint ? previewItem(preacquaint) : []
  })

export const hasBegun = ({ roomId, liveId }: LivePreview) => !!roomId && !!liveId

export function itemAddress(item: LiveItem) {
  if (item._status === PREVIEW) return previewAddress(item)
  return item._status === PLAYBACK ? playbackAddress(item) : roomAddress(item)
}

export const itemCard = (store: Services['store'], item: LiveItem, share_time?: number) => ({
  title: item.roomTitle,
  imageUrl: thumbnailOf(item.roomPic),
  path: withSharer(store, itemAddress(item), { share_time }),
})
