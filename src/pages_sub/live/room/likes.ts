/*
 * Draws the floating hearts and keeps the room's like total in step. The user's taps raise the
 * total at once and are then sent; likes of others arrive as new totals, and the difference
 * decides how many hearts rise. Both ways end in `float`, which replaces the shared list.
 */
import { reactive, ref, shallowRef } from 'vue'
import type { LiveMessage } from '@/common/api/live/socket'
import { serverDate } from '@/common/clock'
import { isSameId } from '@/common/method/record'
import { getFoDate } from '@/common/method/time'
import { useApp } from '@/common/services'
import { useTimer } from '@/components/time/timers'
import { EVENT, type SendMessage } from './socket'
import type { RoomState } from './state'

export interface Heart {
  key: number
  /** One of four. */
  look: number
  /** Milliseconds until it shows and rises. */
  delay: number
  /** How far it drifts aside. */
  drift: number
}

const MOST_HEARTS = 60
const DROPPED_HEARTS = 30
const MOST_AT_ONCE = 10
const STEP_MS = 190

export function useLikes(room: RoomState, sendMessage: SendMessage) {
  const { $ajax, store } = useApp()
  const bounce = useTimer()
  const likeArr = shallowRef<Heart[]>([])
  const isBouncing = ref(false)
  let lastKey = 0

  function float(count: number) {
    const reach = room.currentAnchor ? 5 : 20
    // At most ten rise together: a gain of 25 gives 10 hearts, with delays from 0 to 1710 ms. A
    // negative count gives an empty batch.
    const batch = Array.from({ length: Math.min(count, MOST_AT_ONCE) }, (_, at) => ({
      key: ++lastKey,
      look: Math.floor(Math.random() * 4),
      delay: at * STEP_MS,
      drift: Math.round((Math.random() * 2 - 1) * reach),
    }))
    const held = likeArr.value
    // The ref is shallow, so only a new array is noticed. With 61 held, the oldest 30 go first.
    likeArr.value = [...held.slice(held.length > MOST_HEARTS ? DROPPED_HEARTS : 0), ...batch]
  }

  /** The user's own. Every tap counts. */
  function addLike() {
    const { res, roomId, pbId } = room
    if (!isBouncing.value) bounce.start(() => (isBouncing.value = false), 300)
    isBouncing.value = true
    if (res) res.likedNum = (Number(res.likedNum) || 0) + 1
    float(1)
    if (pbId) void $ajax('/api/live/playback/liked/:pbId', { pbId })
    else sendMessage({ roomId, eventType: EVENT.like, sendTime: getFoDate(serverDate()), likedNum: 1 })
  }

  /** The room's new total, from another user's like. */
  function hear({ fromId, likedNum }: LiveMessage, isTyping: boolean) {
    const { res } = room
    if (!res || (fromId && isSameId(fromId, store.userInfo?.info.user_id))) return
    // A total of 120 against 117 held gives 3 hearts; a late, lower total never turns the count
    // back.
    const gained = (Number(likedNum) || 0) - (Number(res.likedNum) || 0)
    if (gained > 0) res.likedNum = likedNum
    if (!isTyping) float(gained)
  }

  return reactive({ likeArr, isBouncing, addLike, hear, clear: () => (likeArr.value = []) })
}

export type RoomLikes = ReturnType<typeof useLikes>
