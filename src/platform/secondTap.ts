const SOON_MS = 400
/** No phone is busy for longer. One that dates its touches wrongly would lose every tap but the first. */
const LATEST_MS = 3000
/** In pixels. So far apart two taps on the same button may be. */
const NEAR = 40

/** Here a second tap is meant: it chooses a word, skips, zooms or counts once more. */
const QUICK = 'input, textarea, video, [data-quick]'

let last: Touch | undefined
/** Where taps are passed over until then. A mouse has no such place: `detail` counts its clicks at one. */
let place: Touch | undefined
let until = 0

/** A busy phone tells late of a tap. By its own time, it may still be a quick one. Some date it into the future. */
function isSoon({ timeStamp }: Event) {
  const now = performance.now()
  return Math.min(timeStamp, now) < until && now < until + LATEST_MS
}

/** A touch that is prevented makes no click. Mice, keys and screen readers click without one. */
function endTouch(event: TouchEvent) {
  const touch = event.changedTouches[0]
  const isNear =
    touch && place && Math.hypot(touch.clientX - place.clientX, touch.clientY - place.clientY) < NEAR
  if (isNear && isSoon(event)) {
    if (event.cancelable) event.preventDefault()
    return
  }
  until = 0
  last = touch
}
window.addEventListener('touchend', endTouch, true)

function endClick(event: MouseEvent) {
  // Of a mouse, or of a phone that was busy and hears of both touches before it clicks for the first.
  if (event.detail > 1 && isSoon(event)) {
    event.preventDefault()
    event.stopImmediatePropagation()
    return
  }
  // The first at a place, so the mouse has moved on.
  if (event.detail === 1) until = 0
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
