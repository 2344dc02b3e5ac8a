/*
 * Checks `md5` against Node's own digest.
 */
import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { md5 } from './md5'

test('agrees with another implementation around the block sizes and beyond ASCII', () => {
  // Padding takes at least nine bytes, so 55 still fit one block and 56 need two.
  const texts = ['', 'a', '密码 p@ss', ...[55, 56, 57, 63, 64, 65, 119, 120, 1000].map((n) => 'x'.repeat(n))]
  for (const text of texts) expect(md5(text)).toBe(createHash('md5').update(text).digest('hex'))
})
