import { getFoDate } from '@/common/method/time'

// Days are texts "yyyy-MM-dd", whose order is that of time.

export interface DayCell {
  date: string
  number: number
  /** Of the month before or after. */
  isGrey: boolean
}

function partsOf(date: string) {
  const [year = 0, month = 1, day = 1] = date.split('-').map(Number)
  return { year, month, day }
}

const daysIn = (year: number, month: number) => new Date(year, month, 0).getDate()

/** The whole weeks, from Monday, that hold the month of a day. */
export function gridOf(date: string): DayCell[] {
  const { year, month } = partsOf(date)
  const leading = new Date(year, month - 1, 0).getDay()
  const length = Math.ceil((leading + daysIn(year, month)) / 7) * 7
  return Array.from({ length }, (_, at) => {
    const day = new Date(year, month - 1, at - leading + 1)
    return { date: getFoDate(day), number: day.getDate(), isGrey: day.getMonth() !== month - 1 }
  })
}

/** The same day of another month, or that month's last. */
function dayIn(year: number, month: number, day: number) {
  return getFoDate(new Date(year, month - 1, Math.min(day, daysIn(year, month))))
}

export function stepMonth(date: string, step: number) {
  const { year, month, day } = partsOf(date)
  return dayIn(year, month + step, day)
}

/** `target` is "yyyy-MM". */
export function moveToMonth(date: string, target: string) {
  const { year, month } = partsOf(target)
  return dayIn(year, month, partsOf(date).day)
}

export const monthTitle = (date: string) => `${date.slice(0, 4)}年${date.slice(5, 7)}月`
export const dayTitle = (date: string) => `${partsOf(date).month}月${date.slice(8)}日的任务`
