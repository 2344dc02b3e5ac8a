/*
 * Follows one form from blank entries through the check for missing fields to the answers sent.
 */
import { expect, test } from 'vitest'
import { blankEntries, findMissing, toAnswers } from './answers'

test('required fields are missed in the order of the form; a choice of 0 counts and photos are joined', () => {
  const entries = blankEntries({
    fields: [
      { fieldId: 9, name: '照片', type: '3', isMust: 1 },
      { fieldId: 2, name: '方式', type: 5, isMust: 1 },
      { fieldId: 1, name: '备注', type: 0 },
    ],
  })
  const enter = (index: number, given: object) => Object.assign(entries[index] ?? {}, given)
  // A photo list holding only an empty string counts as missing. The type '3' is text here, and
  // must still be treated as photos.
  enter(0, { photoList: [''] })
  expect(findMissing(entries)).toBe('请选择照片')
  enter(0, { photoList: ['a', '', 'b'] })
  expect(findMissing(entries)).toBe('请填写方式')
  enter(1, { value: 0 })
  expect(findMissing(entries)).toBeUndefined()
  expect(toAnswers(entries).map(({ value }) => value)).toEqual(['a&&b', 0, ''])
})
