import { beforeEach, expect, test, vi } from 'vitest'
import { passOverSecondTap } from './secondTap'

/** Tells whether a click follows. */
function tap(clientX: number, clientY: number) {
  const end = new Event('touchend', { cancelable: true })
  return window.dispatchEvent(Object.assign(end, { changedTouches: [{ clientX, clientY }] }))
}

beforeEach(() => {
  vi.useFakeTimers()
  tap(100, 100)
  passOverSecondTap()
  return () => vi.useRealTimers()
})

test('what has just opened takes no tap where the last one was', () => {
  expect([tap(110, 90), tap(100, 100)]).toEqual([false, false])
  vi.advanceTimersByTime(400)
  expect(tap(100, 100)).toBe(true)
})

test('a quick tap elsewhere counts, and so do those that follow', () => {
  expect([tap(100, 160), tap(100, 160), tap(100, 100)]).toEqual([true, true, true])
})

test('each dialog that opens over another passes over a tap of its own', () => {
  vi.advanceTimersByTime(300)
  tap(100, 300)
  passOverSecondTap()
  vi.advanceTimersByTime(300)
  expect(tap(100, 300)).toBe(false)
})
