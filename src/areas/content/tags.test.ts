/*
 * Checks cutting and measuring together, at and past the limits, with letters, Chinese characters,
 * emoji and nothing.
 */
import { expect, it } from 'vitest'
import { tagLabel, tagWidth } from './tags'

// Sixteen strawberries make 32 units; the cut at 29 splits one, so 14 stay.
it.each([
  ['goods', 'a'.repeat(30), 'a'.repeat(30), 470],
  ['goods', 'a'.repeat(32), `${'a'.repeat(29)}…`, 526],
  ['goods', '茶'.repeat(16), `${'茶'.repeat(13)}…`, 526],
  ['goods', '🍓'.repeat(16), `${'🍓'.repeat(14)}…`, 526],
  ['custom', '茶'.repeat(17), '茶'.repeat(17), 460],
  ['custom', 'a'.repeat(35), `${'a'.repeat(33)}…`, 476],
  ['custom', '', '', 0],
] as const)('cuts and measures the %s tag "%s"', (type, title, label, width) => {
  expect([tagLabel({ type, title }), tagWidth({ type, title })]).toEqual([label, width])
})
