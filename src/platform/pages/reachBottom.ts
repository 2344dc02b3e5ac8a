import { onMounted, type Ref } from 'vue'

const REACH = 50
/** Turns of the wheel with a shorter pause between them belong together. */
const WHEEL_PAUSE = 500

/**
 * Tells when the user comes to the end of a scroller, and again once its content has been replaced or has
 * grown. Content that doesn't fill the screen can't be scrolled; there, trying to is enough.
 */
export function useReachBottom(scroller: Readonly<Ref<HTMLElement | null | undefined>>, reached: () => void) {
  let toldAt = 0
  let lastWheel = 0
  let touchedAt: number | undefined

  function onScroll() {
    if (!scroller.value) return
    const { scrollTop, scrollHeight, clientHeight } = scroller.value
    if (scrollHeight - scrollTop - clientHeight >= REACH) toldAt = 0
    else if (Math.abs(scrollHeight - toldAt) > REACH) {
      toldAt = scrollHeight
      reached()
    }
  }

  function onTry() {
    if (scroller.value && scroller.value.scrollHeight <= scroller.value.clientHeight) reached()
  }

  function onWheel({ deltaY, timeStamp }: WheelEvent) {
    if (deltaY > 0 && timeStamp - lastWheel > WHEEL_PAUSE) onTry()
    lastWheel = timeStamp
  }

  function onTouchStart(event: TouchEvent) {
    touchedAt = event.touches[0]?.clientY
  }

  function onTouchMove(event: TouchEvent) {
    const y = event.touches[0]?.clientY
    if (touchedAt === undefined || y === undefined || touchedAt - y < REACH) return
    touchedAt = undefined
    onTry()
  }

  onMounted(() => {
    const passive = { passive: true }
    scroller.value?.addEventListener('scroll', onScroll, passive)
    scroller.value?.addEventListener('wheel', onWheel, passive)
    scroller.value?.addEventListener('touchstart', onTouchStart, passive)
    scroller.value?.addEventListener('touchmove', onTouchMove, passive)
  })
}
