import type { Id } from '@/common/api'
import type { StatPeriod } from '@/common/api/dealer'
import { useApp } from '@/common/services'
import { useLoad } from '@/components/page/load'

/** Reads a code of `TeamPerformance`, such as "recent_30". */
export function readPeriod(code: string): StatPeriod | undefined {
  const [type = '', day, ...rest] = code.split('_')
  return day === undefined || rest.length ? undefined : { type, day: Number(day) }
}

/** The figures of a dealer or a team in the chosen period. Without an id, the user's own. */
export function usePeriodStatistics(path: '/api/agent/team/stat' | '/api/agent/user/stat', userId?: Id) {
  const { $ajax } = useApp()
  let period: StatPeriod = { type: 'fix', day: 1 }
  const load = useLoad(() => $ajax(path, { ...period, ...(userId && { userId }) }), { on: 'call' })

  function choose(code: string) {
    const chosen = readPeriod(code)
    if (!chosen) return
    period = chosen
    load.restart()
  }
  return { load, choose }
}
