import type { Id } from '@/common/api'
import type { StatPeriod } from '@/common/api/dealer'
import { useApp } from '@/common/services'
import { useLoad } from '@/components/page/load'
import { readPeriod } from './period'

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
