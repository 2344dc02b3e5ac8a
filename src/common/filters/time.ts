import { serverDate, serverNow } from '../clock'
import { partsOf, readInstant } from '../method/instant'
import { addZero } from './count'

/** The formatted time, without its year in this year, and without its date today. */
export function timeFilter(value: number | string | null | undefined, format: string): string {
  const parts = typeof value === 'number' ? partsOfStamp(value) : partsOfText(value ?? '')
  if (!parts || !format || typeof format !== 'string') return ''
  const [year = '', month = '', day = '', hour = '', minute = '', second = ''] = parts
  return shorten(format, parts)
    .replace('YYYY', year)
    .replace('yyyy', year)
    .replace('MM', month)
    .replace('dd', day)
    .replace('HH', hour)
    .replace('mm', minute)
    .replace('ss', second)
}

/** Whether now lies between two instants (milliseconds or date texts). The end may be open. */
export function timeInRange(range: [begin?: Instant, end?: Instant]): boolean {
  const [begin, end] = Array.isArray(range) ? range : []
  const now = serverNow()
  return Boolean(begin) && toInstant(begin) <= now && (!end || now < toInstant(end))
}

type Instant = number | string | null

const toInstant = (value: unknown) => (typeof value === 'string' ? readInstant(value) : Number(value))

/** Year, month, day, hour, minute, second. */
type Parts = string[]

const DATE_TEXT = /^([1-9]\d{3})-(0[1-9]|1[0-2])-(0[1-9]|[12]\d|3[01]) ([01]\d|2[0-3]):([0-5]\d):([0-5]\d)$/

function partsOfText(text: string): Parts | undefined {
  return DATE_TEXT.exec(text)?.slice(1)
}

/** Reads seconds, milliseconds or another power of 1000 by the number of digits. */
function partsOfStamp(stamp: number): Parts | undefined {
  const digits = String(stamp)
  if (!/^[1-9]\d*$/.test(digits) || digits.length % 3 !== 1) return
  return partsOfDate(new Date(stamp * 1000 ** ((13 - digits.length) / 3)))
}

function partsOfDate(date: Date): Parts {
  const { year, month, day, hour, minute, second } = partsOf(date)
  return [year, month, day, hour, minute, second].map((part) => addZero(part))
}

function shorten(format: string, [year, month, day]: Parts) {
  const [thisYear, thisMonth, today] = partsOfDate(serverDate())
  if (year !== thisYear || !format.includes('yyyy')) return format
  const withoutYear = format.slice('yyyy-'.length)
  const blank = withoutYear.indexOf(' ')
  const isToday = month === thisMonth && day === today
  return isToday && blank >= 0 && withoutYear.includes('MM') ? withoutYear.slice(blank + 1) : withoutYear
}
