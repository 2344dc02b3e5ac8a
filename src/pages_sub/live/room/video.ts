import { type Ref, reactive, ref, shallowRef, watch } from 'vue'
import type { LiveRoom } from '@/common/api/live/records'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useTimer } from '@/components/time/timers'
import { platform } from '@/platform'
import type { Player, Pusher, PusherSettings, PusherState } from '@/platform/media/types'
import { usePlayback } from './playback'
import type { RoomState } from './state'

export interface RoomSettings extends Required<PusherSettings> {
  /** Start on the back camera. */
  cammeraBack: boolean
}

/** One delayed step on a view. Views load late, so a step that is due waits for its view. */
function useStep<View>(view: Readonly<Ref<View | null>>) {
  const timer = useTimer()
  const due = shallowRef<(view: View) => void>()
  watch([view, due], ([there, step]) => {
    if (!there || !step) return
    due.value = undefined
    step(there)
  })
  function cancel() {
    timer.stop()
    due.value = undefined
  }
  function after(ms: number, step: (view: View) => void) {
    cancel()
    timer.start(() => (due.value = step), ms)
  }
  return { after, cancel }
}

function hintOnce() {
  if (platform.storage.get('live_left')) return
  platform.feedback.toast('左滑屏幕清屏')
  platform.storage.set('live_left', 1)
}

/** The role, and the picture that goes with it. Player and pusher are drawn while they have an address. */
export function useVideo(
  room: RoomState,
  player: Readonly<Ref<Player | null>>,
  pusher: Readonly<Ref<Pusher | null>>,
) {
  const { store } = useApp()
  const [playerStep, pusherStep] = [useStep(player), useStep(pusher)]
  const playback = usePlayback(player)

  const playUrl = ref('')
  const pushURL = ref('')
  const settingObj = reactive<RoomSettings>({
    mirror: false,
    beauty: 6,
    whiteness: 6,
    mode: 'HD',
    minBitrate: 200,
    maxBitrate: 1200,
    cammeraBack: false,
  })
  const isSettingOpen = ref(false)
  /** The player can't get its picture. */
  const isBroken = ref(false)
  /** It couldn't at least once. Of a live that is over, some servers show the last seconds again and again. */
  const wasBroken = ref(false)
  let isPusherStarted = false
  let isOnBackCamera = false

  function cameraOriention() {
    if (!pusher.value) return
    isOnBackCamera = !isOnBackCamera
    pusher.value.switchCamera()
  }

  function startPusher() {
    if (isPusherStarted) return pusher.value?.resume()
    pusherStep.after(300, (view) => {
      view.stop()
      pusherStep.after(800, () => {
        isPusherStarted = true
        view.start()
        view.resume()
        if (settingObj.cammeraBack && !isOnBackCamera) cameraOriention()
      })
    })
  }

  function onPusherState(state: PusherState) {
    if (state !== 'failed') return
    isPusherStarted = false
    platform.feedback.toast('推流失败，请点击右上角刷新')
  }

  function startPlayer() {
    playback.reset()
    playerStep.after(500, (view) => view.play())
  }

  /** Of the quick and the full record, the first starts it. */
  function startVideo({ curAnchor, userId, pushUrl, pullUrl, videoUrl }: LiveRoom) {
    if (playUrl.value) return
    const isAnchor = !!curAnchor && !!userId && isSameId(userId, store.userInfo?.info.user_id)
    room.currentAnchor = room.pbId ? null : isAnchor
    playUrl.value = (room.pbId ? videoUrl : pullUrl) ?? ''
    if (room.currentAnchor) pushURL.value = pushUrl ?? ''
    else hintOnce()
    if (room.currentAnchor && !room.isObs) startPusher()
    else startPlayer()
  }

  function resume() {
    if (isPusherStarted) pusherStep.after(300, (view) => view.resume())
    else if (playback.isPlaying) player.value?.play()
  }

  /** A live that broke off comes back by itself. */
  function onPicture(picture: Parameters<typeof playback.loadedmetadata>[0]) {
    isBroken.value = false
    playback.loadedmetadata(picture)
  }

  function dropPlayer() {
    playerStep.cancel()
    player.value?.stop()
    isBroken.value = wasBroken.value = false
    playUrl.value = ''
  }

  function stop() {
    dropPlayer()
    pusherStep.cancel()
    pusher.value?.stop()
    pushURL.value = ''
    isPusherStarted = isOnBackCamera = false
  }

  return reactive({
    playUrl,
    pushURL,
    settingObj,
    isSettingOpen,
    isBroken,
    wasBroken,
    playback,
    startVideo,
    resume,
    dropPlayer,
    stop,
    cameraOriention,
    onPusherState,
    settingSelect: () => (isSettingOpen.value = true),
    onPicture,
    onPlayerError: () => (isBroken.value = wasBroken.value = true),
  })
}

export type Video = ReturnType<typeof useVideo>
