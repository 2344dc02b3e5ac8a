import { onScopeDispose, watch } from 'vue'
import { useApp } from '@/common/services'
import { LOGIN_PAGE } from '@/common/store/login'
import { useTimer } from '@/components/time/timers'
import { platform } from '@/platform'
import type { NetworkType } from '@/platform/device'
import { usePage } from '@/platform/pages'
import { isHosting, type RoomState } from './state'

interface Steps {
  load(): void
  isSameLogin(): boolean
  /** Somebody has signed in meanwhile: the role and what they follow may be others. */
  loadAnew(): void
  /** The user has come back to a loaded room. */
  resume(): void
  connect(): void
  disconnect(): void
  /** These two only for an anchor who is on air. */
  onBackKey(): void
  onOffline(): void
}

const FIRST_LOAD_MS = 3000

/** When the room loads, rests and goes on. */
export function useLifecycle(room: RoomState, steps: Steps) {
  const { store } = useApp()
  const { device, pages } = platform
  const [firstLoadTimer, reconnecting] = [useTimer(), useTimer()]
  let firstLoad = true
  let isHidden = false
  /** It was hidden and hasn't gone on yet. */
  let isResting = false

  function goOn() {
    if (firstLoad || isHidden || !isResting) return
    isResting = false
    if (!steps.isSameLogin()) return steps.loadAnew()
    if (!room.res) return
    steps.resume()
    reconnecting.start(steps.connect, 500)
  }

  function endFirstLoad() {
    firstLoad = false
    goOn()
  }

  const { entry } = usePage({
    onLoad: () => firstLoadTimer.start(endFirstLoad, FIRST_LOAD_MS),
    onReady: steps.load,
    onShow() {
      isHidden = false
      device.keepScreenOn(true)
      goOn()
    },
    onHide() {
      isHidden = isResting = true
      reconnecting.stop()
      if (!room.currentAnchor) steps.disconnect()
    },
    onUnload() {
      device.keepScreenOn(false)
      // The next room isn't a visit by the same shared link, unless this one has only led on to it, or to the login.
      const isForLogin = pages.current()?.route === LOGIN_PAGE
      if (!isHidden && !isForLogin && room.res && store.queryVal?.invite_code)
        store.setVal({ key: 'queryVal/_firstData', val: false })
    },
  })

  watch(
    () => isHosting(room),
    (isOn, _, onOff) => isOn && onOff(pages.onBackPress(steps.onBackKey, entry)),
  )
  let network: NetworkType | undefined
  device.networkType().then((type) => (network ??= type))
  onScopeDispose(
    device.onNetworkChange((type) => {
      // A browser also tells of each new estimate of the speed.
      if (type === network) return
      network = type
      if (type === 'none') return void (isHosting(room) && steps.onOffline())
      // A socket of the network before may be dead, and still call itself open.
      if (room.res && !room.overPage && (!isHidden || room.currentAnchor)) steps.connect()
    }),
  )
}
