/*
 * Runs the handheld's shipping page from scanning goods to the waybill, with codes coming either
 * from the scanner mock or as `getScanUrl` events. One test loses the answer to a shipment and
 * checks how the page judges it from the order; the other sends scans in quick succession and
 * checks which of them is taken as a piece and which as a waybill number.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { platform } from '@/platform'
import { HttpFailure } from '@/platform/http'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Confirm from './confirm.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

// Each row is the order as found after the lost answer. State 3 alone is not enough: the number
// must also be SF1, the one of this parcel, since SF2 means that somebody else has shipped it.
test.each([
  ['in this parcel', { order_state: 3, logistics: { no: 'SF1' } }, true],
  ["in a colleague's parcel", { order_state: 3, logistics: { no: 'SF2' } }, false],
  ['not at all, as it was cancelled', { order_state: 0, logistics: { no: '' } }, false],
])('a shipment without an answer is a success if the order has left: %s', async (_, then, isDone) => {
  // Shared by two answers: the confirmation changes it, and the order detail hands out a copy, so
  // that a detail already given does not change afterwards.
  const order = { order_state: 2, logistics: { no: '' } }
  const { services, scanner } = freshServices({
    token: 'token',
    answers: {
      '/api/logistics/order/detail': { data: { orderState: 2, items: [{ specId: 1, num: 1 }] } },
      '/api/logistics/company/list': { data: [{ name: '顺丰速运', code: 'SF' }] },
      '/api/logistics/express': { data: { logisticsCode: 'SF' } },
      '/api/logistics/scanning/spec/check': { data: { sn: 'S1', codeId: 4, specId: 1, scanCount: 1 } },
      '/api/securityCode/subSn/get': { data: { snList: [] } },
      '/api/order/detail': () => ({ data: { ...order } }),
      '/api/logistics/deliver/confirm'() {
        // The change is made before the timeout is returned, as on a server that did the work but
        // whose answer never came.
        Object.assign(order, then)
        return new HttpFailure('timeout')
      },
    },
  })
  const { element } = mountComponent(Confirm, services, { url: '/pages_four/pda/confirm?id=7&no=SF1' })
  await pass(100)
  // Has to be set before the tap on 扫码出货, which is what asks the scanner.
  scanner.scan.mockResolvedValue('P1N1')
  await tapText('扫码出货')
  for (const button of ['确认发货', '确认发货', '确认']) await tapText(button)
  await pass(1000)
  expect(element.textContent?.includes('发货成功')).toBe(isDone)
})

test('each piece that is scanned in a row has its turn, and none becomes the number of the waybill', async () => {
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/logistics/order/detail': { data: { orderState: 2, items: [{ specId: 1, num: 2 }] } },
      '/api/logistics/company/list': { data: [] },
      '/api/logistics/express': {},
      '/api/logistics/scanning/spec/check': ({ params }) => ({
        data: { sn: String(params.codeValue), codeId: 4, specId: 1, scanCount: 1 },
      }),
      '/api/securityCode/subSn/get': { data: { snList: [] } },
    },
  })
  const { element } = mountComponent(Confirm, services, { url: '/pages_four/pda/confirm?id=7&no=SF1' })
  await pass(100)
  // Both codes are sent without a pause, so the second arrives before the first has been checked;
  // neither may be dropped or overtake the other.
  for (const code of ['P1N1', 'P1N2']) platform.events.emit('getScanUrl', code)
  await pass(1000)
  const checked = sentTo('/api/logistics/scanning/spec/check')
  expect(checked.map(({ codeValue }) => codeValue)).toEqual(['P1N1', 'P1N2'])

  // Leads on to the step with the field for the express number, where scans are read as waybills.
  await tapText('确认发货')
  const numbers: string[] = []
  // Only the first and the last are waybills. P1N2 is a piece scanned before and the address is a
  // security code, so both leave SF2 in place, while the JD number is kept whole, with its suffix.
  for (const text of ['SF2', 'P1N2', 'https://x.cn/security-code?sn=P1N9', 'JD0123456789-1-1-']) {
    platform.events.emit('getScanUrl', text)
    await pass()
    // Read after each scan, so that a wrong number shows even if a later scan replaces it.
    numbers.push(element.querySelector<HTMLInputElement>('[placeholder=请输入快递单号]')?.value ?? '')
  }
  expect(numbers).toEqual(['SF2', 'SF2', 'SF2', 'JD0123456789-1-1-'])
})
