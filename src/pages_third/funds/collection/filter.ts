/*
 * Turns the choices of the collection list's filter into the query for the server, and into labels
 * for the screen. The filter holds which period was chosen, not its dates; `rangeOf` works them
 * out from the server's clock each time it is asked. A range runs from its begin up to, but not
 * including, its end, and `daysOf` relies on that to find the last day.
 */
import type { CollectionQuery, OfflineMark } from '@/common/api/pos'
import { serverDate } from '@/common/clock'
import { lastDays, midnight, readInstant } from '@/common/method/instant'
import { getFoDate, getFoDateTime } from '@/common/method/time'
import type { Period } from '@/components/picker/periods'

type Range = Pick<CollectionQuery, 'beginTime' | 'endTime'>

/** Empty values stand for all. */
export interface CollectionFilter {
  /**
   * The `value` of an entry in `TIMES`, not its place there.
   */
  time: number
  customDates?: Period
  collectUserId: number | ''
  offlinePaymentType: OfflineMark | ''
}

const WEEK_MS = 7 * 24 * 3_600_000
const TODAY = 1
export const CUSTOM = 4

const between = (begin: Date, end: Date): Range => ({
  beginTime: getFoDateTime(begin),
  endTime: getFoDateTime(end),
})
const dayOf = (text: string) => new Date(readInstant(text))

/**
 * Each entry works out its range from the given moment. The custom one without dates covers today,
 * since both of its days default to it.
 */
export const TIMES = [
  { value: TODAY, label: '今天', rangeAt: (now: Date) => between(midnight(now), midnight(now, 1)) },
  { value: 2, label: '昨天', rangeAt: (now: Date) => between(midnight(now, -1), midnight(now)) },
  { value: 3, label: '近7天', rangeAt: (now: Date) => between(...lastDays(now, 7)) },
  {
    value: CUSTOM,
    label: '自定义',
    /** With all of the last day. */
    rangeAt: (now: Date, [first, last]: Period = [getFoDate(now), getFoDate(now)]) =>
      between(dayOf(first), midnight(dayOf(last), 1)),
  },
] as const

export const WAYS = [
  { value: '', label: '全部' },
  { value: 'selfAliPay', label: '支付宝' },
  { value: 'selfWxPay', label: '微信' },
  { value: 'cash', label: '现金' },
  { value: 'selfPosPay', label: 'POS收款' },
] as const

export const MARK_TEXTS: Record<string, string> = {
  cash: '现金',
  selfWxPay: '微信',
  selfAliPay: '支付宝',
  selfPosPay: 'pos收款',
}

export const defaultFilter = (): CollectionFilter => ({
  time: TODAY,
  collectUserId: '',
  offlinePaymentType: '',
})

/**
 * Both dates are parsed in the same way, so the difference is in whole days. Exactly seven days
 * apart still passes, which makes eight calendar days with both ends.
 */
export const isTooLong = ([first, last]: Period) => Date.parse(last) - Date.parse(first) > WEEK_MS

/** By the clock: after midnight, today is another day. */
export const rangeOf = ({ time, customDates }: CollectionFilter): Range =>
  (TIMES.find(({ value }) => value === time) ?? TIMES[0]).rangeAt(serverDate(), customDates)

/** The first and the last day that a range touches. */
export function daysOf({ beginTime, endTime }: Range): Period {
  // An end of 2025-03-01 00:00:00 belongs to the next day; one millisecond earlier gives February
  // 28 as the last day.
  const lastMoment = readInstant(endTime) - 1
  return [beginTime.slice(0, 10), getFoDate(new Date(lastMoment))]
}

export function timeLabel(time: number, customDates?: Period) {
  // Gives "2025.02.21 - 2025.02.28"; without dates, the custom period shows its plain label.
  if (time === CUSTOM && customDates) return customDates.map((day) => day.replaceAll('-', '.')).join(' - ')
  return TIMES.find(({ value }) => value === time)?.label ?? ''
}

/**
 * Spreading an empty string adds nothing, so a choice of "all" leaves its key out of the query
 * instead of sending it empty.
 */
export function toQuery(filter: CollectionFilter): CollectionQuery {
  const { collectUserId, offlinePaymentType } = filter
  return {
    ...rangeOf(filter),
    ...(collectUserId && { collectUserId }),
    ...(offlinePaymentType && { offlinePaymentType }),
  }
}
