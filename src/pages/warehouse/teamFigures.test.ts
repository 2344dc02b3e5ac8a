/*
 * Checks the head counts of a company with no counting relation, and which month is shown once the
 * calendar has moved on between two loads.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { mountComponent, mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import TeamHeadCount from './component/teamHeadCount.vue'
import { useHeadCounts, useMonthProgress } from './teamFigures'

afterEach(() => void vi.useRealTimers())

test('a company that counts teams by neither relation has nobody to show', async () => {
  const { services, sent } = freshServices({
    token: 't',
    answers: { '/api/company/stat_type': { data: {} } },
  })
  const Heads = defineComponent(() => {
    const heads = useHeadCounts()
    heads.load()
    return () => h(TeamHeadCount, { slots: heads.slots })
  })
  const { element } = mountComponent(Heads, services)
  expect(element.textContent).toContain('直属人数(--)')
  await vi.waitFor(() => expect(element.textContent).toMatch(/直属人数\(0\).*团队人数\(0\).*暂无数据/))
  // Just the stat_type request went out: with neither relation there are no types to ask a summary
  // for.
  expect(sent).toHaveLength(1)
})

test.each([
  [undefined, '2026-04'],
  ['2026-01', '2026-01'],
])('on the 1st, who has chosen %s sees %s', (choice, shown) => {
  // The clock starts on 31 March and passes to 1 April between two reloads. Without a choice the
  // month still equals the newest one and follows it to 2026-04; the chosen 2026-01 differs from
  // the newest and stays.
  vi.useFakeTimers({ now: new Date('2026-03-31T12:00+08:00') })
  const { services } = freshServices({ token: 't', answers: { '/api/process/rate': { data: {} } } })
  // Without showTeamPerformance reload returns at once, and the month would not move on.
  services.store.homeConfig = { mine: { warehouse: { showTeamPerformance: 1 } } }
  const month = mountSetup(services, useMonthProgress).made
  month.reload()
  if (choice) month.choose(choice)
  vi.setSystemTime(new Date('2026-04-01T12:00+08:00'))
  month.reload()
  expect(month.chosen).toBe(shown)
})
