import { computed, reactive, ref } from 'vue'
import { PROGRESS_KEY, recentMonths, withPercent } from '@/areas/team/progress'
import type { TeamSummary } from '@/common/api/team/dealers'
import { isSameId } from '@/common/method'
import { useApp } from '@/common/services'
import { useLoad } from '@/components/page/load'
import { platform } from '@/platform'

/** The two `slots` hold the direct members and the whole team. */
export function useHeadCounts() {
  const { $ajax } = useApp()
  const heads = reactive({ isByInviter: false, slots: [] as TeamSummary[], load })

  /** Resolves when all answers have come, or one has failed. */
  async function load() {
    try {
      const { data } = await $ajax('/api/company/stat_type').promise()
      heads.isByInviter = !!data?.invitor_stat
      const types = heads.isByInviter ? [3, 4] : data?.parent_stat ? [1, 2] : []
      // A company that counts by neither relation has nobody to count.
      if (!types.length) heads.slots = [{}, {}]
      await Promise.all(types.map(count))
    } catch {
      // The request has told.
    }
  }

  async function count(type: number, slot: number) {
    const { data } = await $ajax('/api/agent/team/summary', { type }).promise()
    heads.slots[slot] = data ?? {}
  }

  return heads
}

/** The chosen month's way to its target, where the company shows it to this level. */
export function useMonthProgress() {
  const { $ajax, store, warehouse } = useApp()
  /** As the page was last loaded. */
  let newest = recentMonths()[0] ?? ''
  const chosen = ref(newest)
  const hasCome = ref(false)

  const load = useLoad(
    async ({ wait }) => {
      const { data } = await wait($ajax('/api/process/rate', { time: chosen.value }))
      return data && withPercent(data)
    },
    {
      on: 'call',
      done(progress) {
        if (!progress) return
        hasCome.value = true
        platform.windowStorage.set(PROGRESS_KEY, progress)
      },
    },
  )

  const isShown = computed(() => {
    const { showTeamPerformance, showPerformanceLevels: levels } = store.mine.warehouse
    const { agent } = warehouse
    if (!showTeamPerformance || !agent || !hasCome.value) return false
    return !levels || levels.some((level) => isSameId(level, agent.level))
  })

  function reload() {
    if (!store.mine.warehouse.showTeamPerformance) return
    const [month = ''] = recentMonths()
    const hasTurned = month !== newest && chosen.value === newest
    newest = month
    if (hasTurned) choose(month)
    else load.reload()
  }

  function choose(month: string) {
    chosen.value = month
    load.restart()
  }

  return reactive({ chosen, load, isShown, reload, choose })
}
