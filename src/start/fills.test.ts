/*
 * Applies each fill and the browser's own method of the same name to equal lists, and expects
 * equal outcomes. The list is part of the outcome, so a fill that changed its source differently
 * would be noticed.
 */
import { expect, test } from 'vitest'
import { arrayFills } from './fills'

const isOdd = (value: number) => value % 2 === 1
const isHuge = (value: number) => value > 100
const fills: Record<string, unknown> = arrayFills

test.each<[keyof typeof arrayFills, ...unknown[]]>([
  ['at', 1],
  ['at', -1],
  ['at', 9],
  ['at', -9],
  ['at', 2.5],
  ['at', -0.5],
  ['findLast', isOdd],
  ['findLast', isHuge],
  ['findLastIndex', isOdd],
  ['findLastIndex', isHuge],
  ['toReversed'],
  ['toSorted'],
  ['toSorted', (one: number, other: number) => other - one],
  ['toSpliced', 1],
  ['toSpliced', 1, 2, 7, 8, 9],
  ['toSpliced', -1, 1],
  ['with', 0, 5],
  ['with', -1, 5],
  ['with', 4, 5],
  ['with', 1.5, 5],
])('%s does what the browser’s own does, given %j', (name, ...given) => {
  const run = (use: unknown) => {
    const list = [3, 10, 1, 4]
    try {
      return [(use as (...given: unknown[]) => unknown).apply(list, given), list]
    } catch (error) {
      // Only the kind of error is compared, as the wording of its message is the engine's own.
      return (error as Error).name
    }
  }
  expect(run(fills[name])).toEqual(run(Array.prototype[name]))
})
