import { reactive, ref, shallowRef } from 'vue'
import type VAuth from '@/areas/account/vAuth.vue'
import type { Id } from '@/common/api'
import type { LivePlayback } from '@/common/api/live/records'
import { useApp } from '@/common/services'
import { rememberForUser } from '@/common/store/memory'
import { useAction } from '@/components/action/action'
import type { Placed } from '@/components/page/placed'
import { useTimer } from '@/components/time/timers'
import { platform } from '@/platform'
import { useFollows } from '../home/follow'
import type { RoomState } from './state'

/** What `doDialog` does with the anchor's card, and with the prompt to follow. */
export const DIALOG = { openCard: 1, closeCard: 2, closePrompt: 3 } as const

const PROMPT_AFTER_MS = 30_000
const PROMPT_SECONDS = 5

/** Anchors whose prompt has been shown, and lives whose notices are wanted. */
const remembered = rememberForUser(() => ({ anchors: new Set<string>(), lives: new Set<string>() }))

/** Following the anchor, the prompt to do so, the anchor's card, and the notices of the live. */
export function useFollowing(room: RoomState, auth: Placed<typeof VAuth>) {
  const services = useApp()
  const { $ajax, token, goPage } = services
  const follow = useFollows(() => (room.res ? [room.res] : []))
  const timer = useTimer()
  /** The seconds that the prompt still shows. */
  const dyDialog = ref(0)
  const hasSub = ref(false)
  const isCardOpen = ref(false)
  /** Missing until they have come. */
  const playbacks = shallowRef<LivePlayback[]>()

  function countDown(seconds: number) {
    dyDialog.value = seconds
    if (seconds) timer.start(() => countDown(seconds - 1), 1000)
  }

  function clearSubDialog() {
    timer.stop()
    dyDialog.value = 0
  }

  /** After each load of the record. */
  function restart() {
    const { curAnchor, isSubscribe, userId } = room.res ?? {}
    clearSubDialog()
    // It failed for want of a login. Without one, it would lead there unasked.
    if (isCardOpen.value && !playbacks.value && token.token && userId) loadCard(userId)
    hasSub.value = !!isSubscribe && remembered(services).lives.has(String(room.liveId))
    if (curAnchor || isSubscribe || remembered(services).anchors.has(String(userId))) return
    timer.start(() => {
      remembered(services).anchors.add(String(userId))
      if (!room.res?.isSubscribe) countDown(PROMPT_SECONDS)
    }, PROMPT_AFTER_MS)
  }

  /** Leads a visitor to the login, which returns to the room. */
  function checkLogin(): boolean {
    if (!token.token) goPage('/pages/login/index?back=1')
    return !!token.token
  }

  const subscribeBo = useAction(async ({ ask }, wantsNotices?: boolean) => {
    const { res } = room
    if (!res?.userId || !checkLogin()) return
    if (wantsNotices || res.isSubscribe) {
      await ask(auth.value?.subscribe('live'))
      platform.feedback.toast('订阅成功', { icon: 'success' })
      remembered(services).lives.add(String(room.liveId))
      hasSub.value = true
      return
    }
    await follow(res)
  })

  const loadCard = useAction(async (_, userId: Id) => {
    playbacks.value = undefined
    playbacks.value = (await $ajax('/api/live/home/info', { userId }).promise()).data?.playback ?? []
  })

  function doDialog(what: (typeof DIALOG)[keyof typeof DIALOG]) {
    if (what === DIALOG.closePrompt) return clearSubDialog()
    const userId = room.res?.userId
    isCardOpen.value = what === DIALOG.openCard && !!userId
    if (isCardOpen.value && userId) loadCard(userId)
  }

  return reactive({
    dyDialog,
    hasSub,
    isCardOpen,
    playbacks,
    loadCard,
    restart,
    doDialog,
    checkLogin,
    subscribeBo,
  })
}

export type Following = ReturnType<typeof useFollowing>
