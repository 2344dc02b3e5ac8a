import './layer.css'
import { type Component, h, render } from 'vue'
import { platform } from '../current'
import { holdFocus } from '../focus'
import { screen } from '../screen'

const LEAVING = 200

/**
 * Shows a component over the pages until it emits "done", and resolves with the value given there:
 * undefined when the user left without an answer. For `leaving` milliseconds it fades.
 */
export function present<T>(
  component: Component,
  props: Record<string, unknown> = {},
  leaving = LEAVING,
): Promise<T | undefined> {
  const layer = document.createElement('div')
  layer.className = 'phone-layer'
  screen().append(layer)
  const opener = document.activeElement
  return new Promise((resolve) => {
    const finish = (answer?: T) => {
      // What fades still takes clicks.
      if (layer.matches('.leaving')) return
      resolve(answer)
      releaseFocus()
      stopBack()
      layer.classList.add('leaving')
      if (leaving) setTimeout(remove, leaving)
      else remove()
    }
    function remove() {
      render(null, layer)
      layer.remove()
    }
    const stopBack = platform.pages.onBackPress(() => finish())
    render(h(component, { ...props, onDone: finish }), layer)
    const releaseFocus = holdFocus(layer.querySelector('[aria-modal]') ?? layer, opener)
  })
}
