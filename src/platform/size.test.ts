/*
 * Checks how sizes in design units become CSS lengths and pixels.
 */
import { expect, test } from 'vitest'
import { rpx, toPx } from './size'

test.each([
  [20, 'calc(20 * var(--rpx))'],
  ['12.5', 'calc(12.5 * var(--rpx))'],
  ['-8rpx', 'calc(-8 * var(--rpx))'],
  ['20 30rpx', 'calc(20 * var(--rpx)) calc(30 * var(--rpx))'],
  [0, '0'],
  ['50%', '50%'],
  ['12px', '12px'],
  ['1.5em auto', '1.5em auto'],
  [undefined, ''],
])('%s is %s in a style', (size, length) => {
  expect(rpx(size)).toBe(length)
})

test('a design unit is a 750th of the phone column, however wide the window', () => {
  window.innerWidth = 375
  expect(toPx(100)).toBe(50)
  window.innerWidth = 1600
  // The column stops at 480 pixels, so 750 units give 480 here; at 375 a unit was half a pixel.
  expect(toPx('750rpx')).toBe(480)
})
