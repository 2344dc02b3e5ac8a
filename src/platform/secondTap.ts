const SOON_MS = 400
/** No phone is busy for longer. One that dates its touches wrongly would lose every tap but the first. */
const LATEST_MS = 3000
/** In pixels. So far apart two taps on the same button may be. */
const NEAR = 40

/** Here a second tap is meant: it chooses a word, skips, zooms or counts once more. */
const QUICK = 'input, textarea, video, [data-quick]'

let last: Touch | undefined
/** Where taps are passed over just now. */
let place: Touch | undefined
let until = 0

/** A busy phone tells late of a tap. By its own time, it may still be a quick one. Some date it into the future. */
function forgetOnceOver({ timeStamp }: Event) {
  const now = performance.now()
  if (Math.min(timeStamp, now) >= until || now >= until + LATEST_MS) place = undefined
}

/** A touch that is prevented makes no click. Mice, keys and screen readers click without one, and aren't held up. */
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

function endClick(event: PointerEvent) {
  if (event.pointerType === 'mouse') return
  forgetOnceOver(event)
  // A phone that was busy hears of both touches before it clicks for the first.
  if (place && event.detail > 1) {
    event.preventDefault()
    event.stopImmediatePropagation()
    return
  }
  if (event.target instanceof Element && !event.target.closest(QUICK)) passOverSecondTap()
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
