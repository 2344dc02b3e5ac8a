import { expect, test } from 'vitest'
import { customRange, daysOf } from './filter'

test('a custom range holds all of its last day, and its dates lie at most a week apart', () => {
  const range = customRange(['2025-02-21', '2025-02-28'])
  expect(range).toEqual({ beginTime: '2025-02-21 00:00:00', endTime: '2025-03-01 00:00:00' })
  expect(range && daysOf(range)).toEqual(['2025-02-21', '2025-02-28'])
  expect(customRange(['2025-02-20', '2025-02-28'])).toBeUndefined()
})
