/*
 * Checks how a tab's day offset becomes a first and last day, and how a custom pair stays in
 * order.
 */
import { expect, it } from 'vitest'
import { periodOf, setDate } from './periods'

/**
 * On 1 March the offsets must cross into February, which has 28 days in 2026: -6 gives the 23rd.
 */
const now = new Date('2026-03-01T23:59+08:00')

it.each([
  [{ key: 0, title: '今天' }, ['2026-03-01', '2026-03-01']],
  [{ key: -1, title: '昨天', isYesterday: true }, ['2026-02-28', '2026-02-28']],
  [{ key: -6, title: '近7天' }, ['2026-02-23', '2026-03-01']],
  [{ key: 'custom', title: '自定义' } as const, undefined],
])('reads the period of %o', (tab, period) => {
  expect(periodOf(tab, now)).toEqual(period)
})

it('drops the other date of a custom period that would run backwards', () => {
  expect(setDate(['2026-03-05', '2026-03-09'], 0, '2026-03-10')).toEqual(['2026-03-10', ''])
  expect(setDate(['2026-03-05', '2026-03-09'], 1, '2026-03-04')).toEqual(['', '2026-03-04'])
  // Equal dates count as ordered, so a single day keeps both ends.
  expect(setDate(['2026-03-05', ''], 1, '2026-03-05')).toEqual(['2026-03-05', '2026-03-05'])
})
