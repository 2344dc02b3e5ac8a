import type { Place } from '../world'

export const MINUTE = 60_000
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

/** The server's time. A test can put it forward, through "/dev/clock". */
export const now = ({ world }: Pick<Place, 'world'>) => Date.now() + world.clockShift

/** Does something as if it had happened `ms` ago: for seeds with a past. */
export function ago<T>({ world }: Pick<Place, 'world'>, ms: number, act: () => T): T {
  world.clockShift -= ms
  try {
    return act()
  } finally {
    world.clockShift += ms
  }
}

/** The start of the hour in which a time lies. */
export const onTheHour = (time: number) => time - (time % HOUR)

/** The server tells and reads times as China's clocks show them, whatever the machine's zone. */
const ZONE = 8 * HOUR

/** "2025-03-08 09:05:00" */
export const timeText = (time: number) => new Date(time + ZONE).toISOString().slice(0, 19).replace('T', ' ')

/** "2025-03-08" */
export const dayText = (time: number) => timeText(time).slice(0, 10)

export function dayParts(time: number) {
  const [year = 0, month = 1, day = 1] = dayText(time).split('-').map(Number)
  return { year, month, day }
}

/** When a day begins. Month 0 is the last one of the year before, and so on. */
export const timeOf = (year: number, month: number, day = 1) => Date.UTC(year, month - 1, day) - ZONE

/** When the day, the week, from Monday, or the month began in which a time lies. */
export function beginningOf(period: 'day' | 'week' | 'month', time: number): number {
  const { year, month, day } = dayParts(time)
  const daysBack = { day: 0, week: (new Date(time + ZONE).getUTCDay() + 6) % 7, month: day - 1 }
  return timeOf(year, month, day - daysBack[period])
}

/** An hour of one digit as two, like every other time. */
export const padHour = (text: string) => text.replace(/ (\d):/, ' 0$1:')

/** Reads "2025-03-08", with or without a time. */
export function readTime(text: string): number {
  const [day, time = '00:00'] = padHour(text).split(' ')
  return Date.parse(`${day}T${time}+08:00`)
}
