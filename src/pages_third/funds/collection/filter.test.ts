/*
 * Tests how the collection filter turns its choice into a range of times, with the clock set by
 * hand where the present matters. The offsets in the set times fix the instant, and the expected
 * texts are in that same zone.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { Period } from '@/components/picker/periods'
import { CUSTOM, daysOf, defaultFilter, isTooLong, rangeOf } from './filter'

afterEach(() => void vi.useRealTimers())

test('a custom range holds all of its last day, and its dates lie at most a week apart', () => {
  const customDates: Period = ['2025-02-21', '2025-02-28']
  const range = rangeOf({ ...defaultFilter(), time: CUSTOM, customDates })
  // The range ends at the midnight after the last day; `daysOf` has to lead back to the 28th.
  expect(range).toEqual({ beginTime: '2025-02-21 00:00:00', endTime: '2025-03-01 00:00:00' })
  expect(daysOf(range)).toEqual(customDates)
  // From the 21st to the 28th is exactly seven days and passes; from the 20th it is eight.
  expect([isTooLong(customDates), isTooLong(['2025-02-20', '2025-02-28'])]).toEqual([false, true])
})

test('today is another day after midnight', () => {
  vi.useFakeTimers({ now: new Date('2025-02-28T23:59+08:00') })
  const filter = defaultFilter()
  vi.setSystemTime(new Date('2025-03-01T00:01+08:00'))
  expect(rangeOf(filter)).toEqual({ beginTime: '2025-03-01 00:00:00', endTime: '2025-03-02 00:00:00' })
})

test('a pull-down asks for the same last seven days', () => {
  vi.useFakeTimers({ now: new Date('2025-02-28T14:10:20+08:00') })
  const filter = { ...defaultFilter(), time: 3 }
  // The begin is cut to the hour, 14:00, so asking again within it gives the same range.
  const range = rangeOf(filter)
  vi.setSystemTime(new Date('2025-02-28T14:11+08:00'))
  expect(rangeOf(filter)).toEqual(range)
  expect(range).toEqual({ beginTime: '2025-02-21 14:00:00', endTime: '2025-03-01 00:00:00' })
})
