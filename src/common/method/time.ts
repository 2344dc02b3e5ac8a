import { partsOf, readInstant } from './instant'

// Dates and times as a clock in China shows them.

/** "yyyy-MM-dd" */
export function getFoDate(date: Date): string {
  const { year, month, day } = partsOf(date)
  return [year, buZero(month), buZero(day)].join('-')
}

/** "HH:mm" */
export function getFoTime(date: Date): string {
  const { hour, minute } = partsOf(date)
  return `${buZero(hour)}:${buZero(minute)}`
}

/** "yyyy-MM-dd HH:mm:ss" */
export function getFoDateTime(date: Date): string {
  return `${getFoDate(date)} ${getFoTime(date)}:${buZero(partsOf(date).second)}`
}

/** At least two characters, with a zero in front. */
export function buZero(value: number | string): string {
  const text = String(value)
  return text.length < 2 ? `0${text}` : text
}

export interface TimeParts<T = string> {
  d: T
  h: T
  m: T
  s: T
}

/** Splits a length in seconds. Days are split off above 24 hours, unless `noDays`. */
export function getTimeByNum(seconds: number, unpadded?: false, noDays?: boolean): TimeParts
export function getTimeByNum(seconds: number, unpadded: true, noDays?: boolean): TimeParts<number>
export function getTimeByNum(seconds: number, unpadded = false, noDays = false): TimeParts<string | number> {
  const hours = Math.floor(seconds / 3600)
  const hasDays = !noDays && hours > 24
  const parts = {
    d: hasDays ? Math.floor(hours / 24) : 0,
    h: hasDays ? hours % 24 : hours,
    m: Math.floor((seconds % 3600) / 60),
    s: seconds % 60,
  }
  if (unpadded) return parts
  return { d: buZero(parts.d), h: buZero(parts.h), m: buZero(parts.m), s: buZero(parts.s) }
}

/** -1 when the first date text is later, 1 when it is earlier, 0 also when one can't be read. */
export function compareTime(first: unknown, second: unknown): -1 | 0 | 1 {
  const difference = instant(first) - instant(second)
  if (difference > 0) return -1
  return difference < 0 ? 1 : 0
}

const instant = (value: unknown) => (typeof value === 'string' ? readInstant(value) : 0)

export interface CountDownOptions {
  /** Whole seconds. */
  time?: number
  /** Gets the whole seconds left, at once and then twice a second. */
  runFn?: (left: number) => void
  /** Gets `time` at the end. */
  callback?: (time: number) => void
}

export interface CountDown {
  /** Ends the count-down and returns the whole seconds that had passed. Silent: without `callback`. */
  stop(silent?: boolean): number | undefined
}

/** Counts down by the wall clock. */
export function exCountDownTime({ time = 0, runFn, callback }: CountDownOptions): CountDown {
  let last = Date.now()
  let elapsed = 0
  let stopped = false
  let timer: ReturnType<typeof setTimeout> | undefined

  function stop(silent = false) {
    if (stopped) return
    stopped = true
    clearTimeout(timer)
    if (!silent) callback?.(time)
    return Math.floor(elapsed / 1000)
  }

  function tick(now: number) {
    // A clock that was put back lengthens nothing.
    elapsed += Math.max(0, now - last)
    last = now
    const left = time * 1000 - elapsed
    if (left <= 0) return stop()
    timer = setTimeout(() => tick(Date.now()), 500)
    runFn?.(Math.floor(left / 1000))
  }

  tick(last)
  return { stop }
}
