/*
 * Plays a long press on one element followed by clicks on another, as when a menu opens under the
 * finger. It checks which of those clicks get through to the button.
 */
import { expect, test, vi } from 'vitest'
import { defineComponent, h, withDirectives } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { vLongPress } from './longPress'

test("a long press' own click, however late, is no tap on what has appeared; the next tap and keys count", () => {
  vi.useFakeTimers()
  const [press, tap] = [vi.fn(), vi.fn()]
  const row = defineComponent(() => () => [
    withDirectives(h('p'), [[vLongPress, press]]),
    h('button', { onClick: tap }),
  ])
  const { element } = mountComponent(row, freshServices().services)
  const [held, opened] = element.querySelectorAll('p, button')
  const send = (target: Element | undefined, type: string, detail = 0) =>
    target?.dispatchEvent(new PointerEvent(type, { bubbles: true, detail }))

  send(held, 'pointerdown')
  // Past the 450 ms after which a press counts as long.
  vi.advanceTimersByTime(500)
  expect(press).toHaveBeenCalledOnce()
  send(held, 'pointerup')
  vi.advanceTimersByTime(100)
  send(opened, 'click', 1)
  expect(tap).not.toHaveBeenCalled()
  // A detail of 0 marks a click from keys or code, which passes even while pointer clicks are
  // being swallowed.
  send(opened, 'click')
  expect(tap).toHaveBeenCalledTimes(1)
  // A new press ends the swallowing, so the click after it counts.
  send(opened, 'pointerdown')
  send(opened, 'click', 1)
  expect(tap).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})
