/*
 * Builds what is shared of a room and drives the share panel. The page's own share hook and the
 * card button use the same `shareInfo`, which reads the room at the moment of sharing, so a record
 * that loaded later is included.
 */
import { reactive, ref } from 'vue'
import { roomAddress, withSharer } from '@/areas/live/links'
import { serverNow } from '@/common/clock'
import { pageAddress } from '@/common/method'
import { useApp } from '@/common/services'
import { platform } from '@/platform'
import { type ShareInfo, usePage } from '@/platform/pages'
import type { RoomState } from './state'

/** What `showShare` does: with the panel, or by what the user has chosen there. */
export const SHARE = { close: -1, open: 0, card: 1, poster: 2 } as const

export function useSharing(room: RoomState) {
  const { store, wechat } = useApp()
  const isOpen = ref(false)

  function shareInfo(): ShareInfo {
    const { roomId, companyId, pbId, res } = room
    // A playback is addressed by its own id, a live by the id in the loaded record.
    const address = roomAddress({ roomId, companyId, ...(pbId ? { pbId } : { liveId: res?.liveId }) })
    const path = withSharer(store, address, { share_time: serverNow() })
    return { title: res?.roomTitle, imageUrl: res?.roomPic, path }
  }
  usePage({ onShareAppMessage: shareInfo })

  function showShare(what: (typeof SHARE)[keyof typeof SHARE]) {
    const { roomId, companyId, pbId, liveId } = room
    // Any choice but `open` closes the panel, so card and poster need no separate close.
    isOpen.value = what === SHARE.open
    if (what === SHARE.card) wechat.shareCard(shareInfo())
    if (what === SHARE.poster)
      platform.pages.navigateTo(pageAddress('/pages_sub/live/share', { roomId, companyId, pbId, liveId }))
  }

  return reactive({ isOpen, showShare })
}
