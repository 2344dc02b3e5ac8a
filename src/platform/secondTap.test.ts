import { beforeEach, expect, test, vi } from 'vitest'
import { holdFocus } from './focus'
import { passOverSecondTap } from './secondTap'

/** Tells whether a click follows. */
function tap(clientX: number, clientY: number) {
  const end = new Event('touchend', { cancelable: true })
  return window.dispatchEvent(Object.assign(end, { changedTouches: [{ clientX, clientY }] }))
}

/** Tells whether it counts. `detail`: of how many quick clicks at one place it is the last. */
const click = (target: Element, detail: number) =>
  target.dispatchEvent(new MouseEvent('click', { detail, bubbles: true, cancelable: true }))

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

test('what lies under a dialog that has just closed takes none either', () => {
  const close = holdFocus(document.createElement('div'))
  vi.advanceTimersByTime(400)
  tap(100, 100)
  close()
  expect(tap(100, 100)).toBe(false)
})

test('a phone that was busy, and hears of both touches before the first click, passes over the second', () => {
  vi.advanceTimersByTime(400)
  expect([tap(100, 100), tap(100, 100), click(document.body, 1)]).toEqual([true, true, true])
  passOverSecondTap()
  expect(click(document.body, 2)).toBe(false)
})

test.each(['aria-expanded', 'aria-checked', 'aria-pressed'])(
  'what a tap turns on by %s stays so',
  (state) => {
    vi.advanceTimersByTime(400)
    document.body.innerHTML = `<button ${state}="false"><i></i></button>`
    tap(100, 100)
    click(document.querySelector('i') as Element, 1)
    expect(tap(100, 100)).toBe(false)
  },
)
