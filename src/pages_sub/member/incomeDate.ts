import { serverDate } from '@/common/clock'
import { daysIn, partsOf } from '@/common/method/instant'

/** How fine the income is told. The place of each is the number of parts that its dates have. */
export const GRAINS = [
  { name: '全部', format: '' },
  { name: '按年', format: 'yyyy' },
  { name: '按月', format: 'yyyy-MM' },
  { name: '按日', format: 'yyyy-MM-dd' },
]

/** A date of so many parts: year, month and day. What the old one lacks is today's, as far as the month goes. */
export function withGrain(date: string[], parts: number, now = serverDate()): string[] {
  const today = partsOf(now)
  const [year = `${today.year}`, month = `${today.month}`] = date
  const day = Math.min(today.day, daysIn(Number(year), Number(month)))
  return [year, month, date[2] ?? `${day}`].slice(0, parts)
}

export const dateText = (date: string[]) => date.map((part, index) => `${part}${'年月日'[index]}`).join('')
