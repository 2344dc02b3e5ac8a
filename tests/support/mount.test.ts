/*
 * Checks that `mountComponent` lets one click reach both a button and the element around it,
 * straight after drawing.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { h } from 'vue'
import { mountComponent } from './mount'
import { freshServices } from './services'

it('lets a tap reach nested listeners in the millisecond in which they were drawn', () => {
  // Stops the date, so that drawing and tap share one stamp.
  vi.setSystemTime(Date.now())
  onTestFinished(() => void vi.useRealTimers())
  const [inner, outer] = [vi.fn(), vi.fn()]
  const row = { render: () => h('div', { onClick: outer }, h('button', { onClick: inner })) }
  mountComponent(row, freshServices().services).element.querySelector('button')?.click()
  expect(inner).toHaveBeenCalledOnce()
  expect(outer).toHaveBeenCalledOnce()
})
