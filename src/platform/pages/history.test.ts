/*
 * Runs the page stack on the test browser's real history and goes back after a relaunch, to check
 * that the login page doesn't return.
 */
import { expect, test, vi } from 'vitest'
import { createPages } from './stack'

test('a first page that has given way to another is gone from the way back', async () => {
  const pages = createPages()
  const routes = ['login', 'home'].map((route) => ({
    route,
    window: {},
    load: async () => ({ default: {} }),
  }))
  const state = () => window.history.state
  const stack = () => pages.entries.map(({ url }) => url)
  const ask = vi.fn()
  // Only `back` is faked, so its calls show when the app lets the user leave, while `go` still
  // travels.
  const leave = vi.spyOn(window.history, 'back').mockImplementation(() => {})
  pages.start({ routes, entry: '/login', home: '/home' })
  pages.onBackPress(() => {}, pages.current())
  // History is written through a queue, so the state has to be awaited.
  await vi.waitFor(() => expect(state()).toMatchObject({ pages: [{ url: '/login' }], isGuard: true }))

  pages.reLaunch('/home')
  const forget = pages.onBackPress(ask, pages.current())
  await vi.waitFor(() => expect(state()).toMatchObject({ pages: [{ url: '/home' }], isGuard: true }))
  window.history.go(-1)
  await vi.waitFor(() => expect(ask).toHaveBeenCalledOnce())
  expect([stack(), leave.mock.calls]).toEqual([['/home'], []])

  // The added entry must stand again before the handler is dropped, or the next step back would
  // start from the page's own entry.
  await vi.waitFor(() => expect(state().isGuard).toBe(true))
  forget()
  window.history.go(-1)
  // Nobody wants to hold the user back any longer.
  await vi.waitFor(() => expect(leave).toHaveBeenCalledOnce())
  expect(stack()).toEqual(['/home'])
})
