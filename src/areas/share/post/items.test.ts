/*
 * Checks how poster text is wrapped, cut and put into templates.
 */
import { expect, test } from 'vitest'
import { getTextLine, TEXT, textOf } from './items'

// With a unit of 10, 'ab中' takes 1 + 1 + 2 units, 40 pixels, so a width of 39 breaks it.
test.each([
  ['ab中', 40, 3, ['ab中']],
  ['ab中', 39, 3, ['ab', '中']],
  ['林小满', 9, 9, ['林', '小', '满']],
  ['一二三四五六七八', 40, 3, ['一二', '三四五', '六七八']],
  ['一二三四五六七八九', 40, 3, ['一二', '三四五', '六....']],
])('%s in a width of %i', (text, width, most, lines) => {
  expect(getTextLine(text, 10, width, most)).toEqual(lines)
})

test('a template takes the text as it stands, in every place', () => {
  const item = { type: 'text', x: 0, y: 0, lei: 'name', template: `${TEXT}/${TEXT}` } as const
  expect(textOf(item, { name: '$&' })).toBe('$&/$&')
  expect(textOf(item, {})).toBe('/')
})
