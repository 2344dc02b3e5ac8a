import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AfterSaleChoice } from '@/common/api/afterSale'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices, type SentRequest } from '../../../tests/support/services'
import Apply from './order_apply.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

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
      '/api/after-sale/detail': {
        data: { id: 3, orderId: 7, reason: '其他原因', address: { phone: '13800138001' } },
      },
      '/api/after-sale/preview': preview,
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
