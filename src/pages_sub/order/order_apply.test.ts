import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AfterSaleChoice } from '@/common/api/afterSale'
import { HttpFailure } from '@/platform/http'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices, type SentRequest } from '../../../tests/support/services'
import Apply from './order_apply.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const EARLIER = { id: 3, orderId: 7, reason: '其他原因', address: { phone: '13800138001' } }

test('a refund asks for the amount of the count that it names, however soon it is sent', async () => {
  /** 10 yuan a piece, of at most three; the server takes its time. */
  async function preview({ params }: SentRequest) {
    const [choice] = (params.itemList ?? []) as AfterSaleChoice[]
    const previewNum = choice?.submitNum ?? 3
    await new Promise((resolve) => setTimeout(resolve, 500))
    return { data: [{ orderItemId: 5, maxNum: 3, previewNum, totalPrice: previewNum * 1000 }] }
  }
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/after-sale/detail': { data: EARLIER },
      '/api/after-sale/preview': preview,
      '/api/after-sale/list': {},
      '/api/after-sale/create': {},
    },
  })
  mountComponent(Apply, services, { url: '/pages_sub/order/order_apply?id=7&sid=3&type=return' })
  await pass(1000)
  await tapText('减少')
  await tapText('提交申请')
  await pass(1000)
  expect(sentTo('/api/after-sale/create')).toMatchObject([
    { amtRefund: 2000, itemList: [{ orderItemId: 5, submitNum: 2 }] },
  ])
})

test.each([
  ['is found there', false, 1],
  ['is found at the next try, as the network is gone', true, 1],
  ['is found also when no piece is left to claim', true, 0],
])('what is claimed is claimed once: a claim whose answer is lost %s', async (_, breaks, left) => {
  const claims = [{ id: 1, orderId: 7, state: 'completed' }]
  let isCut = false
  const answer =
    <T>(data: () => T) =>
    () =>
      isCut ? new HttpFailure('network') : { data: data() }
  const { services, sentTo, feedback } = freshServices({
    token: 'token',
    answers: {
      '/api/after-sale/detail': { data: EARLIER },
      '/api/after-sale/preview': answer(() => [
        claims.length > 1
          ? { orderItemId: 5, maxNum: left, previewNum: left, totalPrice: 2990 * left }
          : { orderItemId: 5, maxNum: 1 + left, previewNum: 1, totalPrice: 2990 },
      ]),
      '/api/after-sale/list': answer(() => claims),
      '/api/after-sale/create'() {
        claims.unshift({ id: claims.length + 1, orderId: 7, state: 'reviewing' })
        isCut = breaks
        return new HttpFailure('timeout')
      },
    },
  })
  mountComponent(Apply, services, {
    url: '/pages_sub/order/order_apply?id=7&sid=3&type=returned&launchType=multi',
  })
  await pass(1000)
  await tapText('提交申请')
  await pass(1000)
  if (breaks) {
    expect(feedback.modal.mock.lastCall?.[0].content).toContain('没有收到“申请退货 ¥29.90”的结果')
    isCut = false
    await tapText('提交申请')
    await pass(1000)
  }
  expect(feedback.toast.mock.lastCall?.[0]).toBe('申请成功')
  expect(sentTo('/api/after-sale/create')).toHaveLength(1)
})
