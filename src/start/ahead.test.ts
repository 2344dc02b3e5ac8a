/*
 * Drives fetchAhead on fake timers, with a ref as the route on top and loaders that only note
 * their names. Each test moves the route, the page's markup or the clock, then reads the noted
 * names.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { nextTick, shallowRef } from 'vue'
import type { PageEntry, PageRoute } from '@/platform/pages'
import { freshServices } from '../../tests/support/services'
import { fetchAhead } from './ahead'
import { windows } from './windows'

afterEach(() => void vi.useRealTimers())

function startOn(first: string) {
  vi.useFakeTimers()
  const { platform } = freshServices()
  const route = shallowRef(first)
  // The ref is read inside the mock, so the watcher's getter depends on it and a later assignment
  // to the ref runs the watcher.
  vi.mocked(platform.pages.current).mockImplementation(() => ({ route: route.value }) as PageEntry)
  const fetched: string[] = []
  const load = (name: string) => async () => {
    fetched.push(name)
    return { default: {} }
  }
  fetchAhead(Object.keys(windows).map((name): PageRoute => ({ route: name, window: {}, load: load(name) })))
  return { platform, route, fetched }
}

test('the code of the next page comes while the user looks at this one', async () => {
  const { route, fetched } = startOn('pages/index')
  document.body.innerHTML = '<p aria-busy="true"></p>'
  await vi.advanceTimersByTimeAsync(5000)
  expect(fetched).toEqual([])
  document.body.innerHTML = ''
  // The looks at 2000 and 4000 ms found the busy mark and put themselves off; the one at 6000 ms
  // finds it gone.
  await vi.advanceTimersByTimeAsync(5000)
  expect(fetched).toEqual(['pages/goods/detail'])

  route.value = 'pages/cart/index'
  // Lets the watcher see the cart. Otherwise both changes would merge into one, and no timer of
  // the cart's would be there to cancel.
  await nextTick()
  route.value = 'pages/goods/detail'
  await vi.advanceTimersByTimeAsync(5000)
  expect(fetched).toEqual(['pages/goods/detail', 'pages/cart/order'])
})

test('whoever saves data gets no code before it is needed', async () => {
  const { platform, fetched } = startOn('pages/index')
  vi.mocked(platform.device.isFrugal).mockReturnValue(true)
  await vi.advanceTimersByTimeAsync(5000)
  expect(fetched).toEqual([])
})
