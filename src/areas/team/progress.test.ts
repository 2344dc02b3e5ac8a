/*
 * Checks the percentage of a progress and the list of recent months at their edges.
 */
import { expect, it } from 'vitest'
import { recentMonths, withPercent } from './progress'

// The flag outweighs 5 of 10. 29 of 100 must be exactly 29, which 0.29 * 100 is not.
it.each([
  [{ current: 5, end: 10, flag: true }, 100],
  [{ current: 1, end: 8 }, 12.5],
  [{ current: 29, end: 100 }, 29],
  [{ current: 5, end: 0 }, 0],
  [{}, 0],
])('%o is %d per cent', (progress, percent) => {
  expect(withPercent(progress).percent).toBe(percent)
})

it('counts the months back across the turn of the year, also from a 31st', () => {
  expect(recentMonths(new Date('2026-03-31T00:00+08:00')).join(' ')).toBe(
    '2026-03 2026-02 2026-01 2025-12 2025-11 2025-10',
  )
})
