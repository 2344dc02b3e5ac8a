import type { RankingQuery, TrendRow } from '@/common/api/store/figures'
import { serverDate } from '@/common/clock'
import { getSum, getYuan } from '@/common/filters/money'
import { midnight, partsOf } from '@/common/method/instant'
import { getFoDate } from '@/common/method/time'
import type { Period, PeriodTab } from '@/components/picker/periods'

/** Each with the name of the period before it. */
export const PERIODS: (PeriodTab & { before: string })[] = [
  { key: 0, title: '今天', before: '昨天' },
  { key: -6, title: '近7天', before: '上7天' },
  { key: -29, title: '近30天', before: '上30天' },
  { key: 'custom', title: '自定义', before: '上周期' },
]

export const TREND_PERIODS = PERIODS.slice(1)

export const toDays = ([beginDate, endDate]: Period) => ({ beginDate, endDate })

const isAmount = (indexKey?: string) => !!indexKey?.includes('Amt')

/** The value of an index as it is read: an amount in yuan, behind the sign. */
export function figureText(
  indexKey: string | undefined,
  value: number | null | undefined,
  sign = '¥',
): string {
  if (value === undefined || value === null) return '-'
  return isAmount(indexKey) ? sign + getSum(value) : String(value)
}

/** An index day by day, amounts in yuan. A day without a value is a gap. */
export const trendValues = (rows: TrendRow[], indexKey: string) =>
  rows.map((row) => {
    const value = Number.parseFloat(String(row[indexKey]))
    if (Number.isNaN(value)) return null
    return isAmount(indexKey) ? Number(getYuan(value)) : value
  })

/** A day or a month, or the Monday and the Sunday of a week. */
export type RankedTime = string | string[]

export const TIME_TYPES = [
  { name: '按日', format: 'yyyy-MM-dd', field: 'days' },
  { name: '按周', format: 'yyyy-MM-week', field: 'days' },
  { name: '按月', format: 'yyyy-MM', field: 'yearMonth' },
] as const

/** The present day, week and month, in the order of the time types. */
export function presentTimes(now = serverDate()): RankedTime[] {
  const monday = 1 - partsOf(now).weekday
  const week = [monday, monday + 6].map((days) => getFoDate(midnight(now, days)))
  const today = getFoDate(now)
  return [today, week, today.slice(0, 'yyyy-MM'.length)]
}

export function timeFields(timeType: number, time: RankedTime): RankingQuery {
  const [first, last = first] = [time].flat().map((date) => date.replaceAll('/', '-'))
  return TIME_TYPES[timeType]?.field === 'yearMonth'
    ? { yearMonth: first }
    : { beginDate: first, endDate: last }
}

export const timeLabel = (time: RankedTime) =>
  [time]
    .flat()
    .map((date) => date.replaceAll('-', '/'))
    .join('-') || '-'
