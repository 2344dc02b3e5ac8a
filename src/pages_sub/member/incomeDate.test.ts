/*
 * Checks `withGrain` with today set to 31 March 2026, so that a chosen February needs its day cut
 * to 28.
 */
import { expect, it } from 'vitest'
import { withGrain } from './incomeDate'

it.each([
  [[], 3, '2026-3-31'],
  [[], 2, '2026-3'],
  [['2025', '07', '09'], 1, '2025'],
  [['2025', '07', '09'], 0, ''],
  [['2026', '02'], 3, '2026-02-28'],
])('%j in %d parts is "%s"', (date, parts, expected) => {
  expect(withGrain(date, parts, new Date('2026-03-31T00:00+08:00')).join('-')).toBe(expected)
})
