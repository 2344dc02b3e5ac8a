/*
 * Tests which time slot the flash sale page shows, and when it loads that slot's goods again. The
 * fake server names the goods after the slot asked for, so the names on the page tell which slot
 * is open. The second test runs on a fake clock, to pass the begin of a sale.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { pass } from '../../../tests/support/hands'
import { namedGoods, openInShop, textsOf } from '../../../tests/support/shopping'
import BuyNow from './buy_now.vue'

it('begins on the running slot, and keeps the chosen one while it is offered', async () => {
  // Slot 2 is marked as running, so the page has to begin there and not on the first.
  let slots = [{ id: 1 }, { id: 2, present: 1 }]
  const { page, sentTo } = openInShop(BuyNow, '/pages_third/goods/buy_now?ids=5%2C6', {
    answers: {
      '/api/seckill/time': () => ({ data: slots }),
      '/api/seckill/goods': ({ params }) => ({ data: namedGoods(Number(params.id)) }),
    },
  })
  const shows = (...names: string[]) => vi.waitFor(() => expect(textsOf('.name')).toEqual(names))
  await shows('商品2')
  expect(sentTo('/api/seckill/time')[0]).toMatchObject({ goodsIds: '5,6' })
  expect(sentTo('/api/seckill/goods')[0]).toMatchObject({ goodsId: '5,6' })

  document.querySelector<HTMLElement>('[role=tab]')?.click()
  await shows('商品1')
  emit(page, 'onPullDownRefresh')
  // The refresh asks for slot 1 again, the tapped one, although 2 is still the running one.
  await vi.waitFor(() => expect(sentTo('/api/seckill/goods').map(({ id }) => Number(id))).toEqual([2, 1, 1]))

  // Once no slot is offered, showing the page again has to empty the list.
  slots = []
  emit(page, 'onShow')
  await shows()
})

it('begins for whoever waits on the page, and stays on their slot', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // The countdown in each answer shrinks with the fake clock and reaches 0 after a minute.
  const begin = Date.now() + 60_000
  const { sentTo } = openInShop(BuyNow, '/pages_third/goods/buy_now', {
    answers: {
      '/api/seckill/time': { data: [{ id: 1, present: 1 }, { id: 2 }] },
      '/api/seckill/goods': () => ({
        data: [{ goods_id: 1, seckill: { state: 0, count_down: Math.max(0, begin - Date.now()), spec: [] } }],
      }),
    },
  })
  const slots = () => sentTo('/api/seckill/goods').map(({ id }) => Number(id))
  await pass()
  document.querySelectorAll<HTMLElement>('[role=tab]')[1]?.click()
  await pass(50_000)
  // After 50 seconds the sale hasn't begun, so nothing more may have been asked.
  expect(slots()).toEqual([1, 2])
  await pass(60_000)
  // The begin has passed, and slot 2 is loaded once more, without a return to the running slot 1.
  expect(slots()).toEqual([1, 2, 2])
})
