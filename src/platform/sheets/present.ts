import './layer.css'
import { type Component, h, render } from 'vue'
import { platform } from '..'
import { screen } from '../screen'

const LEAVING = 200

/**
 * Shows a component over the pages until it emits "done", and resolves with the value given there:
 * undefined when the user left without an answer.
 */
export function present<T>(
  component: Component,
  props: Record<string, unknown> = {},
): Promise<T | undefined> {
  const layer = document.createElement('div')
  layer.className = 'phone-layer'
  screen().append(layer)
  return new Promise((resolve) => {
    const finish = (answer?: T) => {
      resolve(answer)
      window.removeEventListener('keydown', onKey)
      stopBack()
      layer.classList.add('leaving')
      setTimeout(() => {
        render(null, layer)
        layer.remove()
      }, LEAVING)
    }
    const onKey = (event: KeyboardEvent) => {
      if (event.key === 'Escape') finish()
    }
    const stopBack = platform.pages.onBackPress(() => finish())
    window.addEventListener('keydown', onKey)
    render(h(component, { ...props, onDone: finish }), layer)
  })
}
