/*
 * Checks the fill of each stretch: at 150, the one from 100 to 300 is a quarter full.
 */
import { expect, test } from 'vitest'
import { segmentsOf } from './segments'

test.each([
  [[0, 100, 300], 150, [100, 25]],
  [[0, 100, 300], 300, [100, 100]],
  [[50, 100, 100], 10, [0, 0]],
  [[], 10, []],
])('the thresholds %j at %d are filled %j', (thresholds, current, fills) => {
  const levels = thresholds.map((expected) => ({ expected }))
  expect(segmentsOf(levels, current)).toEqual(fills)
})
