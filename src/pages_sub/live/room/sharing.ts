import { reactive, ref } from 'vue'
import { roomAddress, withSharer } from '@/areas/live/links'
import { serverNow } from '@/common/clock'
import { pageAddress } from '@/common/method'
import { useApp } from '@/common/services'
import { platform } from '@/platform'
import { type ShareInfo, usePage } from '@/platform/pages'
import type { RoomState } from './state'

export function useSharing(room: RoomState) {
  const { store, wechat } = useApp()
  const isOpen = ref(false)

  function shareInfo(): ShareInfo {
    const { roomId, companyId, pbId, res } = room
    const address = roomAddress({ roomId, companyId, ...(pbId ? { pbId } : { liveId: res?.liveId }) })
    const path = withSharer(store, address, { share_time: serverNow(), header: store.companyCode })
    return { title: res?.roomTitle, imageUrl: res?.roomPic, path }
  }
  usePage({ onShareAppMessage: shareInfo })

  /** 0 opens the panel and -1 closes it; 1 shares the card, 2 leads to the poster. */
  function showShare(kind: -1 | 0 | 1 | 2) {
    const { roomId, companyId, pbId, liveId } = room
    isOpen.value = kind === 0
    if (kind === 1) wechat.shareCard(shareInfo())
    if (kind === 2)
      platform.pages.navigateTo(pageAddress('/pages_sub/live/share', { roomId, companyId, pbId, liveId }))
  }

  return reactive({ isOpen, showShare })
}
