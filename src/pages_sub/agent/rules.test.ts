/*
 * Checks the rules of the application form's fields and of the certificate's layout, as plain
 * functions without a page.
 */
import { expect, test } from 'vitest'
import { findMissing, handleIdCard, toAnswers, toRows } from './application/fields'
import { layCertificate, wrapLines } from './pictures/certificate'

test('a province takes its city and area into one row, and all are sent', () => {
  // The first city has no province before it and stays a row of its own; the province takes the
  // two after it. That makes two rows but still four answers.
  const regions = ['city', 'province', 'city', 'area']
  const rows = toRows(
    regions.map((keyFlag, fieldId) => ({
      fieldId,
      title: keyFlag,
      format: 'region',
      keyFlag,
      required: !!fieldId,
    })),
  )
  expect(rows).toHaveLength(2)
  expect(toAnswers(rows).map(({ name }) => name)).toEqual(regions)
  // The first field has the id 0 and so isn't required, which makes the province the first one
  // missing.
  expect(findMissing(rows)).toBe('请选择province')
})

test('only a number field is sent as a number', () => {
  const rows = toRows(['number', 'number', 'text'].map((format, fieldId) => ({ fieldId, title: '', format })))
  for (const [at, row] of rows.entries()) row.value = at === 1 ? '三十' : '30'
  expect(toAnswers(rows).map(({ value }) => value)).toEqual([30, '三十', '30'])
})

// On the day set below, the first person turns 33, while the second, born a day later in the year,
// is still 32. An odd order digit (1) gives 男 and an even one (2) 女. The last number has 16
// digits, fits neither form and fills nothing.
test.each([
  ['33010619930520121X', [33, '男']],
  ['330106930521122', [32, '女']],
  ['3301061993052012', ['', '']],
])('the identity number %s gives %j', (idCard, values) => {
  const rows = toRows(['年龄', '性别'].map((title, fieldId) => ({ fieldId, title, format: 'text' })))
  handleIdCard(rows, idCard, new Date('2026-05-20T00:00+08:00'))
  expect(rows.map(({ value }) => value)).toEqual(values)
})

test('a text that is too long ends in dots', () => {
  expect(wrapLines('一二三四五六七八九十', 60, 20, 2)).toEqual(['一二三', '四五....'])
})

test("a company's own layout never draws the whole identity number", () => {
  // The item has no width, so its text is drawn in one piece: 16 characters keep four at each end
  // around eight stars.
  const showFormat = { width: 9, height: 9, list: [{ type: 'text', lei: 'idNum' }] }
  expect(layCertificate({ idNum: 'ABCD12345678WXYZ', showFormat }, '').strokes).toMatchObject([
    { text: 'ABCD********WXYZ' },
  ])
})
