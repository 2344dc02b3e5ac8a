import { serverDate } from '@/common/clock'
import { midnight } from '@/common/method/instant'
import { getFoDate } from '@/common/method/time'

export interface PeriodTab {
  /** How many days before today the period begins, as 0 or a negative number; "custom": two chosen dates. */
  key: number | 'custom'
  title: string
  /** The period ends on the day it begins. */
  isYesterday?: boolean
}

/** The first and the last day, as "yyyy-MM-dd". */
export type Period = [first: string, last: string]

export function periodOf({ key, isYesterday }: PeriodTab, now = serverDate()): Period | undefined {
  if (key === 'custom') return
  return [key, isYesterday ? key : 0].map((days) => getFoDate(midnight(now, days))) as Period
}

/** A custom period with one date set. The other gives way where the two would be in the wrong order. */
export function setDate(dates: Period, end: 0 | 1, date: string): Period {
  const [first, last] = dates.with(end, date) as Period
  if (!first || !last || first <= last) return [first, last]
  return end ? ['', last] : [first, '']
}
