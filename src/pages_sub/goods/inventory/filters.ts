/*
 * Holds the filters of the stock change list and turns them into request parameters.
 * `createFilters` makes the groups, `choose` writes an option into its group in place, `toApplied`
 * reduces a group to its key and value, and `toParams` merges these into one query. Relative
 * periods are worked out anew in `toApplied`, so a list that is queried later uses the dates of
 * that day.
 */
import type { Id } from '@/common/api'
import type { ChangeFilter } from '@/common/api/inventory'
import { periodOf } from '@/components/picker/periods'
import { CHANGE_TEXTS } from './changes'

/**
 * Marks the leading "all" option of a group; `toParams` sends it as an empty string.
 */
const NO_FILTER = -999
/**
 * Makes `timesOf` keep the group's `range` instead of working out dates.
 */
export const CUSTOM = 9999
const YESTERDAY = -1

export interface FilterOption {
  label: string
  value: Id
}

/** Its `label` and `value` are those of the chosen option. */
export interface FilterGroup extends FilterOption {
  type: 'time' | 'staff' | 'type'
  key: 'time' | 'operatorId' | 'changeType'
  opts: FilterOption[]
  /** Of the time group: start and end as "yyyy/MM/dd hh:mm". */
  range: string[]
}

export interface AppliedFilter extends Pick<FilterGroup, 'key' | 'type'> {
  value: Id | string[]
}

function group(
  type: FilterGroup['type'],
  key: FilterGroup['key'],
  all: string,
  opts: FilterOption[],
): FilterGroup {
  // Spread into the group as well, so that a new group starts unfiltered.
  const first = { label: all, value: NO_FILTER }
  return { ...first, type, key, opts: [first, ...opts], range: [] }
}

export const createFilters = () => [
  group('time', 'time', '全部时间', [
    { label: '今天', value: 1 },
    { label: '昨天', value: YESTERDAY },
    { label: '近7天', value: 7 },
    { label: '近30天', value: 30 },
    { label: '自定义', value: CUSTOM },
  ]),
  group('staff', 'operatorId', '全部员工', []),
  group(
    'type',
    'changeType',
    '全部类型',
    Object.entries(CHANGE_TEXTS).map(([value, label]) => ({ label, value })),
  ),
]

/**
 * Ranges are held with slashes and sent with dashes.
 */
export const withSlashes = (time: string) => time.replaceAll('-', '/')
export const withDashes = (time: string) => time.replaceAll('/', '-')

/** The last days with today, or yesterday. */
export function rangeOf(days: number): string[] {
  // For 7 the key is 1 - 7 = -6, which on 3 March 2025 gives 25 February to 3 March; for 1 it is
  // 0, today alone.
  const isYesterday = days === YESTERDAY
  const [first, last] = periodOf({ key: isYesterday ? -1 : 1 - days, title: '', isYesterday }) ?? []
  return [`${first} 00:00`, `${last} 23:59`].map(withSlashes)
}

/** Only chosen dates stay the same: "今天" is another day tomorrow. */
const timesOf = ({ value, range }: FilterGroup) => (value === CUSTOM ? [...range] : rangeOf(Number(value)))

export function choose(group: FilterGroup, { label, value }: FilterOption) {
  // Must come before `timesOf`, which reads the new value from the group.
  Object.assign(group, { label, value })
  // "全部时间" leaves the old range in place.
  if (group.type === 'time' && value !== NO_FILTER) group.range = timesOf(group)
}

export function toApplied(group: FilterGroup): AppliedFilter {
  const { key, type, value } = group
  if (type !== 'time') return { key, type, value }
  return { key, type, value: value === NO_FILTER ? [] : timesOf(group) }
}

export function toParams(applied: AppliedFilter[]): ChangeFilter {
  // A list is a time range: "2025/03/02 23:59" goes out as "2025-03-02 23:59:59", and an empty
  // list as two empty strings.
  const entries = applied.flatMap(({ key, value }) => {
    if (!Array.isArray(value)) return [[key, value === NO_FILTER ? '' : value]]
    const [start, end] = value.map(withDashes)
    return Object.entries({ startTime: start ? `${start}:00` : '', endTime: end ? `${end}:59` : '' })
  })
  return Object.fromEntries(entries)
}
