import type { StockDirection } from '@/common/api/warehouse'
import { serverDate } from '@/common/clock'
import { partsOf } from '@/common/method/instant'
import { getFoDate } from '@/common/method/time'
import { type Period, periodOf } from '@/components/picker/periods'

export type FilterValue = string | number
type FilterOption = { label: string; value: FilterValue }

/** Its options stand under a key of the host's choice. */
export type RecordFilter<Key extends string = 'opts'> = {
  label: string
  /** The key that its value is sent under; "date" and "datetime" make a time group. */
  type: string
  /** The default. */
  value: FilterValue
} & Record<Key, FilterOption[]>

export const ALL = -1
/** One less is the year before, and so on. A time value from 0 up counts days back. */
const THIS_YEAR = -800
export const CUSTOM = -999

export const isTimeGroup = ({ type }: { type: string }) => type === 'date' || type === 'datetime'

function daysOf(value: number, now: Date): Period | undefined {
  if (value >= 0 || value === CUSTOM) return periodOf({ key: -Math.max(value, 0), title: '' }, now)
  if (!(value <= THIS_YEAR && value > CUSTOM)) return
  const year = partsOf(now).year + value - THIS_YEAR
  return [`${year}-01-01`, value === THIS_YEAR ? getFoDate(now) : `${year}-12-31`]
}

export function rangeOf(value: FilterValue, type: string, now = serverDate()): Period {
  const days = daysOf(Number(value), now)
  if (!days) return ['', '']
  return type === 'datetime' ? [`${days[0]} 00:00`, `${days[1]} 23:59`] : days
}

/** A range as it is sent. */
export function toTimes([start, end]: Period, type: string) {
  const [first, last] = type === 'datetime' ? [':00', ':00'] : [' 00:00:00', ' 23:59:59']
  return { ...(start && { startTime: start + first }), ...(end && { endTime: end + last }) }
}

const KINDS: Record<StockDirection, FilterOption[]> = {
  out: [
    { label: '移仓', value: 'move_out' },
    { label: '提货', value: 'agent_out' },
  ],
  in: [
    { label: '移仓', value: 'move_in' },
    { label: '售后', value: 'after_sale_in' },
  ],
}

export const filtersOf = (direction: StockDirection): RecordFilter[] => [
  {
    label: '选择进仓类型',
    type: 'changeType',
    value: ALL,
    opts: [{ label: '全部', value: ALL }, ...KINDS[direction]],
  },
  {
    label: '选择时间范围',
    type: 'date',
    value: ALL,
    opts: [
      { label: '全部', value: ALL },
      { label: '1个月内', value: 30 },
      { label: '3个月内', value: 90 },
      { label: '半年内', value: 180 },
      { label: '今年', value: THIS_YEAR },
      { label: `${partsOf(serverDate()).year - 1}年`, value: THIS_YEAR - 1 },
      { label: '自定义', value: CUSTOM },
    ],
  },
]
