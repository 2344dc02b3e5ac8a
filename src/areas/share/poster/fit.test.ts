import { expect, it } from 'vitest'
import { cropTo, wrapText } from './fit'

// The wide picture is scaled by max(620 / 1240, 728 / 1000) = 0.728, so its part is 620 / 0.728 ≈
// 852 wide and starts at (1240 − 852) / 2 ≈ 194.
it.each([
  ['a wide picture loses its sides', { width: 1240, height: 1000 }, { width: 620, height: 728 }, [194, 0]],
  ['a tall one its top and its foot', { width: 500, height: 900 }, { width: 620, height: 620 }, [0, 200]],
  ['one of the same shape nothing', { width: 400, height: 400 }, { width: 620, height: 620 }, [0, 0]],
])('%s', (_, picture, box, [x, y]) => {
  const part = cropTo(picture, box)
  expect([Math.round(part.x), Math.round(part.y)]).toEqual([x, y])
  expect(part.width / part.height).toBeCloseTo(box.width / box.height)
  expect(part.x * 2 + part.width).toBeCloseTo(picture.width)
})

/** Every character is 10 wide. */
const measure = (text: string) => [...text].length * 10

// A row of 40 holds four characters. The last row allowed gives up two of them for the dots, and
// an emoji counts as one character, so it is not split.
it.each([
  ['', 2, ['']],
  ['一行正好', 2, ['一行正好']],
  ['一行正好两行正好', 2, ['一行正好', '两行正好']],
  ['一行正好两行正好了', 2, ['一行正好', '两行....']],
  ['😀😀😀😀😀', 1, ['😀😀....']],
])('breaks "%s" into at most %i rows', (text, rows, lines) => {
  expect(wrapText(text, { width: 40, rows }, measure)).toEqual(lines)
})
