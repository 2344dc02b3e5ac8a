import { onMounted, type Ref } from 'vue'

const REACH = 50
/** Movements with a shorter pause between them belong to one gesture. */
const GESTURE_PAUSE = 500

/**
 * Tells when the user comes to the end of a scroller, and again once its content has been replaced or has
 * grown. Content that doesn't fill the screen can't be scrolled; there, trying to is enough.
 */
export function useReachBottom(scroller: Ref<HTMLElement | undefined>, reached: () => void) {
  let toldAt = 0
  let lastTry = 0
  let touchY = 0

  function onScroll() {
    if (!scroller.value) return
    const { scrollTop, scrollHeight, clientHeight } = scroller.value
    if (scrollHeight - scrollTop - clientHeight >= REACH) toldAt = 0
    else if (Math.abs(scrollHeight - toldAt) > REACH) {
      toldAt = scrollHeight
      reached()
    }
  }

  function tryOn(event: Event) {
    if (!scroller.value || scroller.value.scrollHeight > scroller.value.clientHeight) return
    const isNew = event.timeStamp - lastTry > GESTURE_PAUSE
    lastTry = event.timeStamp
    if (isNew) reached()
  }

  onMounted(() => {
    const element = scroller.value
    element?.addEventListener('scroll', onScroll, { passive: true })
    element?.addEventListener('wheel', (event) => event.deltaY > 0 && tryOn(event), { passive: true })
    element?.addEventListener(
      'touchstart',
      (event) => {
        touchY = event.touches[0]?.clientY ?? 0
      },
      { passive: true },
    )
    element?.addEventListener(
      'touchmove',
      (event) => {
        if (touchY - (event.touches[0]?.clientY ?? touchY) > REACH) tryOn(event)
      },
      { passive: true },
    )
  })
}
