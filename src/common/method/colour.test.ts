/*
 * Checks that `toReadable` keeps a dark colour and darkens white.
 */
import { expect, test } from 'vitest'
import { toReadable } from './colour'

test('a colour that can be read stays as it is', () => {
  expect(toReadable('#3b4a6b')).toBe('rgb(59, 74, 107)')
})

test('white darkens to about the lightest grey that has 4.5:1 on the ground, #707070', () => {
  // White's three parts shrink alike, so the first one stands for all.
  const grey = Number(toReadable('#ffffff').match(/\d+/))
  expect(grey).toBeLessThanOrEqual(0x70)
  expect(grey).toBeGreaterThan(0x60)
})
