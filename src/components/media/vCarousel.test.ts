/*
 * Drives the carousel with fake timers and a fake IntersectionObserver, whose listener is kept so
 * that a test can say whether the carousel is on screen. shownAfter lets time pass and reads the
 * slide that isn't inert.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { type Component, nextTick, reactive } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import VCarousel from './vCarousel.vue'

function mount(given: object) {
  const { services } = freshServices()
  let tell: (changes: object[]) => void
  vi.useFakeTimers()
  // Has to be a plain function, since an arrow function can't be called with new.
  vi.stubGlobal('IntersectionObserver', function (this: object, listener: typeof tell) {
    tell = listener
    Object.assign(this, { observe() {}, disconnect() {} })
  })
  onTestFinished(() => void vi.useRealTimers().unstubAllGlobals())
  const props = reactive({ list: ['a', 'b', 'c'], ...given })
  const slots = { default: (slide?: { item: string }) => slide?.item }
  const { element, page } = mountComponent(VCarousel as Component, services, { props, slots })
  async function shownAfter(milliseconds = 0) {
    await nextTick()
    await vi.advanceTimersByTimeAsync(milliseconds)
    return element.querySelector('.slide:not([inert])')?.textContent
  }
  return { props, page, shownAfter, setOnScreen: (isIntersecting: boolean) => tell([{ isIntersecting }]) }
}

it.each([true, false])('turns by itself only while it can be seen (loop: %s)', async (loop) => {
  const { page, shownAfter, setOnScreen } = mount({ autoplay: 1000, loop })
  setOnScreen(true)
  expect(await shownAfter(1000)).toBe('b')
  setOnScreen(false)
  expect(await shownAfter(1000)).toBe('b')
  setOnScreen(true)
  page.state.shown = false
  expect(await shownAfter(1000)).toBe('b')
  page.state.shown = true
  // Two turns lead from 'b' over 'c' back to 'a', so the end wraps round without loop too.
  expect(await shownAfter(2000)).toBe('a')
})

it('keeps its place for a list that comes late, and begins anew when that place has gone', async () => {
  const onUpdate = vi.fn()
  const { props, shownAfter } = mount({ list: [], current: 2, 'onUpdate:current': onUpdate })
  props.list = ['a', 'b', 'c']
  expect(await shownAfter()).toBe('c')
  props.list = ['x', 'y']
  expect(await shownAfter()).toBe('x')
  // Place 2 doesn't exist in a list of two, so it falls back to 0 and reports that once; the late
  // list before it reported nothing.
  expect(onUpdate).toHaveBeenCalledExactlyOnceWith(0)
})
