import { dateOf, daysIn, partsOf } from '@/common/method/instant'
import { buZero, getFoDate } from '@/common/method/time'

/** Counted as people write them; a week is the place of a Monday in its month, from 0. */
export type TimePart = 'year' | 'month' | 'day' | 'week' | 'hour' | 'minute'
export type TimeChoice = Partial<Record<TimePart, number>>

export interface TimeLimit {
  begin?: string
  end?: string
}

export interface TimeSettings {
  format: string
  /** Where a column stands that the user hasn't moved yet. */
  start: TimeChoice
  /** Offers no day after today. */
  untilNow?: boolean
  yearsBack?: number
  limit?: TimeLimit
  now: Date
}

/** The Monday and the Sunday of a week. */
type Week = [monday: string, sunday: string]

interface TimeRow {
  at: number
  name: string
  value: string | Week
  disabled: boolean
}

export interface TimeColumn {
  part: TimePart
  shown: boolean
  rows: TimeRow[]
}

const WEEKS = ['第一周', '第二周', '第三周', '第四周', '第五周']

const hasWeeks = (format: string) => format.includes('week')

/** Reads "yyyy-MM-dd hh:mm", a leading part of it, "yyyyMMdd" or "hh:mm". */
function readTime(text: string): TimeChoice {
  const parts = text.replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3').match(/\d+/g) ?? []
  const names: TimePart[] = /^\d\d?:/.test(text)
    ? ['hour', 'minute']
    : ['year', 'month', 'day', 'hour', 'minute']
  return Object.fromEntries(parts.slice(0, names.length).map((part, index) => [names[index], Number(part)]))
}

/** Where the wheel starts for a time text; what the text leaves open is the first or, for a date, today. */
export function startOf(text: string, now: Date): TimeChoice {
  const parts = readTime(text)
  if (parts.year) return { month: 1, day: 1, hour: 0, minute: 0, ...parts }
  return { ...partsOf(now), ...parts }
}

/**
 * The columns of the wheel. What one offers depends on the choice in those before it, so the choice is
 * completed on the way: it then holds an entry of every column that has any.
 */
export function buildTimeWheel(settings: TimeSettings, chosen: TimeChoice) {
  const choice: TimeChoice = { ...chosen }
  const columns = partsIn(settings.format).map((part): TimeColumn => {
    const rows = rowsOf(part, settings, choice)
    choice[part] = land(rows, choice[part], settings.start[part] ?? 0)
    return { part, shown: isShown(part, settings.format), rows }
  })
  return { columns, choice }
}

const partsIn = (format: string): TimePart[] => [
  'year',
  'month',
  hasWeeks(format) ? 'week' : 'day',
  'hour',
  'minute',
]

function isShown(part: TimePart, format: string) {
  const tokens = { year: /yyyy/, month: /MM/, day: /dd/, week: /week/, hour: /hh/i, minute: /:mm/ }
  return tokens[part].test(format)
}

/** The chosen entry; without one the start or, where that can't be chosen, the next best. */
function land(rows: TimeRow[], chosen: number | undefined, start: number) {
  if (rows.some(({ at }) => at === chosen)) return chosen
  const free = rows.filter(({ disabled }) => !disabled)
  const last = rows.at(-1)
  const found =
    free.find(({ at }) => at === start) ??
    (last && start > last.at ? free.at(-1) : free[0]) ??
    rows.find(({ at }) => at === start) ??
    last
  return found?.at
}

function rowsOf(part: TimePart, settings: TimeSettings, choice: TimeChoice): TimeRow[] {
  const { year = 0, month = 1 } = choice
  const { untilNow, yearsBack = 120 } = settings
  const today = partsOf(settings.now)
  const row = numberRow(part, settings, choice)
  const isThisYear = untilNow && year === today.year
  const isThisMonth = isThisYear && month === today.month
  switch (part) {
    case 'year':
      return count(today.year - yearsBack, today.year + (untilNow ? 0 : 78), row('年'))
    case 'month':
      return count(1, isThisYear ? today.month : 12, row('月'))
    case 'day':
      return count(1, isThisMonth ? today.day : daysIn(year, month), row('号'))
    case 'week':
      return weekRows(settings, choice)
    case 'hour':
      return count(0, 23, row('时'))
    case 'minute':
      return count(0, 59, row('分'))
  }
}

function count(first: number, last: number, row: (at: number) => TimeRow) {
  return Array.from({ length: last - first + 1 }, (_, index) => row(first + index))
}

function numberRow(part: TimePart, { limit }: TimeSettings, choice: TimeChoice) {
  const isOutside = outside(limit, part, choice)
  const isClock = part === 'hour' || part === 'minute'
  return (unit: string) => (at: number) => ({
    at,
    name: (isClock ? buZero(at) : at) + unit,
    value: buZero(at),
    disabled: isOutside(at),
  })
}

/** The weeks of the month that begin on a Monday. */
function weekRows({ untilNow, limit, now }: TimeSettings, choice: TimeChoice): TimeRow[] {
  const { year = 0, month = 1 } = choice
  const isOutside = outside(limit, 'day', choice)
  const firstMonday = 1 + ((8 - partsOf(dateOf(year, month)).weekday) % 7)
  return WEEKS.map((name, at) => {
    const day = firstMonday + at * 7
    const monday = dateOf(year, month, day)
    const value: Week = [getFoDate(monday), getFoDate(dateOf(year, month, day + 6))]
    return { day, monday, row: { at, name, value, disabled: isOutside(day) } }
  })
    .filter(({ day, monday }) => day <= daysIn(year, month) && !(untilNow && monday >= now))
    .map(({ row }) => row)
}

const SCALE: TimePart[] = ['year', 'month', 'day', 'hour', 'minute']

/** Tells whether an entry lies outside the limit, given the choice in the columns before it. */
function outside({ begin, end }: TimeLimit = {}, part: TimePart, choice: TimeChoice) {
  const first = begin && readBound(begin)
  const last = end && readBound(end)
  const above = SCALE.slice(0, SCALE.indexOf(part))
  const compare = (bound: TimeChoice, at: number) => {
    const apart = above.find((name) => choice[name] !== (bound[name] ?? choice[name]))
    if (apart) return (choice[apart] ?? 0) - (bound[apart] ?? 0)
    return at - (bound[part] ?? at)
  }
  return (at: number) => Boolean((first && compare(first, at) < 0) || (last && compare(last, at) > 0))
}

/** A bound without a date holds for every day. */
function readBound(text: string): TimeChoice {
  const bound = readTime(text)
  return bound.year ? { month: 1, day: 1, hour: 0, minute: 0, ...bound } : bound
}

export function chosenRow({ part, rows }: TimeColumn, choice: TimeChoice) {
  return rows.find(({ at }) => at === choice[part])
}

/** The choice written in the format; in a format of weeks, the week's first and last day. */
export function formatTime(format: string, columns: TimeColumn[], choice: TimeChoice): string | Week {
  const value = (part: TimePart) => {
    const column = columns.find((known) => known.part === part)
    return (column && chosenRow(column, choice)?.value) ?? ''
  }
  if (hasWeeks(format)) return value('week')
  const tokens: Record<string, () => string> = {
    yyyy: () => String(value('year')),
    MM: () => String(value('month')),
    dd: () => String(value('day')),
    hh: () => String(value('hour')),
    HH: () => String(value('hour')),
    mm: () => String(value('minute')),
    ss: () => '00',
  }
  return format.replace(/yyyy|MM|dd|hh|HH|mm|ss/g, (token) => tokens[token]?.() ?? token)
}

/** The choice moved to a time, or to the week that begins on the Monday of a pair. */
export function moveTo(
  time: string | readonly string[],
  settings: TimeSettings,
  choice: TimeChoice,
): TimeChoice {
  const [text = ''] = [time].flat()
  const parts = readTime(text)
  if (!hasWeeks(settings.format)) return { ...choice, ...parts }
  const moved = { ...choice, year: parts.year ?? choice.year, month: parts.month ?? choice.month }
  const week = weekRows(settings, moved).find(({ value }) => value[0] === text)
  return week ? { ...moved, week: week.at } : moved
}
