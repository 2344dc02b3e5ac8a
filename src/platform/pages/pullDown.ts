import { onMounted, onUnmounted, type Ref, ref } from 'vue'

/** Pulled this far it refreshes, and stays this far down while it does. */
export const PULL_HEIGHT = 50
const LIMIT = 90

interface Options {
  enabled(): boolean
  refresh(): void
}

/** A picture as its element shows it. */
function pictureIn(image: HTMLImageElement, { width, height }: DOMRect) {
  const scales = [width / image.naturalWidth, height / image.naturalHeight]
  const scaleOf = { cover: Math.max, contain: Math.min }[getComputedStyle(image).objectFit]
  const [x = 1, y = 1] = scaleOf ? scales.map(() => scaleOf(...scales)) : scales
  return { width: image.naturalWidth * x, height: image.naturalHeight * y }
}

/** So much higher, a picture shows in the whole strip what it begins with. */
const STRETCH = 100
/** Else a vector picture would keep its shape. */
const STRETCHABLE = '#svgView(preserveAspectRatio(none))'

/**
 * What a page begins with, `top` pixels down, be it a colour, a gradient or a picture: a strip of it opens no
 * gap between a head and its bar.
 */
export function headGround(scroller: HTMLElement, top: number): string {
  const frame = scroller.getBoundingClientRect()
  const layers: string[] = []
  for (const element of document.elementsFromPoint(frame.x + frame.width / 2, frame.y + top + 1)) {
    if (element === scroller) break
    if (!scroller.contains(element)) continue
    const box = element.getBoundingClientRect()
    if (box.width < frame.width - 1) continue
    const isPicture = element instanceof HTMLImageElement && element.naturalWidth > 0
    const { width, height } = isPicture ? pictureIn(element, box) : box
    const x = box.x - frame.x + (box.width - width) / 2
    const y = box.y - frame.y - top + (box.height - height) / 2
    const place = `${x}px ${y * STRETCH}px / ${width}px ${height * STRETCH}px no-repeat`
    const { backgroundColor, backgroundImage } = getComputedStyle(element)
    if (isPicture) layers.push(`url(${JSON.stringify(element.currentSrc + STRETCHABLE)}) ${place}`)
    if (backgroundImage !== 'none') layers.push(`${backgroundImage} ${place}`)
    layers.push(`linear-gradient(${backgroundColor}, ${backgroundColor})`)
    if (backgroundColor.startsWith('rgb(')) break
  }
  return layers.join(', ')
}

const isScrolled = (target: EventTarget) => target instanceof Element && target.scrollTop > 0
/** With two fingers. One then moves the page about. */
const isEnlarged = () => (window.visualViewport?.scale ?? 1) > 1

/** The pull-down gesture, while all that scrolls under the finger stands at its top. Gives how far it is pulled. */
export function usePullDown(scroller: Readonly<Ref<HTMLElement | null | undefined>>, options: Options) {
  const pulled = ref(0)
  let start: { x: number; y: number } | undefined

  function onStart(event: TouchEvent) {
    // A second finger ends the pull.
    pulled.value = 0
    const touch = event.touches[0]
    const atTop = !event.composedPath().some(isScrolled)
    const mayPull = event.touches.length === 1 && atTop && !isEnlarged() && options.enabled()
    start = touch && mayPull ? point(touch) : undefined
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
