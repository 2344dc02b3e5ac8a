const SOON_MS = 400
/** No phone is busy for longer. One that dates its touches wrongly would lose every tap but the first. */
const LATEST_MS = 3000
/** In pixels. So far apart two taps on the same button may be. */
const NEAR = 40

/** Here a second tap is meant: it chooses a word, skips, zooms or counts once more. */
const QUICK = 'input, textarea, video, [data-quick]'

/** A dialog with its mask. The page itself lies in none. */
const LAYER = '.v-popup, .v-popup-mask, .phone-layer'

let last: Touch | undefined
/** The layer that a mouse has clicked last. */
let clicked: Element | null | undefined
/** Where taps are passed over just now. */
let place: Touch | undefined
let until = 0

/** A busy phone tells late of a tap. By its own time, it may still be a quick one. Some date it into the future. */
function forgetOnceOver({ timeStamp }: Event) {
  const now = performance.now()
  if (Math.min(timeStamp, now) >= until || now >= until + LATEST_MS) place = undefined
}

/** A touch that is prevented makes no click. Mice, keys and screen readers click without one. */
function endTouch(event: TouchEvent) {
  forgetOnceOver(event)
  const touch = event.changedTouches[0]
  if (touch && place && Math.hypot(touch.clientX - place.clientX, touch.clientY - place.clientY) < NEAR) {
    if (event.cancelable) event.preventDefault()
    return
  }
  place = undefined
  last = touch
}
window.addEventListener('touchend', endTouch, true)

function stop(event: Event) {
  event.preventDefault()
  event.stopImmediatePropagation()
}

function endClick(event: PointerEvent) {
  const target = event.target instanceof Element ? event.target : undefined
  if (event.pointerType === 'mouse') {
    // The second click of a double click was meant for the layer of the first.
    const layer = target?.closest(LAYER)
    if (event.detail > 1 && layer !== clicked) stop(event)
    else clicked = layer
    return
  }
  forgetOnceOver(event)
  // A phone that was busy hears of both touches before it clicks for the first.
  if (place && event.detail > 1) stop(event)
  else if (target && !target.closest(QUICK)) passOverSecondTap()
}
window.addEventListener('click', endClick, true)

/**
 * Of two quick taps, the second isn't meant for what the first has brought there. Each tap sees to that itself. What
 * comes later calls this.
 */
export function passOverSecondTap() {
  place = last
  until = performance.now() + SOON_MS
}
