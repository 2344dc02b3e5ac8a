import type { StatPeriod } from '@/common/api/dealer'

/** Reads a code of `TeamPerformance`, such as "recent_30". */
export function readPeriod(code: string): StatPeriod | undefined {
  const [type = '', day, ...rest] = code.split('_')
  return day === undefined || rest.length ? undefined : { type, day: Number(day) }
}
