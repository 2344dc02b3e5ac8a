/*
 * Turns a shop's raw fields into display strings: lists, opening hours, weekdays and distances.
 * Missing input gives an empty string.
 */
import type { ShopListItem } from '@/common/api/store/finder'

const DAYS = ['', '周一', '周二', '周三', '周四', '周五', '周六', '周日']

export const filterArray = (texts?: readonly string[] | null) => (texts ?? []).join('；')

export const filterHours = (ranges?: readonly string[] | null) => filterArray(ranges).replaceAll('-', '~')

/** Days that follow one another are told as one run; the order given stays. */
export function filterDays(days?: readonly number[] | null) {
  const runs: { first: number; last: number }[] = []
  for (const day of (days ?? []).map(Number)) {
    const run = runs.at(-1)
    // With 1, 2, 3, 5 the 2 and 3 stretch the first run and 5 opens another: "周一至周三；周五". A 1 after
    // a 7 starts anew.
    if (run && day === run.last + 1) run.last = day
    else if (DAYS[day]) runs.push({ first: day, last: day })
  }
  return filterArray(
    runs.map(({ first, last }) => (first === last ? [DAYS[first]] : [DAYS[first], DAYS[last]]).join('至')),
  )
}

export function distanceText(metres: ShopListItem['distance']) {
  if (typeof metres !== 'number') return ''
  // 850 gives "850m", 1530 gives "1.5km".
  return metres < 1000 ? `${Math.round(metres)}m` : `${(metres / 1000).toFixed(1)}km`
}
