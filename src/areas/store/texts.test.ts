/*
 * Checks how opening days and hours are put into words.
 */
import { expect, it } from 'vitest'
import { filterDays, filterHours } from './texts'

// Neighbours are joined in the order given, without sorting: 6, 7, 1 does not run on past Sunday,
// and 3, 1, 2 keeps Wednesday first.
it.each([
  [[1, 2, 3, 4, 5, 6, 7], '周一至周日'],
  [[1, 3, 5], '周一；周三；周五'],
  [[1, 2, 4, 5, 6], '周一至周二；周四至周六'],
  [[6, 7, 1], '周六至周日；周一'],
  [[3, 1, 2], '周三；周一至周二'],
  [null, ''],
])('tells the days %j as "%s"', (days, text) => {
  expect(filterDays(days)).toBe(text)
})

it('tells every range of hours with a tilde', () => {
  expect(filterHours(['09:00-12:00', '14:00-18:00'])).toBe('09:00~12:00；14:00~18:00')
})
