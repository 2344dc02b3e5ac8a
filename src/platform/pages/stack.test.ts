/*
 * Runs the page stack against the window's history and checks the order in which pages hear their
 * hooks, the addresses left in the stack and the state written to the history. `listen` notes the
 * hooks in `told`, which a test empties with `splice` before its next step. The history follows
 * the stack with a delay, so tests wait for its state before they go back. All tests share one
 * window, hence the cleaning before and after each.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { PageHooks } from './hooks'
import { createPages, type PageEntry } from './stack'

const routes = ['home', 'list', 'detail'].map((route) => ({
  route,
  window: { title: route },
  load: async () => ({ default: {} }),
}))
const told: string[] = []
const started: ReturnType<typeof createPages>[] = []

/** What a page component would do once it is mounted. */
function listen(entry: PageEntry | undefined, more: PageHooks = {}) {
  // The address is read when the hook runs, so a page that has changed its own is noted under the
  // new one.
  const tell = (hook: string) => () => void told.push(`${entry?.url} ${hook}`)
  // Spread last: a hook in `more` takes the place of the noting one, which then writes nothing to
  // `told`.
  entry?.listeners.add({ onShow: tell('show'), onHide: tell('hide'), onUnload: tell('unload'), ...more })
}

function start() {
  const pages = createPages()
  started.push(pages)
  pages.start({ routes, entry: '/home', home: '/home' })
  const stack = () => pages.entries.map((entry) => entry.url)
  const open = (url: string, more?: PageHooks) => {
    // The new page is current as soon as this returns. It has been shown before `listen` reaches
    // it, which is why `told` holds no first show.
    pages.navigateTo(url)
    listen(pages.current(), more)
  }
  listen(pages.current())
  return { pages, stack, open }
}

beforeEach(() => {
  // The calls still go through; the spy only notes them, so that the listeners can be taken off
  // afterwards.
  vi.spyOn(window, 'addEventListener')
  // Clears the state too, from which `start` would otherwise restore the pages of the test before.
  window.history.replaceState(null, '', '/')
  told.length = 0
})

/** Or the stacks of one test would go on writing the history in the next, and hearing the browser. */
afterEach(async () => {
  for (const [at, pages] of started.splice(0).entries()) {
    // The number tells the stacks of one test apart, so each wait ends only with the last write of
    // its own stack.
    const url = `/home?end=${at}`
    pages.setAddress(url, pages.current() as PageEntry)
    await vi.waitFor(() => expect(window.history.state?.pages.at(-1).url).toBe(url), { timeout: 9000 })
  }
  const heard = vi.mocked(window.addEventListener)
  for (const [type, listener] of heard.mock.calls) window.removeEventListener(type, listener)
  heard.mockRestore()
})

test('pages are hidden, shown and unloaded in the order that people see them', () => {
  const { pages, stack, open } = start()
  open('/list')
  open('/detail?id=1')
  open('/detail?id=2')
  expect(stack()).toEqual(['/home', '/list', '/detail?id=1', '/detail?id=2'])
  expect(told.splice(0)).toEqual(['/home hide', '/list hide', '/detail?id=1 hide'])
  pages.navigateBack(2)
  // The top page goes first, and `/list` is shown only when both are gone. The one between them is
  // never shown on the way.
  expect(told.splice(0)).toEqual(['/detail?id=2 unload', '/detail?id=1 unload', '/list show'])
  pages.setForeground(false)
  pages.setForeground(true)
  expect(told.splice(0)).toEqual(['/list hide', '/list show'])
  pages.redirectTo('/detail')
  // A page that is replaced hears `onUnload` without an `onHide` before it.
  expect(told.splice(0)).toEqual(['/list unload'])
  pages.reLaunch('/list?a=b=c')
  expect(stack()).toEqual(['/list?a=b=c'])
  // Only the first equals sign parts the name from the value.
  expect(pages.current()?.query.a).toBe('b=c')
  // Nothing lies below `/list` here, so going back leads to the `home` that `start` was given.
  pages.navigateBack()
  expect(stack()).toEqual(['/home'])
})

test('going back further than the stack is deep ends at its first page', () => {
  const { pages, stack, open } = start()
  open('/list')
  pages.navigateBack(9)
  expect(stack()).toEqual(['/home'])
})

test('a page that leads on while it is hidden or shown leaves one page shown', () => {
  const { pages, stack, open } = start()
  // The hook is added after the page was first shown, so it redirects only when `navigateBack`
  // shows the page again, in the middle of that step.
  open('/list', { onShow: () => pages.redirectTo('/detail') })
  open('/detail?id=1')
  pages.navigateBack()
  expect(stack()).toEqual(['/home', '/detail'])
  expect(pages.entries.map((entry) => entry.state.shown)).toEqual([false, true])
})

test('a fault in one page does not stop the others', () => {
  const complain = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { pages, open } = start()
  open('/list', {
    onUnload() {
      throw new Error('broken')
    },
  })
  pages.navigateBack()
  expect(told).toContain('/home show')
  expect(complain).toHaveBeenCalled()
  complain.mockRestore()
})

test('a refresh ends on the page that asked for it, even when that is covered by then', () => {
  const { pages, open } = start()
  const isRefreshing = () => pages.entries[0]?.state.refreshing
  // No listener has `onPullDownRefresh` yet, so nobody would call `stopPullDownRefresh` and the
  // page would refresh forever.
  pages.startPullDownRefresh()
  expect(isRefreshing(), 'without anybody to end it').toBe(false)
  listen(pages.current(), { onPullDownRefresh: () => {} })
  pages.startPullDownRefresh()
  open('/list')
  expect(isRefreshing()).toBe(true)
  pages.stopPullDownRefresh()
  expect(isRefreshing()).toBe(false)
})

test('an unknown page opens nothing', () => {
  const { pages, stack } = start()
  vi.spyOn(console, 'warn').mockImplementationOnce(() => {})
  pages.navigateTo('/nowhere')
  expect(stack()).toEqual(['/home'])
})

test('a reload restores the stack but builds only the page on top', async () => {
  const { pages, stack, open } = start()
  open('/list')
  open('/detail?id=1')
  // The second stack reads its pages from this state, so all three must have been written before
  // it starts.
  await vi.waitFor(() => expect(window.history.state?.pages).toHaveLength(3))
  // Starting again in the same window acts as the reload: the pages in the history win over the
  // `/home` passed as entry.
  const reloaded = start()
  expect(reloaded.stack()).toEqual(stack())
  expect(reloaded.pages.entries.map((entry) => entry.state.awake)).toEqual([false, false, true])
  reloaded.pages.navigateBack()
  expect(reloaded.pages.current()?.state.awake).toBe(true)
  expect(pages.entries).toHaveLength(3)
})

test('renewed pages are built again when the user comes back to them', () => {
  const { pages, open } = start()
  open('/list')
  pages.renew()
  // Only the covered page is put to sleep; it wakes when it comes to the top.
  expect(pages.entries.map((entry) => entry.state.awake)).toEqual([false, true])
  pages.navigateBack()
  expect(pages.current()?.state.awake).toBe(true)
})

test('a page that is built anew gets the address that it has given itself', () => {
  const { pages, open } = start()
  open('/list?id=7&url=followed')
  const list = pages.current() as PageEntry
  // `usePage` hands `entry.query` to `onLoad` when a component is mounted. If the query kept
  // `url`, a page built anew would load with it once more.
  pages.setAddress('/list?id=7', list)
  expect(list.query).toEqual({ id: '7' })
})

test('an address typed by hand names the first page', () => {
  // There is an address but no state, so nothing can be restored, and the address takes precedence
  // over the given entry.
  window.history.replaceState(null, '', '/#/detail?id=7&name=%E6%9E%97')
  const { pages, stack } = start()
  expect(stack()).toEqual(['/detail?id=7&name=%E6%9E%97'])
  // Values stay as they stand in the address, escapes included.
  expect(pages.current()?.query).toEqual({ id: '7', name: '%E6%9E%97' })
})

test('going back asks the page on top alone, the last of its handlers first', async () => {
  const { pages, stack, open } = start()
  const asked: string[] = []
  const handle = (name: string) => pages.onBackPress(() => void asked.push(name), pages.current())
  const goBack = async (name: string) => {
    window.history.back()
    await vi.waitFor(() => expect(asked).toContain(name))
    // The refused step back has to be made up for in the history first, or the next one would
    // start an entry too low.
    await vi.waitFor(() => expect(window.history.state.pages).toHaveLength(pages.entries.length))
  }
  handle('home')
  open('/list')
  handle('list')
  const forget = handle('sheet')
  await vi.waitFor(() => expect(window.history.state?.pages).toHaveLength(2))
  await goBack('sheet')
  forget()
  await goBack('list')
  // `list` was not asked in the first round, though its handler was there: only the latest one is.
  expect(asked).toEqual(['sheet', 'list'])
  expect(stack()).toEqual(['/home', '/list'])
  pages.navigateBack()
  // On the last page, going back would leave the app before any handler is asked, so the test
  // waits for the guard entry.
  await vi.waitFor(() => expect(window.history.state?.isGuard).toBe(true))
  await goBack('home')
  expect(asked).toEqual(['sheet', 'list', 'home'])
})

test('a page asks each time, and no entry is added that the way back would pass over', async () => {
  const { pages, stack, open } = start()
  open('/list')
  open('/detail')
  const ask = vi.fn()
  const release = pages.hold(pages.current() as PageEntry, ask)
  await vi.waitFor(() => expect(window.history.state?.pages).toHaveLength(3))
  // Set only after the three entries are written, so any call it notes comes from a refused step
  // back.
  const add = vi.spyOn(window.history, 'pushState')
  // More than one round, since a hold must not be used up by the first.
  for (const times of [1, 2, 3]) {
    window.history.back()
    await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(times))
    await vi.waitFor(() => expect(window.history.state?.pages).toHaveLength(3))
  }
  expect([stack(), add.mock.calls]).toEqual([['/home', '/list', '/detail'], []])
  release()
  window.history.back()
  await vi.waitFor(() => expect(stack()).toEqual(['/home', '/list']))
})

test('a page that is held closes neither by hand nor by Escape, but by what the app does', async () => {
  const { pages, stack, open } = start()
  open('/list')
  const ask = vi.fn()
  const release = pages.hold(pages.current() as PageEntry, ask)
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  expect(ask).not.toHaveBeenCalled()
  pages.close()
  await vi.waitFor(() => expect(window.history.state?.pages).toHaveLength(2))
  window.history.back()
  // The first call came from `close`, the second from the browser's way back. Escape adds none.
  await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(2))
  expect(stack()).toEqual(['/home', '/list'])

  open('/detail')
  // The hold belongs to `/list`, so the page above it closes without asking.
  pages.close()
  expect(stack()).toEqual(['/home', '/list'])
  release()
  pages.close()
  expect([stack(), ask.mock.calls.length]).toEqual([['/home'], 2])
})

describe("in Apple's browsers", () => {
  // An own property hides the inherited one. It must be configurable, or it couldn't be deleted
  // after the test.
  beforeEach(() => void Object.defineProperty(navigator, 'vendor', { value: 'Apple', configurable: true }))
  afterEach(() => void Reflect.deleteProperty(navigator, 'vendor'))

  test('a page that has opened by itself gets an entry at the next tap, which going back leaves with the page', async () => {
    const { stack, open } = start()
    open('/list')
    await vi.waitFor(() => expect(window.history.state?.isLate).toBe(true))
    // Until a tap comes, the page's entry is only marked as late; the click is what turns it into
    // a proper one.
    document.body.click()
    await vi.waitFor(() => expect(window.history.state?.isLate).toBe(false))
    expect(stack()).toEqual(['/home', '/list'])
    window.history.back()
    await vi.waitFor(() => expect(stack()).toEqual(['/home']))
  })
})

test('what lies over a page that quits on back keeps nobody in the app', async () => {
  const pages = createPages()
  const quitting = routes.map((route) => ({ ...route, quitOnBack: true }))
  pages.start({ routes: quitting, entry: '/home', home: '/home' })
  // A handler on the last page would call for a guard entry elsewhere; with `quitOnBack` none may
  // be added.
  pages.onBackPress(() => {}, pages.current())
  await new Promise((resolve) => setTimeout(resolve))
  expect(window.history.state).toMatchObject({ pages: [{ url: '/home' }], isGuard: false })
})
