import { dateOf, daysIn, partsOf } from '@/common/method/instant'
import { getFoDate } from '@/common/method/time'

// Days are texts "yyyy-MM-dd", whose order is that of time.

export interface DayCell {
  date: string
  number: number
  /** Of the month before or after. */
  isGrey: boolean
}

function read(date: string) {
  const [year = 0, month = 1, day = 1] = date.split('-').map(Number)
  return { year, month, day }
}

/** The whole weeks, from Monday, that hold the month of a day. */
export function gridOf(date: string): DayCell[] {
  const { year, month } = read(date)
  const leading = partsOf(dateOf(year, month)).weekday - 1
  const length = Math.ceil((leading + daysIn(year, month)) / 7) * 7
  return Array.from({ length }, (_, at) => {
    const day = dateOf(year, month, at - leading + 1)
    const shown = partsOf(day)
    return { date: getFoDate(day), number: shown.day, isGrey: shown.month !== month }
  })
}

/** The same day of another month, or that month's last. */
function dayIn(year: number, month: number, day: number) {
  return getFoDate(dateOf(year, month, Math.min(day, daysIn(year, month))))
}

export function stepMonth(date: string, step: number) {
  const { year, month, day } = read(date)
  return dayIn(year, month + step, day)
}

/** `target` is "yyyy-MM". */
export function moveToMonth(date: string, target: string) {
  const { year, month } = read(target)
  return dayIn(year, month, read(date).day)
}

export const monthTitle = (date: string) => `${date.slice(0, 4)}年${date.slice(5, 7)}月`
export const dayTitle = (date: string) => `${read(date).month}月${date.slice(8)}日的任务`
