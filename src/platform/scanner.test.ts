/*
 * Plays keystrokes to the hardware scanner's listener and checks what it takes for a scan. A
 * scanner and a hand send the same keydown events, so only the gaps between keys, the kind of
 * field and open sheets can tell them apart. Fake timers set those gaps, and each test ends its
 * listeners, which would otherwise hear the keys of the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { scanner } from './scanner'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Types into a field that holds "SF1", a key each `pause` milliseconds and one `later`, and tells what is scanned and
 * what stays.
 */
function type(text: string, pause: number, hasTimes: boolean, kind = 'text', later = 0) {
  const scanned: string[] = []
  const stop = scanner.onHardwareScan((code) => scanned.push(code))
  const field = document.body.appendChild(document.createElement('input'))
  Object.assign(field, { type: kind, value: 'SF1' })
  for (const [at, key] of [...text, 'Enter'].entries()) {
    // Only the third key can come late, so a pause falls inside the code, after two characters.
    vi.advanceTimersByTime(at === 2 ? pause + later : pause)
    const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
    Object.defineProperty(event, 'timeStamp', { value: hasTimes ? performance.now() : 0 })
    field.dispatchEvent(event)
    // The value grows after the event, as in a browser, so at the first key the listener still
    // sees "SF1" and can put that back.
    if (key !== 'Enter') field.value += key
  }
  stop()
  field.remove()
  return [scanned, field.value]
}

// At 120 ms no gap reaches 150, but "2345" takes 480 ms up to Enter and 4 × 50 = 200 are allowed.
// At 5 ms it takes 20.
test.each([true, false])('tells typing in a field from scanning (keys have times: %s)', (hasTimes) => {
  expect(type('2345', 120, hasTimes)).toEqual([[], 'SF12345'])
  expect(type('YT99', 5, hasTimes)).toEqual([['YT99'], 'SF1'])
})

// A gap of 125 ms stays below 150, and 195 ms in all are well within 15 × 50. A gap of 205 ms
// starts a new code, whose field then held "SF112".
test('a scanner that sends by radio may pause within a code, and a digit typed just before is no part of it', () => {
  expect(type('YT8899123456789', 5, true, 'text', 120)).toEqual([['YT8899123456789'], 'SF1'])
  expect(type('12YT99', 5, true, 'text', 200)).toEqual([['YT99'], 'SF112'])
})

test('what is scanned into a search stays there, to be looked for', () => {
  expect(type('YT99', 5, true, 'search')).toEqual([[], 'SF1YT99'])
})

test('a code whose letters come without a name stays whole in its search', () => {
  const field = document.body.appendChild(document.createElement('input'))
  Object.assign(field, { type: 'search', value: 'SF14' })
  const handler = vi.fn()
  const stop = scanner.onHardwareScan(handler, { field: () => field })
  for (const key of ['Unidentified', 'Unidentified', '1', '4', 'Enter'])
    field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  stop()
  field.remove()
  expect([handler.mock.calls, field.value]).toEqual([[], 'SF14'])
})

// With no field, one character would be enough, but a space is trimmed to nothing.
test('who presses a button by Space and another by Enter has scanned nothing', () => {
  const handler = vi.fn()
  const stop = scanner.onHardwareScan(handler)
  for (const key of [' ', 'Enter']) document.body.dispatchEvent(new KeyboardEvent('keydown', { key }))
  stop()
  expect(handler).not.toHaveBeenCalled()
})

// The page alone would accept even the slow keys, as outside a field no average is asked for. It
// is silent because a sheet is registered.
test('an open sheet takes what is scanned from the pages below, and nothing that a hand types', () => {
  const heard: string[] = []
  const stops = [
    scanner.onHardwareScan((text) => heard.push(`sheet: ${text}`), { isSheet: true }),
    // As when the window comes back from the background.
    scanner.onHardwareScan((text) => heard.push(`page: ${text}`)),
  ]
  for (const pause of [120, 5]) {
    for (const key of [...'SF14', 'Enter']) {
      vi.advanceTimersByTime(pause)
      const event = new KeyboardEvent('keydown', { key, bubbles: true })
      Object.defineProperty(event, 'timeStamp', { value: performance.now() })
      document.body.dispatchEvent(event)
    }
  }
  for (const stop of stops) stop()
  expect(heard).toEqual(['sheet: SF14'])
})
