import type { ShareGroupRecord } from '@/common/api/activity/lists'
import { serverNow } from '@/common/clock'

const deadlines = new WeakMap<ShareGroupRecord, number>()

/** A row's seconds count from when it is first drawn, whatever its page shows in its place meanwhile. */
export function getDeadline(row: ShareGroupRecord) {
  if (row.count_down && !deadlines.has(row)) deadlines.set(row, serverNow() + row.count_down * 1000)
  return deadlines.get(row)
}
