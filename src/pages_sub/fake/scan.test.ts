import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Scan from './scan.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const TO_SHIP = 2
const SHIPPED = 3

test('a waybill number that is corrected after a lost answer is not said to be kept', async () => {
  const order = { order_id: 7, order_state: TO_SHIP, items: [], logistics: { no: '' } }
  let isCut = false
  const { services, sentTo, feedback } = freshServices({
    token: 'token',
    answers: {
      '/api/order/detail': () => (isCut ? new HttpFailure('network') : { data: { ...order } }),
      '/api/logistics/company/list': { data: [{ name: '顺丰速运', code: 'SF' }] },
      '/api/order/waybill/input'({ params }) {
        Object.assign(order, { order_state: SHIPPED, logistics: { no: params.number } })
        isCut = true
        return new HttpFailure('timeout')
      },
    },
  })
  const { element } = mountComponent(Scan, services, { url: '/pages_sub/fake/scan?id=7' })
  await pass(100)
  await tapText('请选择物流公司')
  await tapText('确定')
  async function ship(number: string) {
    const field = element.querySelector<HTMLInputElement>('[placeholder=请输入物流单号]')
    Object.assign(field ?? {}, { value: number })
    field?.dispatchEvent(new Event('input'))
    await tapText('确定发货')
    await tapText('发货')
    await pass(1000)
  }
  await ship('SF1234567')
  expect(feedback.toast.mock.lastCall?.[0]).toBe('网络超时')
  isCut = false
  await ship('SF1234568')
  expect(feedback.modal.mock.lastCall?.[0].content).toContain('之后的修改没有保存')
  expect(sentTo('/api/order/waybill/input')).toMatchObject([{ number: 'SF1234567' }])
})
