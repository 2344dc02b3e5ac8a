/*
 * Runs the runtime on a real page stack, with the browser's address, history state and tab
 * visibility set by hand. Each test puts the address in place before `start`, which reads it to
 * open the first page. What the `onShow` handlers receive then tells whether a showing counted as
 * a launch, with a query, or as a mere return.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createPages } from './pages'
import { createRuntime } from './runtime'

function setVisible(on: boolean) {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(on ? 'visible' : 'hidden')
  document.dispatchEvent(new Event('visibilitychange'))
}

// A launch kept by an earlier test would otherwise win over the address wherever the history holds
// a state.
beforeEach(() => sessionStorage.clear())

test('the first showing is told to early and late listeners, each later one to all', () => {
  window.history.replaceState(null, '', '/#/list?id=1')
  const pages = createPages()
  const runtime = createRuntime(pages)
  const early = vi.fn()
  const late = vi.fn()
  const hidden = vi.fn()
  runtime.onShow(early)
  // No page is open yet, so the handler waits and is called during `start`.
  expect(early).not.toHaveBeenCalled()
  const routes = [{ route: 'list', window: {}, load: async () => ({ default: {} }) }]
  pages.start({ routes, entry: '/list', home: '/list' })
  runtime.onShow(late)
  runtime.onHide(hidden)
  for (const listener of [early, late]) {
    expect(listener.mock.calls).toEqual([[{ path: 'list', query: { id: '1' } }]])
  }

  setVisible(false)
  expect(hidden).toHaveBeenCalledOnce()
  expect(pages.current()?.state.shown).toBe(false)
  setVisible(true)
  // Whoever merely comes back has followed no link.
  for (const listener of [early, late]) expect(listener.mock.calls.slice(1)).toEqual([[{ path: 'list' }]])
  expect(pages.current()?.state.shown).toBe(true)
})

test('a link that is opened in a tab behind the current one counts at once, and not when somebody comes there', () => {
  // A new runtime takes itself as shown even here, so the later change to visible is no change to
  // it and calls nobody.
  setVisible(false)
  window.history.replaceState(null, '', '/#/list?invite_code=A1')
  const pages = createPages()
  const routes = ['list', 'goods'].map((route) => ({
    route,
    window: {},
    load: async () => ({ default: {} }),
  }))
  pages.start({ routes, entry: '/list', home: '/list' })
  const shown = vi.fn()
  createRuntime(pages).onShow(shown)
  pages.navigateTo('/goods')
  setVisible(true)
  expect(shown.mock.calls).toEqual([[{ path: 'list', query: { invite_code: 'A1' } }]])
})

test('a reload goes on with its launch and the links followed since, without what was dropped, and not with that of a web view', () => {
  const routes = [{ route: 'list', window: {}, load: async () => ({ default: {} }) }]
  function open(address: string, state: object | null) {
    window.history.replaceState(state, '', address)
    const pages = createPages()
    pages.start({ routes, entry: '/list', home: '/list' })
    const runtime = createRuntime(pages)
    const shown = vi.fn()
    runtime.onShow(shown)
    return { runtime, query: shown.mock.calls[0]?.[0].query }
  }
  const { runtime } = open('/#/list?invite_code=A1&templateId=5', null)
  const parent = vi.spyOn(window, 'parent', 'get').mockReturnValue({} as Window)
  open('/#/list?invite_code=B2', null)
  // The storage key is worked out on each call, so the next two calls must see the real parent
  // again to reach the first launch.
  parent.mockRestore()
  runtime.forgetLaunch(['invite_code', 'header'])
  // Added after the forgetting, which would have dropped `header` too.
  runtime.addToLaunch({ header: 'other' })
  // A state in the history marks a reload: the kept launch is used and `shop_id=9` ignored.
  const reloaded = { pages: [{ id: 1, url: '/list?shop_id=9' }] }
  expect(open('/#/list?shop_id=9', reloaded).query).toEqual({ templateId: '5', header: 'other' })
})
