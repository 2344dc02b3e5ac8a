import { expect, test, vi } from 'vitest'
import { createPages } from './pages'
import { createRuntime } from './runtime'

function setVisible(on: boolean) {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(on ? 'visible' : 'hidden')
  document.dispatchEvent(new Event('visibilitychange'))
}

test('the first showing is told to early and late listeners, each later one to all', () => {
  window.history.replaceState(null, '', '/#/list?id=1')
  const pages = createPages()
  const runtime = createRuntime(pages)
  const early = vi.fn()
  const late = vi.fn()
  const hidden = vi.fn()
  runtime.onShow(early)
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
  expect(early).toHaveBeenCalledTimes(2)
  expect(late).toHaveBeenCalledTimes(2)
  expect(pages.current()?.state.shown).toBe(true)
})
