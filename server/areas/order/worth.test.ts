/*
 * Checks that `worthOf` loses no fen to rounding, however the pieces are split.
 */
import { expect, test } from 'vitest'
import type { Order, OrderItem } from '../../model/orders'
import { worthOf } from './worth'

test('whoever sends all back, at once or piece by piece, gets all that was paid', () => {
  const line = (price: number, count: number) =>
    ({ price, count, returned: 0, kept: 0, notes: {} }) as Partial<OrderItem> as OrderItem
  const lines = [line(999, 3), line(333, 1), line(1, 1)]
  // 3 × 999 + 333 + 1 makes 3331; less the discount, 3231 was paid.
  const order = { goodsAmount: 3331, discount: 100, lines } as Partial<Order> as Order
  const atOnce = lines.map((one) => worthOf(order, one, one.count))
  const oneByOne = lines.map((one) => {
    let total = 0
    for (let piece = 0; piece < one.count; piece++) {
      total += worthOf(order, one, 1)
      // Each returned piece moves `worthOf` on to the next slice. This changes the lines, so
      // `atOnce` is worked out first.
      Object.assign(one, { returned: one.returned + 1 })
    }
    return total
  })
  expect(atOnce.reduce((sum, fen) => sum + fen)).toBe(3231)
  expect(oneByOne).toEqual(atOnce)
})
