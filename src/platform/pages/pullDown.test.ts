/*
 * Sends touch events through a mounted `PageFrame` and checks whether the page is asked to refresh
 * and how high the pull mark stands. `openPage` puts a list into the page's scroller; the touches
 * start on its row and bubble up through it.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import PageFrame from './pageFrame.vue'
import { createPages, type PageEntry } from './stack'

/** A page that ends its refresh at once, with a list inside that scrolls by itself. */
function openPage() {
  const pages = createPages()
  const load = async () => ({ default: () => null })
  pages.start({ routes: [{ route: 'a', window: { pullDownRefresh: true }, load }], entry: '/a', home: '/a' })
  const entry = pages.current() as PageEntry
  const onPullDownRefresh = vi.fn(pages.stopPullDownRefresh)
  entry.listeners.add({ onPullDownRefresh })

  const root = document.createElement('div')
  const app = createApp(PageFrame, { entry, pages, index: 0, covered: false })
  app.mount(root)
  onTestFinished(() => app.unmount())
  const list = document.createElement('ul')
  const row = list.appendChild(document.createElement('li'))
  entry.scroller?.append(list)
  document.elementsFromPoint = () => [row, list]

  async function touch(type: string, ...heights: number[]) {
    // Each height is one finger. With none, as at `touchend`, the list of touches is empty.
    const touches = heights.map((clientY) => ({ clientX: 9, clientY }))
    row.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), { touches }))
    await nextTick()
  }
  async function pull() {
    await touch('touchstart', 100)
    // 400 pixels down give 90 * (1 - exp(-400 / 180)), about 80, which is past `PULL_HEIGHT`.
    await touch('touchmove', 500)
    await touch('touchend')
  }
  return { touch, pull, list, onPullDownRefresh, mark: root.querySelector<HTMLElement>('.page-pull') }
}

test('the mark goes away after a refresh that ends at once', async () => {
  const { pull, onPullDownRefresh, mark } = openPage()
  await pull()
  expect(onPullDownRefresh).toHaveBeenCalledOnce()
  expect(mark?.style.height).toBe('0px')
})

test('a second finger ends the pull', async () => {
  const { touch, mark } = openPage()
  await touch('touchstart', 100)
  await touch('touchmove', 500)
  // No `touchend` follows, so it is `onStart` that must set the pull back to 0.
  await touch('touchstart', 500, 600)
  expect(mark?.style.height).toBe('0px')
})

test('a finger that moves an enlarged page about pulls nothing down', async () => {
  vi.stubGlobal('visualViewport', { scale: 2 })
  onTestFinished(() => void vi.unstubAllGlobals())
  const { pull, onPullDownRefresh } = openPage()
  await pull()
  expect(onPullDownRefresh).not.toHaveBeenCalled()
})

test('a list inside the page scrolls back to its top before the page can be pulled', async () => {
  const { pull, list, onPullDownRefresh } = openPage()
  // `onStart` finds the scrolled list on the event's path and leaves `start` unset, so the move
  // that follows is ignored.
  list.scrollTop = 300
  await pull()
  expect(onPullDownRefresh).not.toHaveBeenCalled()
})
