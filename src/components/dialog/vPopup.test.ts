/*
 * Checks when the popup asks its page to close and when it listens for the back action. openPopup
 * plays the page: onUpdate:show writes the answer into the reactive props, and a Set holds the
 * back handlers, so its size tells whether the popup is listening.
 */
import { expect, it, vi } from 'vitest'
import { nextTick, shallowReactive } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import VPopup from './vPopup.vue'

function openPopup({ force = false } = {}) {
  const { services, pages } = freshServices()
  const handlers = new Set<() => void>()
  // Returns what takes the handler off again. The popup has to call it on closing and on
  // unmounting, or the Set doesn't become empty.
  pages.onBackPress.mockImplementation((handler) => {
    handlers.add(handler)
    return () => handlers.delete(handler)
  })
  const props = shallowReactive<Record<string, unknown>>({
    show: false,
    force,
    'onUpdate:show': vi.fn((on: boolean) => {
      props.show = on
    }),
  })
  const { unmount } = mountComponent(VPopup, services, { props })
  return {
    props,
    handlers,
    unmount,
    async open() {
      props.show = true
      await nextTick()
    },
    async goBack() {
      for (const handler of handlers) handler()
      await nextTick()
    },
  }
}

it('closes when the user goes back, and asks for nothing more', async () => {
  const { props, handlers, open, goBack } = openPopup()
  expect(handlers.size).toBe(0)
  await open()
  await goBack()
  expect([props.show, handlers.size]).toEqual([false, 0])
})

it('stays when it has to be answered', async () => {
  const { props, handlers, open, goBack } = openPopup({ force: true })
  await open()
  await goBack()
  // The handler stays registered, so a further back action still reaches the popup.
  expect([props.show, handlers.size]).toEqual([true, 1])
})

it('lets go of the back action when its page goes away', async () => {
  const { handlers, open, unmount } = openPopup()
  await open()
  unmount()
  expect(handlers.size).toBe(0)
})

it('asks again at each tap beside it, as long as it is refused', async () => {
  const { props, open } = openPopup()
  const refuse = vi.fn()
  // This handler leaves show at true. A popup that took itself for closed after the first tap
  // would not ask at the second.
  props['onUpdate:show'] = refuse
  await open()
  await nextTick()
  const mask = document.querySelector<HTMLElement>('.v-popup-mask')
  for (const times of [1, 2]) {
    mask?.click()
    await nextTick()
    expect(refuse).toHaveBeenCalledTimes(times)
  }
  expect(props.show).toBe(true)
})
