/*
 * Writes a length in seconds as clock text; null and undefined count as 0.
 */
import { getTimeByNum } from '@/common/method/time'

/** "01:02:05", or above 24 hours "01天 01:00:00". */
export function durationText(seconds?: number | null) {
  const { d, h, m, s } = getTimeByNum(seconds ?? 0)
  return `${Number(d) ? `${d}天 ` : ''}${h}:${m}:${s}`
}
