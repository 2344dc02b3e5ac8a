import type { MonthProgress } from '@/common/api/team/dealers'
import { serverDate } from '@/common/clock'
import { dateOf, partsOf } from '@/common/method/instant'
import { getFoDate } from '@/common/method/time'

export type ShownProgress = MonthProgress & { percent: number }

/** Where the team home leaves the progress for the table page. */
export const PROGRESS_KEY = 'teamProcess'

export function withPercent<T extends MonthProgress>(progress: T): T & ShownProgress {
  const { flag, current = 0, end } = progress
  const share = Number(end) ? (current * 100) / Number(end) : 0
  return { ...progress, percent: flag ? 100 : share }
}

/** This month and the five before it, as "2026-03". */
export function recentMonths(now = serverDate()) {
  const { year, month } = partsOf(now)
  return Array.from({ length: 6 }, (_, back) => getFoDate(dateOf(year, month - back)).slice(0, 7))
}
