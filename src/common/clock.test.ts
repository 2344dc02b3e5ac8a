/*
 * Checks that the clock takes over a large difference from the server, ignores a small one, and
 * keeps its lag when no date comes.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { serverNow, setClock } from './clock'

const HOUR = 3_600_000
const dateIn = (ms: number) => new Date(Date.now() + ms).toUTCString()

// A whole second, as `toUTCString` drops milliseconds and the lag is compared exactly.
beforeEach(() => void vi.useFakeTimers({ now: 1_800_000_000_000 }))
afterEach(() => {
  setClock(dateIn(0))
  vi.useRealTimers()
})

it.each([
  ['is hours behind', 5 * HOUR, 5 * HOUR],
  ['is ahead', -HOUR, -HOUR],
  ['is right but for the way of the answer', -2000, 0],
])('follows the server when the phone %s', (_, ahead, lag) => {
  setClock(dateIn(ahead))
  expect(serverNow() - Date.now()).toBe(lag)
  setClock(dateIn(ahead + 1000))
  setClock(null)
  expect(serverNow() - Date.now()).toBe(lag)
})
