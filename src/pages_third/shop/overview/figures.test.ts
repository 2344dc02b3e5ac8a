/*
 * Checks the arithmetic behind the figures of a shop: present periods, amounts, the visible part
 * of the chart and its marks. No page is mounted, as the functions give plain values.
 */
import { expect, test } from 'vitest'
import { chartOptions, valueMarks } from './chart'
import { figureText, presentTimes, timeFields, trendValues } from './figures'

// 1 March 2026 is a Sunday, so its week began six days earlier, on 23 February.
test('a Sunday ends its week, and a month travels as one field', () => {
  expect(
    presentTimes(new Date('2026-03-01T00:00+08:00')).map((time, type) => timeFields(type, time)),
  ).toEqual([
    { beginDate: '2026-03-01', endDate: '2026-03-01' },
    { beginDate: '2026-02-23', endDate: '2026-03-01' },
    { yearMonth: '2026-03' },
  ])
})

test('only an amount is read in yuan', () => {
  expect([figureText('saleAmt', 150), figureText('saleAmt', 150, ''), figureText('num', 150)]).toEqual([
    '¥1.50',
    '1.50',
    '150',
  ])
  // A row without the index leaves a gap, while an amount of 0 remains a value.
  expect(trendValues([{ saleAmt: 150 }, {}, { saleAmt: 0 }], 'saleAmt')).toEqual([1.5, null, 0])
})

// Seven dates just fit and start at -0.5. With eight, the view starts one later and the bottom
// margin shrinks from 40 to 10; both end half a column after the last date.
test.each([
  [7, 40, -0.5],
  [8, 10, 0.5],
])('%i dates leave %i below and begin at %f', (length, margin, min) => {
  const series = { name: '', categories: Array(length).fill(''), values: Array(length).fill(0) }
  const { padding, scales } = chartOptions(series, { width: 1, height: 1, rgb: '', ink: '', fontFamily: '' })
  expect([padding?.[2], scales?.x]).toMatchObject([margin, { min, max: length - 0.5 }])
})

test.each([
  [[0, null], 0, 5],
  [[12.5, 1280], 0, 1500],
  [[-30, 40], -40, 60],
])('the marks of %j span them', (values, first, last) => {
  // Only the number of marks and the two ends are compared.
  expect(valueMarks(values)).toMatchObject({ length: 6, 0: first, 5: last })
})
