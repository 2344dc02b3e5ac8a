import { expect, it, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { CHOSEN_AGENT } from './moves'
import Scan from './selfWilledScan.vue'

it('keeps the chosen agent where the phone had dropped the page, and for that page alone', async () => {
  const { services } = freshServices({
    token: 'token',
    stored: { [CHOSEN_AGENT]: { userId: 5, name: '周明' } },
  })
  const open = (id: number) =>
    mountComponent(Scan, services, { url: '/pages_sub/fake/selfWilledScan?apply=2&where=scanSearch', id })
  const reads = (id: number, text: string) => {
    const { element } = open(id)
    return vi.waitFor(() => expect(element.textContent).toContain(text))
  }
  await reads(1, '周明')
  await reads(1, '周明')
  await reads(2, '查找代理')
})
