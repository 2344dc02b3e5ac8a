/*
 * Checks date texts, instants and China's clock fields against fixed UTC moments, so no result
 * depends on the zone of the machine.
 */
import { expect, it } from 'vitest'
import { midnight, partsOf, readInstant } from './instant'

it.each([
  ['2026-12-27 10:00:00', '2026-12-27T02:00:00Z'],
  ['2026/12/27 7:05', '2026-12-26T23:05:00Z'],
  // Not every browser knows these.
  ['2026-12-27 10:00:00.0', '2026-12-27T02:00:00Z'],
  ['2026-03', '2026-02-28T16:00:00Z'],
  ['2026-03-08', '2026-03-07T16:00:00Z'],
  ['2026-12-27 24:00:00', '2026-12-27T16:00:00Z'],
  ['2026-12-27T10:00:00-05:00', '2026-12-27T15:00:00Z'],
  ['2026-12-27T10:00:00.000Z', '2026-12-27T10:00:00Z'],
])("reads %s as China's time, unless it names a zone", (text, instant) => {
  // toISOString throws on NaN, so a text that isn't read fails here as well.
  expect(new Date(readInstant(text)).toISOString()).toBe(instant.replace('Z', '.000Z'))
})

it.each(['', 'soon', '2026-13-01', '10:00'])('reads no instant from "%s"', (text) =>
  expect(readInstant(text)).toBeNaN(),
)

it("tells a moment by China's clocks", () => {
  // Eight hours on it is 00:30:05 on Friday, 1 January 2027: day, month and year all turn.
  const lateInUtc = new Date('2026-12-31T16:30:05Z')
  expect(partsOf(lateInUtc)).toEqual({
    year: 2027,
    month: 1,
    day: 1,
    weekday: 5,
    hour: 0,
    minute: 30,
    second: 5,
  })
  expect(midnight(lateInUtc, -1).toISOString()).toBe('2026-12-30T16:00:00.000Z')
})
