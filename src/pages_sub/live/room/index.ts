/*
 * Joins the parts of a live room around one shared `room` state made from the page's query. The
 * lifecycle starts the loading; a loaded record fills shelves and chat and then opens the socket,
 * whose messages go through `receive` back to the parts. A renewal only adds what was missed,
 * while re-entering closes the socket, drops the player and loads anew. The parts are built in
 * order of need, and callbacks to later ones are wrapped in functions.
 */
import type { Ref } from 'vue'
import type VAuth from '@/areas/account/vAuth.vue'
import type { PanelOptions } from '@/areas/live/panel'
import type { Id } from '@/common/api'
import type { LiveRoom } from '@/common/api/live/records'
import type { CouponPush } from '@/common/api/live/socket'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import type VModal from '@/components/dialog/vModal.vue'
import type { Placed } from '@/components/page/placed'
import { useRepeat } from '@/components/time/timers'
import { platform } from '@/platform'
import type { Player, Pusher } from '@/platform/media/types'
import { usePage } from '@/platform/pages'
import { useChat } from './chat'
import { useClosing } from './closing'
import { useExits } from './exits'
import { useFollowing } from './following'
import { useLifecycle } from './lifecycle'
import { useLikes } from './likes'
import { createReceiver } from './receiving'
import { useRecord } from './record'
import { useSharing } from './sharing'
import { useShelves } from './shelves'
import { EVENT, useSocket } from './socket'
import { createRoomState, isHosting } from './state'
import { useVideo } from './video'

/** A socket that opens so soon after the room has loaded has missed next to nothing. Thousands enter at once. */
const FRESH_MS = 2000
const SAMPLE_COUPON = { couponId: 20000535, showDuration: 5 }

/**
 * Null while the view isn't mounted, which is why calls on these handles use `?.`.
 */
type View<Handle> = Readonly<Ref<Handle | null>>

/** The views and dialogs of the page that a room acts on. */
interface RoomViews {
  player: View<Player>
  pusher: View<Pusher>
  coupon: View<{ show(coupon: CouponPush): void }>
  panel: View<{ show(options?: PanelOptions): void; hide(): void }>
  dialog: Placed<typeof VModal>
  auth: Placed<typeof VAuth>
}

/** Puts the parts of a room together. */
export function useRoom({ player, pusher, coupon, panel, dialog, auth }: RoomViews) {
  const { token } = useApp()
  const { entry } = usePage()
  const room = createRoomState(entry.query)

  function offerCoupon(push: CouponPush) {
    coupon.value?.show(push)
    // Only a push that names its coupon is noted on the record. The general offers of `onLoaded`
    // and `onRenewed` carry no id and leave the list as it is.
    if (room.res && push.couponId)
      room.res.pushedCouponIds = [...(room.res.pushedCouponIds ?? []), push.couponId]
  }

  let loadedAt = 0
  const exits = useExits(room, dialog)
  const video = useVideo(room, player, pusher)
  // `receive` and `renew` are constants declared further down. Passing them directly would throw
  // during setup, so both are reached through functions that run later.
  const socket = useSocket(
    room,
    (message) => receive(message),
    () => Date.now() - loadedAt > FRESH_MS && renew(),
  )
  const { connectSocket, sendMessage, closeSocket } = socket
  const likes = useLikes(room, sendMessage)
  // Closing an open chat input also runs `likes.clear`, so the likes must exist before the chat.
  const chat = useChat(room, sendMessage, likes.clear)
  const shelves = useShelves(room, socket, panel, () => renew())
  const following = useFollowing(room, auth)
  const closing = useClosing(room, exits, video.stop)
  const sharing = useSharing(room)
  const { getDetail, renew, failure, isSameLogin } = useRecord(room, exits, {
    onPlayable: video.startVideo,
    onLoaded,
    onRenewed,
    // The anchor gets a dialog that leads on to ending the live. For a viewer it is handled as if
    // the socket had brought the end.
    onMissedEnd: () =>
      room.currentAnchor ? closing.showEnd('直播已结束') : receive({ eventType: EVENT.ended }),
    reEnter,
  })
  const receive = createReceiver(room, {
    chat,
    likes,
    shelves,
    video,
    exits,
    closeSocket,
    showEnd: closing.showEnd,
    offerCoupon,
    reEnter,
  })

  // The second argument supplies the coupons already known. With 5 known and 5 and 8 in the new
  // record, 8 is new and the viewer gets an offer.
  function onRenewed(record: LiveRoom, { pushedCouponIds: known = [] }: LiveRoom, askedAt: number) {
    shelves.fill(record)
    chat.catchUp(record, askedAt)
    // The default covers a missing list and `?.` a null one; in both cases every coupon counts as
    // new.
    const isNew = (id: Id) => !known?.some((other) => isSameId(other, id))
    if (room.currentAnchor === false && record.pushedCouponIds?.some(isNew)) offerCoupon({ showDuration: 0 })
  }

  // Without a login there is no socket to tell that the live has ended. Thousands lose the picture at once.
  useRepeat(renew, 8000 + Math.random() * 8000, () => video.wasBroken && !token.token)

  function onLoaded(record: LiveRoom) {
    // Set before the socket is opened, as its opening is measured against this time to decide on a
    // renewal.
    loadedAt = Date.now()
    shelves.fill(record)
    chat.fill(record)
    // A viewer connects only while the page is shown; the anchor connects in any case.
    if (room.currentAnchor || entry.state.shown) connectSocket()
    following.restart()
    // The comparison with `false` is strict, so neither an anchor nor somebody whose role isn't
    // set gets the offer.
    if (room.currentAnchor === false && record.pushedCouponIds?.length) offerCoupon({ showDuration: 0 })
  }

  // Socket and player go first, so nothing of the old session runs on beside the new load.
  // `onLoaded` connects again.
  function loadAnew() {
    closeSocket()
    video.dropPlayer()
    return getDetail()
  }

  // The toast depends on the result of the load, so a failed one isn't announced as a success.
  async function reEnter() {
    if (await loadAnew()) platform.feedback.toast('刷新成功')
  }

  // A host is asked before leaving, since that ends the live; everybody else just goes back.
  const allBackBtn = () => (isHosting(room) ? closing.closeLive() : exits.backPage())

  // Any non-empty `test` in the query sets up an anchor's room with an empty record. No lifecycle
  // is attached, so nothing is loaded and only the sample coupon is shown.
  if (entry.query.test) {
    Object.assign(room, { res: {}, currentAnchor: true })
    usePage({ onReady: () => offerCoupon(SAMPLE_COUPON) })
  } else {
    useLifecycle(room, {
      load: getDetail,
      isSameLogin,
      // A live is entered from scratch. A recording keeps its player and only has its record
      // loaded again.
      loadAnew() {
        if (!room.pbId) return loadAnew()
        // In a recording, whoever has signed in is a viewer as before, and watches on.
        video.resume()
        getDetail()
      },
      // The picture goes on at once, without waiting for the renewal that fetches what has
      // changed.
      resume() {
        video.resume()
        renew()
      },
      connect: connectSocket,
      disconnect: closeSocket,
      onBackKey: allBackBtn,
      // Confirming enters the room anew, through the same steps as a manual refresh.
      onOffline: () =>
        exits
          .dealDialog({ title: '网络状况不佳，请移至网络好的地段去直播', confirm: '重新加载' })
          .done(reEnter),
    })
  }

  return {
    room,
    failure,
    exits,
    video,
    likes,
    chat,
    shelves,
    following,
    closing,
    sharing,
    reEnter,
    allBackBtn,
  }
}
