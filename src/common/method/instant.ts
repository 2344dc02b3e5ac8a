const HOUR_MS = 3_600_000
/** China has one zone and no summer time. The phone may be set to any other. */
const ZONE_MS = 8 * HOUR_MS

/** What a clock in China shows. */
export function partsOf(date: Date) {
  const clock = new Date(date.getTime() + ZONE_MS)
  return {
    year: clock.getUTCFullYear(),
    month: clock.getUTCMonth() + 1,
    day: clock.getUTCDate(),
    /** From 1, a Monday, to 7. */
    weekday: clock.getUTCDay() || 7,
    hour: clock.getUTCHours(),
    minute: clock.getUTCMinutes(),
    second: clock.getUTCSeconds(),
  }
}

/** When a clock in China shows this. Day 0 is the last one of the month before, and so on. */
export const dateOf = (year: number, month: number, day = 1, hour = 0, minute = 0, second = 0) =>
  new Date(Date.UTC(year, month - 1, day, hour, minute, second) - ZONE_MS)

/** The beginning of a date's day, or of the one so many days later. */
export function midnight(date: Date, daysOn = 0): Date {
  const { year, month, day } = partsOf(date)
  return dateOf(year, month, day + daysOn)
}

/** From a full hour on, with all of today: a list that is pulled down asks for the same time, and finds what is new. */
export const lastDays = (now: Date, days: number): [begin: Date, end: Date] => [
  new Date(now.getTime() - (now.getTime() % HOUR_MS) - days * 24 * HOUR_MS),
  midnight(now, 1),
]

export const daysIn = (year: number, month: number) => partsOf(dateOf(year, month + 1, 0)).day

const MONTH = '(0?[1-9]|1[0-2])'
const DAY = '(0?[1-9]|[12]\\d|3[01])'
const WITHOUT_ZONE = new RegExp(
  `^(\\d{4})(?:[-/]${MONTH}(?:[-/]${DAY}(?:[ T]+([01]?\\d|2[0-4]):([0-5]?\\d)(?::([0-5]?\\d)(?:\\.\\d+)?)?)?)?)?$`,
)

/** Milliseconds of a date text, which without a zone means China's time. No browser need know its form. */
export function readInstant(text: string): number {
  const [, year, ...rest] = WITHOUT_ZONE.exec(text.trim()) ?? []
  if (!year) return Date.parse(text)
  const [month, day, hour, minute, second] = rest.map((part) => (part ? Number(part) : undefined))
  return dateOf(Number(year), month ?? 1, day, hour, minute, second).getTime()
}
