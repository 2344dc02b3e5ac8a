/*
 * Chooses filters on one day and converts them to request parameters on the next, to show which
 * periods move along with the date.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { choose, createFilters, toApplied, toParams } from './filters'

test.each([
  [['近7天'], '2025-02-25 00:00:00', '2025-03-03 23:59:59'],
  [['昨天'], '2025-03-02 00:00:00', '2025-03-02 23:59:59'],
  [['今天', '自定义'], '2025-03-02 00:00:00', '2025-03-02 23:59:59'],
  [['近30天', '全部时间'], '', ''],
])('the day after, the times %j are sent as %s to %s', (labels, startTime, endTime) => {
  // "自定义" takes over the range that "今天" left, 2 March, and still sends it on 3 March.
  vi.setSystemTime(new Date('2025-03-02T10:00+08:00'))
  onTestFinished(() => void vi.useRealTimers())
  const filters = createFilters()
  for (const label of [...labels, '盘点调整'])
    for (const group of filters)
      for (const option of group.opts) if (option.label === label) choose(group, option)
  vi.setSystemTime(new Date('2025-03-03T10:00+08:00'))
  expect(toParams(filters.map(toApplied))).toEqual({
    startTime,
    endTime,
    operatorId: '',
    changeType: 'count',
  })
})
