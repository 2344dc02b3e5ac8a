import { expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { tapIn } from '../../../tests/support/hands'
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

it('takes no code before it knows whether the stock counts, and shows what is packed in one', async () => {
  let config: object = new HttpFailure('timeout')
  const { services, sentTo, feedback, scanner } = freshServices({
    token: 'token',
    answers: {
      '/api/company/business/config': () => config,
      '/api/securityCode/scan': { data: { sn: 'A1', specId: 1, scanCount: 6 } },
      '/api/securityCode/getgoodsbyid': { data: { specs: [{ spec_id: 1, spec_stock_num: 6 }] } },
      '/api/securityCode/subSn/get': { data: { snList: [{ sn: 'A1-1' }] } },
    },
  })
  scanner.scan.mockResolvedValue('A1')
  const { element } = mountComponent(Scan, services, { url: '/pages_sub/fake/selfWilledScan' })
  await vi.waitFor(() => expect(element.textContent).toContain('自用扫码'))
  tapIn(element, '自用扫码')
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith('网络超时'))
  expect(sentTo('/api/securityCode/scan')).toEqual([])

  config = { data: { stockChangeType: 'total' } }
  tapIn(element, '自用扫码')
  await vi.waitFor(() => expect(element.querySelector('[aria-expanded]')).not.toBeNull())
  tapIn(element, 'A1')
  await vi.waitFor(() => expect(element.textContent).toContain('A1-1'))
  expect(sentTo('/api/securityCode/getgoodsbyid')).toHaveLength(1)
})
