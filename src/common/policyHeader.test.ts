/*
 * Pins down which forms of a pool give the header and which give none.
 */
import { expect, test } from 'vitest'
import { policyHeader } from './policyHeader'

test('a pool is named by its record or its id', () => {
  for (const pool of [{ policyId: 7 }, 7, '7']) expect(policyHeader(pool)).toEqual({ 'x-policy': '7' })
})

// The string "0" is truthy, so only its own comparison keeps it out.
test.each([null, undefined, false, '', 0, '0'] as const)('%j names no pool', (pool) => {
  expect(policyHeader(pool)).toEqual({})
})
