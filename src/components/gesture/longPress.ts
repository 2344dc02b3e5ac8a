import type { Directive } from 'vue'

const LONG_MS = 450

interface Pressed extends HTMLElement {
  longPress?: () => void
  pressTimer?: number
}

const swallow = (event: Event) => event.stopPropagation()

/** With a mouse a click ends the press, wherever the pointer is by then; a finger gives none. */
function swallowClick() {
  window.addEventListener('click', swallow, { capture: true })
  const stop = () => setTimeout(() => window.removeEventListener('click', swallow, { capture: true }))
  for (const end of ['pointerup', 'pointercancel']) window.addEventListener(end, stop, { once: true })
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
