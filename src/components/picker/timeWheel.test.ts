/*
 * Checks the wheel's pure functions at a fixed time, without mounting a component. Most cases
 * build the columns from settings and a partial choice, then read the completed choice back as
 * text. They cover which columns a format shows, where a column lands when its entry is missing or
 * outside the limit, and how weeks are listed and found.
 */
import { describe, expect, it } from 'vitest'
import { partsOf } from '@/common/method/instant'
import { buildTimeWheel, formatTime, moveTo, startOf, type TimeSettings } from './timeWheel'

const now = new Date('2026-03-20T09:05+08:00')

/**
 * `given` overrides the default settings, while `chosen` stands for columns the user has already
 * moved; the others start at `now`.
 */
function open(given: Partial<TimeSettings> = {}, chosen = {}) {
  const settings = { format: 'yyyy-MM-dd hh:mm', start: partsOf(now), now, ...given }
  const { columns, choice } = buildTimeWheel(settings, chosen)
  const names = (part: string) => columns.find((column) => column.part === part)?.rows.map(({ name }) => name)
  return { settings, columns, choice, names, text: formatTime(settings.format, columns, choice) }
}

it.each([
  ['yyyy-MM-dd hh:mm', '2026-03-20 09:05', 5],
  ['yyyy-MM-dd HH:mm:ss', '2026-03-20 09:05:00', 5],
  ['yyyy-MM', '2026-03', 2],
  ['yyyyMMdd', '20260320', 3],
  ['HH:mm', '09:05', 2],
])('shows the columns of %s and writes %s', (format, text, shown) => {
  const wheel = open({ format })
  expect(wheel.text).toBe(text)
  expect(wheel.columns.filter((column) => column.shown)).toHaveLength(shown)
})

it('ends today when nothing later can be chosen', () => {
  const today = open({ untilNow: true })
  expect(today.names('year')?.at(-1)).toBe('2026年')
  expect(today.names('month')?.at(-1)).toBe('3月')
  expect(today.names('day')?.at(-1)).toBe('20号')
  expect(open({ untilNow: true }, { year: 2025 }).names('month')?.at(-1)).toBe('12月')
})

it('keeps the choice inside columns that became shorter', () => {
  // April has no 31st, so the day returns to its start, the 20th.
  expect(open({}, { month: 4, day: 31 }).text).toBe('2026-04-20 09:05')
  // Here the start, 31, lies beyond February as well, so the last day is taken. The start text
  // names no time, which gives 00:00.
  expect(open({ start: startOf('2026-01-31', now) }, { month: 2, day: 31 }).text).toBe('2026-02-28 00:00')
  expect(open({ untilNow: true }, { year: 2090, month: 12 }).text).toBe('2026-03-20 09:05')
})

describe('limits', () => {
  const limit = { begin: '2026-06-10', end: '2027-02-03 12:30' }

  it('opens on the first entries inside, where the start lies outside', () => {
    // March lies before the limit, so the month moves to June, the first free one. The start's day
    // 20 is free there and stays.
    expect(open({ limit }).text).toBe('2026-06-20 09:05')
  })

  it.each([
    [{ year: 2026, month: 6, day: 9 }, ['day', 'hour', 'minute']],
    [{ year: 2026, month: 5, day: 30 }, ['month', 'day', 'hour', 'minute']],
    [{ year: 2026, month: 7, day: 1 }, []],
    [{ year: 2027, month: 2, day: 3, hour: 12, minute: 30 }, []],
    [{ year: 2027, month: 2, day: 3, hour: 12, minute: 31 }, ['minute']],
    [{ year: 2028 }, ['year', 'month', 'day', 'hour', 'minute']],
  ])('finds %o outside in %o', (chosen, parts) => {
    // A chosen entry is kept even when it is disabled, which lets the test look at its row. Once a
    // column lies outside, those after it do too: 2028 is past the end, so all five are disabled.
    const { columns, choice } = open({ limit }, { month: 1, day: 1, hour: 0, minute: 0, ...chosen })
    const outside = columns.filter(({ part, rows }) => rows.find(({ at }) => at === choice[part])?.disabled)
    expect(outside.map(({ part }) => part)).toEqual(parts)
  })

  it('holds every day when it names only hours', () => {
    // From 09:05 the hour moves to 10, and within that hour the minutes begin at 30.
    expect(open({ format: 'hh:mm', limit: { begin: '10:30', end: '18:00' } }).text).toBe('10:30')
  })
})

describe('weeks', () => {
  const format = 'yyyy-MM-week'

  it('begin on the Mondays of the month', () => {
    // 1 March 2026 is a Sunday, 1 June a Monday.
    expect(open({ format }).text).toEqual(['2026-03-02', '2026-03-08'])
    expect(open({ format }).names('week')).toHaveLength(5)
    expect(open({ format }, { month: 6 }).text).toEqual(['2026-06-01', '2026-06-07'])
    // The Mondays are the 2nd, 9th, 16th and 23rd; a fifth would fall on day 30, past the month's
    // end.
    expect(open({ format }, { month: 2 }).names('week')).toHaveLength(4)
  })

  it('list only those that have begun, when nothing later can be chosen', () => {
    expect(open({ format, untilNow: true }).names('week')).toEqual(['第一周', '第二周', '第三周'])
    // The first Monday, 2 March, is still to come, so the column has no rows and the text is
    // empty.
    expect(open({ format, untilNow: true, now: new Date('2026-03-01T00:00+08:00') }).text).toBe('')
  })

  it('are found again by their dates', () => {
    const { settings } = open({ format })
    // 22 December is the fourth Monday of its month, so the move sets year 2025, month 12 and week
    // 3, counted from 0.
    const moved = moveTo(['2025-12-22', '2025-12-28'], settings, {})
    expect(open({ format }, moved).text).toEqual(['2025-12-22', '2025-12-28'])
  })
})
