const SOON_MS = 400
/** In pixels. So far apart two taps on the same button may be. */
const NEAR = 40

/** What a tap unfolds, ticks, switches on or likes, a second one would take back. */
const TURNED = '[aria-expanded], [aria-checked], [aria-pressed]'

let last: Touch | undefined
/** Where taps are passed over just now. */
let place: Touch | undefined
let timer: ReturnType<typeof setTimeout> | undefined

/** A touch that is prevented makes no click. Mice, keys and screen readers click without one, and aren't held up. */
function endTouch(event: TouchEvent) {
  const touch = event.changedTouches[0]
  if (touch && place && Math.hypot(touch.clientX - place.clientX, touch.clientY - place.clientY) < NEAR) {
    if (event.cancelable) event.preventDefault()
    return
  }
  place = undefined
  last = touch
}
window.addEventListener('touchend', endTouch, true)

function endClick(event: MouseEvent) {
  // A phone that was busy hears of both touches before it clicks for the first.
  if (place && event.detail > 1) {
    event.preventDefault()
    event.stopImmediatePropagation()
    return
  }
  if (event.target instanceof Element && event.target.closest(TURNED)) passOverSecondTap()
}
window.addEventListener('click', endClick, true)

/** Of two quick taps, the second isn't meant for what the first has brought there. Whatever has come calls this. */
export function passOverSecondTap() {
  place = last
  clearTimeout(timer)
  timer = setTimeout(() => {
    place = undefined
  }, SOON_MS)
}
