/*
 * Pins how a quantity moves under a tap on plus or minus, how typed text is read, and when a
 * quantity breaks its rules. The first two are tables of cases run against one assertion each; the
 * third checks several values against one set of rules. Nothing is shared between cases, so a row
 * can be added or moved freely.
 */
import { expect, test } from 'vitest'
import { isOutOfRules, nextQuantity, readQuantity } from './quantity'

// With a maximum of -3, minus at 2 aims for 1, which exceeds it; the result is max(-3, 0) = 0,
// still reported as held by the maximum.
test.each([
  ['goes up to the next multiple', 7, 1, { step: 5 }, { value: 10 }],
  ['goes down to the next multiple', 7, -1, { step: 5 }, { value: 5 }],
  ['goes down a whole step from a multiple', 10, -1, { step: 5 }, { value: 5 }],
  ['stays at the last multiple below the maximum', 20, 1, { step: 5, max: 23 }, { value: 20, bound: 'max' }],
  ['comes back from below the minimum', 3, 1, { step: 3, min: 5 }, { value: 6 }],
  ['stays at the first multiple above the minimum', 9, -1, { step: 3, min: 7 }, { value: 9, bound: 'min' }],
  ['uses the step of plus', 3, 1, { step: 1, addStep: 10 }, { value: 10 }],
  ['uses the common step for minus', 3, -1, { step: 1, addStep: 10 }, { value: 2 }],
  ['counts a step of 0 as 1', 3, 1, { step: 0 }, { value: 4 }],
  ['reads a maximum given as text', 9, 1, { max: '9' }, { value: 9, bound: 'max' }],
  ['knows a maximum of 0', 0, 1, { min: 0, max: 0 }, { value: 0, bound: 'max' }],
  ['follows no maximum below 0', 2, -1, { min: 0, max: -3 }, { value: 0, bound: 'max' }],
  ['takes no maximum from an empty one', 9, 1, { max: '' }, { value: 10 }],
  ['goes down below 0', -2.5, -1, { min: -30 }, { value: -3 }],
  ['goes up below 0', -3, 1, { min: -30 }, { value: -2 }],
] as const)('a tap %s', (_, value, direction, rules, expected) => {
  expect(nextQuantity(value, direction, rules)).toEqual(expected)
})

// Without rules the minimum is 1: "-4" becomes 1, yet "0" stays 0, since only negative numbers are
// raised.
test.each([
  ['-4', {}, 1],
  ['', {}, 1],
  ['两个', {}, undefined],
  ['25 支', {}, 25],
  ['2.5万', {}, undefined],
  ['1,309', { min: 0 }, 1309],
  ['1,000.00', {}, 1000],
  ['1,20', {}, undefined],
  ['2.7', {}, 2],
  ['0', {}, 0],
  ['500', {}, 500],
  ['-4', { min: -30 }, -4],
  ['', { min: -30 }, 0],
  ['2.7', { decimal: true }, 2.7],
])('typed "%s" under %j gives %s', (typed, rules, expected) => {
  expect(readQuantity(typed, rules)).toBe(expected)
})

test('a quantity breaks the rules off the step and beyond the bounds', () => {
  const rules = { min: 5, max: 20, step: 5 }
  // Both bounds are themselves allowed. 7 is off the step, while 25 and 0 are multiples of 5 that
  // lie outside.
  expect([5, 20, 7, 25, 0].map((value) => isOutOfRules(value, rules))).toEqual([
    false,
    false,
    true,
    true,
    true,
  ])
})
