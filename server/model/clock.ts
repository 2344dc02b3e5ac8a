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
export const onTheHour = (time: number) => new Date(time).setMinutes(0, 0, 0)

const pad = (part: number) => String(part).padStart(2, '0')

/** "2025-03-08", in local time. */
export function dayText(time: number): string {
  const date = new Date(time)
  return [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(pad).join('-')
}

/** "2025-03-08 09:05:00", in local time. */
export function timeText(time: number): string {
  const date = new Date(time)
  return `${dayText(time)} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(pad).join(':')}`
}
