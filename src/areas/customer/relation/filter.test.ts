import { expect, test } from 'vitest'
import { reversedRange } from './filter'

const [early, late] = ['2026-01-09', '2026-01-10']

test.each([
  [{ join_start_time: late, join_end_time: late, bind_start_time: late }, undefined],
  [
    { upgrade_start_time: late, upgrade_end_time: early, bind_start_time: late, bind_end_time: early },
    '绑定开始时间不能大于结束时间',
  ],
])('the first reversed range is told (%#)', (filter, mistake) => {
  expect(reversedRange(filter)).toBe(mistake)
})
