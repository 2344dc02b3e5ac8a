/*
 * Checks how far a corner 100 high must rise to clear the buttons, or to cover the least of them.
 */
import { expect, test } from 'vitest'
import { riseOver } from './clearPlace'

const corner = { top: 500, bottom: 600 }

// A button at 580 asks for 600 - 580 + 2 = 22. With hardly any room, 42 still covers 3 but 182
// covers 30, so 42 wins.
test.each([
  ['nothing', [], 0],
  ['a button elsewhere', [{ top: 300, bottom: 340 }], 0],
  ['a button below it', [{ top: 580, bottom: 610 }], 22],
  [
    'buttons with room between them',
    [
      { top: 560, bottom: 590 },
      { top: 400, bottom: 430 },
    ],
    42,
  ],
  [
    'buttons without',
    [
      { top: 560, bottom: 590 },
      { top: 480, bottom: 510 },
      { top: 400, bottom: 430 },
    ],
    202,
  ],
  [
    'buttons with hardly any',
    [
      { top: 560, bottom: 590 },
      { top: 420, bottom: 461 },
      { top: 360, bottom: 390 },
    ],
    42,
  ],
  ['buttons everywhere', [{ top: 100, bottom: 700 }], 0],
])('among %s', (_, buttons, rise) => {
  expect(riseOver(corner, buttons)).toBe(rise)
})
