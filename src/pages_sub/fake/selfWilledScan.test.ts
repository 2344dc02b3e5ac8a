/*
 * Checks the page that scans codes without an order: which agent it keeps, when it accepts a code
 * and into which list a code goes. The first two tests poll in real time until a text appears,
 * while the last uses fake timers to place scans precisely. Scans come either from the scanner
 * after a tap or as app events.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { platform } from '@/platform'
import { HttpFailure } from '@/platform/http'
import { pass, tapIn, tapText } from '../../../tests/support/hands'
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
  // Each call mounts the page again; the id says whether it counts as the same page.
  const reads = (id: number, text: string) => {
    const { element } = open(id)
    return vi.waitFor(() => expect(element.textContent).toContain(text))
  }
  await reads(1, '周明')
  // The same id again stands for a page rebuilt after being dropped, and it must still know the
  // agent. A different id has to start with the search.
  await reads(1, '周明')
  await reads(2, '查找代理')
})

it('takes no code before it knows whether the stock counts, and shows what is packed in one', async () => {
  // Read by a function at request time, so the same page first meets a failure and later a
  // setting.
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
  // The scan ended with the failed setting, before the code was sent for checking.
  expect(sentTo('/api/securityCode/scan')).toEqual([])

  config = { data: { stockChangeType: 'total' } }
  tapIn(element, '自用扫码')
  await vi.waitFor(() => expect(element.querySelector('[aria-expanded]')).not.toBeNull())
  // Tapping the code unfolds it and shows the pieces packed inside.
  tapIn(element, 'A1')
  await vi.waitFor(() => expect(element.textContent).toContain('A1-1'))
  expect(sentTo('/api/securityCode/getgoodsbyid')).toHaveLength(1)
})

it('hears each piece that is scanned in a row, and keeps one behind the question for the next list', async () => {
  vi.useFakeTimers()
  // Runs even if the test fails, so the fake timers can't leak into another test.
  onTestFinished(() => void vi.useRealTimers())
  const { services, sentTo, scanner } = freshServices({
    token: 'token',
    answers: {
      '/api/company/business/config': { data: {} },
      '/api/securityCode/scan': ({ params }) => ({
        data: { sn: String(params.codeValue), codeId: String(params.codeValue), specId: 1, scanCount: 1 },
      }),
      '/api/securityCode/subSn/get': { data: { snList: [] } },
      '/api/securityCode/logistics/record/list': { data: [] },
      '/api/securityCode/mix/logistics': {},
    },
  })
  const shoot = (text: string) => platform.events.emit('getScanUrl', text)
  const { element } = mountComponent(Scan, services, { url: '/pages_sub/fake/selfWilledScan' })
  await pass(500)
  // Neither sold nor used by oneself yet.
  shoot('P1N1')
  scanner.scan.mockResolvedValueOnce('P1N2')
  await tapText('自用扫码')
  for (const code of ['P1N3', 'P1N4']) shoot(code)
  await pass(500)
  await tapText('完成扫码')
  // Arrives while the question is open, after the list was closed.
  shoot('P1N5')
  await pass(500)
  await tapText('确定')
  await pass(1000)
  // P1N1 came before a mode was chosen and P1N5 after the end, so neither may be in the three ids
  // sent.
  expect(sentTo('/api/securityCode/mix/logistics')).toMatchObject([
    { codeIds: [{ codeId: 'P1N2' }, { codeId: 'P1N3' }, { codeId: 'P1N4' }] },
  ])
  // The late code isn't lost but opens the next list.
  expect(element.textContent).toContain('P1N5')
})
