import { onMounted, onUnmounted, type Ref, ref } from 'vue'

/** Pulled this far it refreshes, and stays this far down while it does. */
export const PULL_HEIGHT = 50
const LIMIT = 90

interface Options {
  enabled(): boolean
  refresh(): void
}

/** The colour in which a page begins, `top` pixels down: a strip of it opens no gap between a head and its bar. */
export function headColour(scroller: HTMLElement, top: number): string {
  const frame = scroller.getBoundingClientRect()
  let element = document.elementFromPoint(frame.x + frame.width / 2, frame.y + top + 1)
  for (; element && scroller.contains(element); element = element.parentElement) {
    const { backgroundColor, backgroundImage } = getComputedStyle(element)
    const colour = backgroundImage.match(/rgba?\([^)]+\)/)?.[0] ?? backgroundColor
    if (!/, 0\)$/.test(colour)) return colour
  }
  return ''
}

const isScrolled = (target: EventTarget) => target instanceof Element && target.scrollTop > 0

/** The pull-down gesture, while all that scrolls under the finger stands at its top. Gives how far it is pulled. */
export function usePullDown(scroller: Readonly<Ref<HTMLElement | null | undefined>>, options: Options) {
  const pulled = ref(0)
  let start: { x: number; y: number } | undefined

  function onStart(event: TouchEvent) {
    const touch = event.touches[0]
    const atTop = !event.composedPath().some(isScrolled)
    start = touch && event.touches.length === 1 && atTop && options.enabled() ? point(touch) : undefined
  }

  function onMove(event: TouchEvent) {
    const touch = event.touches[0]
    if (!start || !touch) return
    const down = touch.clientY - start.y
    const aside = Math.abs(touch.clientX - start.x)
    // A list inside this one may have taken the gesture.
    if (!pulled.value && (down <= 0 || aside > down || event.defaultPrevented)) {
      start = undefined
      return
    }
    if (event.cancelable) event.preventDefault()
    pulled.value = Math.max(0, LIMIT * (1 - Math.exp(-down / (2 * LIMIT))))
  }

  function onEnd() {
    if (!start) return
    start = undefined
    if (pulled.value >= PULL_HEIGHT) options.refresh()
    pulled.value = 0
  }

  const point = (touch: Touch) => ({ x: touch.clientX, y: touch.clientY })

  onMounted(() => {
    const element = scroller.value
    if (!element) return
    element.addEventListener('touchstart', onStart, { passive: true })
    element.addEventListener('touchmove', onMove, { passive: false })
    element.addEventListener('touchend', onEnd)
    element.addEventListener('touchcancel', onEnd)
  })
  onUnmounted(() => {
    start = undefined
  })

  return pulled
}
