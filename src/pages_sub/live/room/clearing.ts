import { ref } from 'vue'
import type { RoomState } from './state'

const SWIPE = 100

/** A viewer swipes left for the bare picture, and right to get the rest back. */
export function useClearing(room: RoomState) {
  const hideSome = ref(false)
  let startX: number | undefined

  function startMove({ touches }: TouchEvent) {
    startX = touches.length === 1 && !room.currentAnchor ? touches[0]?.clientX : undefined
  }

  function endMove({ changedTouches }: TouchEvent) {
    const endX = changedTouches.length === 1 ? changedTouches[0]?.clientX : undefined
    const way = startX === undefined || endX === undefined ? 0 : startX - endX
    startX = undefined
    if (Math.abs(way) > SWIPE) hideSome.value = way > 0
  }

  return { hideSome, startMove, endMove }
}
