import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import TeamHeadCount from './component/teamHeadCount.vue'
import { useHeadCounts } from './teamFigures'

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
  expect(sent).toHaveLength(1)
})
