/*
 * Sends touches and clicks to the window and checks which of them are passed over as an unmeant
 * second tap. The module listens from its import on and keeps the last touch, the guarded place
 * and the deadline between tests. So every test starts from a tap at (100, 100) that has just
 * opened something, and has 400 ms of fake time until the guard ends.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { holdFocus } from './focus'
import { passOverSecondTap } from './secondTap'

/** The page may hear of it later than it was made. */
const made = <E extends Event>(event: E, timeStamp = performance.now()) =>
  Object.defineProperty(event, 'timeStamp', { value: timeStamp })

/** Tells whether a click follows. */
function tap(clientX: number, clientY: number, timeStamp?: number) {
  // A plain event has no touches, so they are assigned. The result is false once the listener
  // prevents the event.
  const end = made(new Event('touchend', { cancelable: true }), timeStamp)
  return window.dispatchEvent(Object.assign(end, { changedTouches: [{ clientX, clientY }] }))
}

/** Tells whether it counts. `detail`: of how many quick clicks at one place it is the last. */
const click = (target: Element, detail: number, pointerType = 'touch') =>
  target.dispatchEvent(
    made(new PointerEvent('click', { detail, pointerType, bubbles: true, cancelable: true })),
  )

beforeEach(() => {
  vi.useFakeTimers()
  tap(100, 100)
  passOverSecondTap()
  return () => vi.useRealTimers()
})

// (110, 90) is about 14 pixels away, within the 40. At exactly 400 ms the deadline no longer
// holds, as it is compared with "less than".
test('what has just opened takes no tap where the last one was', () => {
  expect([tap(110, 90), tap(100, 100)]).toEqual([false, false])
  vi.advanceTimersByTime(400)
  expect(tap(100, 100)).toBe(true)
})

// 60 pixels are too far to be the same place. That tap also clears the deadline, so even (100,
// 100) counts again.
test('a quick tap elsewhere counts, and so do those that follow', () => {
  expect([tap(100, 160), tap(100, 160), tap(100, 100)]).toEqual([true, true, true])
})

// The second guard runs from 300 to 700 ms. At 600 the first, which ended at 400, would have let
// the tap through.
test('each dialog that opens over another passes over a tap of its own', () => {
  vi.advanceTimersByTime(300)
  tap(100, 300)
  passOverSecondTap()
  vi.advanceTimersByTime(300)
  expect(tap(100, 300)).toBe(false)
})

// The tap before closing counts and clears the deadline, so the refusal after it can only come
// from closing.
test('what lies under a dialog that has just closed takes none either', () => {
  const close = holdFocus(document.createElement('div'))
  vi.advanceTimersByTime(400)
  tap(100, 100)
  close()
  expect(tap(100, 100)).toBe(false)
})

// Both touches count, as nothing is guarded yet. The click is then judged by its `detail` of 2,
// not by its place.
test('a phone that was busy, and hears of both touches before the first click, passes over the second', () => {
  vi.advanceTimersByTime(400)
  expect([tap(100, 100), tap(100, 100), click(document.body, 1)]).toEqual([true, true, true])
  passOverSecondTap()
  expect(click(document.body, 2)).toBe(false)
})

// The touch was made at 150 ms and is heard at 1000. Its own time lies before the deadline of 400,
// and 1000 is still below 400 + 3000.
test('a phone that was busy passes over a quick tap however late it hears of it', () => {
  const quick = performance.now() + 150
  vi.advanceTimersByTime(1000)
  expect(tap(100, 100, quick)).toBe(false)
  expect(tap(100, 100)).toBe(true)
})

// At 4000 ms the limit of 3400 has passed, so the early date is ignored.
test('a phone that dates its touches wrongly loses no later tap', () => {
  vi.advanceTimersByTime(4000)
  expect(tap(100, 100, -1e9)).toBe(true)
})

// The earlier of the event's time and the clock is used, here the clock.
test('a phone that dates its touches into the future passes over the second one, too', () => {
  expect(tap(100, 100, 1e12)).toBe(false)
})

test.each([
  ['<button><i></i></button>', false],
  ['<div><i></i></div>', false],
  ['<div data-quick><button><i></i></button></div>', true],
  ['<label><input></label>', true],
  ['<textarea></textarea>', true],
  ['<video></video>', true],
])('of two quick taps on %s, the second counts: %s', (markup, counts) => {
  vi.advanceTimersByTime(400)
  document.body.innerHTML = markup
  // The last element in document order is the innermost, so the rule must look up through its
  // ancestors.
  const tapped = [...document.querySelectorAll('*')].at(-1) as Element
  tap(100, 100)
  click(tapped, 1)
  expect(tap(100, 100)).toBe(counts)
  expect(click(tapped, 2)).toBe(counts)
})

test('of a double click, the second does nothing, unless it is meant', () => {
  document.body.innerHTML = '<button></button><input>'
  const [button, field] = ['button', 'input'].map((name) => document.querySelector(name) as Element)
  vi.advanceTimersByTime(400)
  const clicks = (target?: Element) => [1, 2, 3].map((detail) => target && click(target, detail, 'mouse'))
  expect([clicks(field), clicks(button)]).toEqual([
    [true, true, true],
    [true, false, false],
  ])
  vi.advanceTimersByTime(400)
  expect(button && click(button, 4, 'mouse')).toBe(true)
})

// The click on the button starts a guard. The first click on the plus must end it, or the second
// there would be lost.
test('quick clicks on a plus all count, however soon after a click elsewhere', () => {
  document.body.innerHTML = '<button></button><div data-quick></div>'
  vi.advanceTimersByTime(400)
  const [button, plus] = [...document.body.children]
  if (!button || !plus) return expect.unreachable()
  expect([click(button, 1), click(plus, 1), click(plus, 2), click(plus, 3)]).toEqual([true, true, true, true])
})
