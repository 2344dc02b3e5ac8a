import type { Directive } from 'vue'

const LONG_MS = 450

interface Pressed extends HTMLElement {
  longPress?: () => void
  pressTimer?: number
}

/** Keys, screen readers and code click without a detail. */
function swallow(event: MouseEvent) {
  if (event.detail) event.stopPropagation()
}

/** A mouse clicks when the press ends, and an iPhone a little later, on whatever has appeared there by then. */
function swallowClick() {
  window.addEventListener('click', swallow, true)
  const stop = () => window.removeEventListener('click', swallow, true)
  window.addEventListener('pointerdown', stop, { capture: true, once: true })
}

/** Calls its value when the user keeps a finger on the element. The end of that is no tap. */
export const vLongPress: Directive<Pressed, () => void> = {
  mounted(element, { value }) {
    element.longPress = value
    element.addEventListener('pointerdown', () => {
      clearTimeout(element.pressTimer)
      element.pressTimer = window.setTimeout(() => {
        swallowClick()
        element.longPress?.()
      }, LONG_MS)
    })
    // "pointercancel": the finger scrolls.
    for (const end of ['pointerup', 'pointercancel', 'pointerleave'])
      element.addEventListener(end, () => clearTimeout(element.pressTimer))
    element.addEventListener('contextmenu', (event) => event.preventDefault())
  },
  updated(element, { value }) {
    element.longPress = value
  },
  beforeUnmount(element) {
    clearTimeout(element.pressTimer)
  },
}
