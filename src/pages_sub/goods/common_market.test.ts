/*
 * Opens the page of a promotion on imitated answers and reads its countdown, its promise of a
 * reward and its total. The cart is put into the store directly, and faked timers let minutes pass
 * at once.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { pass } from '../../../tests/support/hands'
import { openInShop, textsOf } from '../../../tests/support/shopping'
import CommonMarket from './common_market.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function open(data: object) {
  const opened = openInShop(CommonMarket, '/pages_sub/goods/common_market?id=7', {
    answers: { '/api/goods/market/detail': { data }, '/api/goods/market/items': { data: [] } },
  })
  await pass()
  return opened
}

/**
 * Two pieces at 10.50 make 21.00, and both are available; the last argument overrides single
 * fields.
 */
const line = (market_id: number, _check: boolean, more?: object) => ({
  _check,
  goods_state: 1,
  num: 2,
  spec: { price: 1050, n_available: 2 },
  common_market: { market_id },
  ...more,
})

// The answer's marketState stays 0 throughout, so the times have to turn the page: the start after
// 3 seconds, the end after 60. The 21.00 in the cart reach the step of 20, but the reward may show
// just while the promotion runs.
it('counts down to the start, and then to the end, and promises its reward only in between', async () => {
  const now = Date.now() / 1000
  const reduction = { minusType: 'AMT_DISCOUNT', offRateMap: { 2000: 500 } }
  const time = { tStart: now + 3, tEnd: now + 60 }
  const { services, sentTo } = await open({ marketType: 'rebate', marketState: 0, reduction, ...time })
  Object.assign(services.store, { cartList: [line(7, true)] })
  await pass()
  expect(textsOf('.tip, .tips')).toEqual(['距开始还剩', ''])
  await pass(4000)
  expect(textsOf('.tip, .tips')).toEqual(['距结束还剩', '已满足【满20元减5元】'])
  await pass(60_000)
  expect(textsOf('.tip, .tips')).toEqual([''])
  expect(sentTo('/api/goods/market/items')).toHaveLength(1)
})

it('sums the ticked lines of this promotion that the cart counts', async () => {
  const { services } = await open({ marketType: 'rebate', marketState: 1 })
  // One line is no longer on sale, the other asks for 3 pieces of 2; neither may add to the 21.00.
  const gone = [line(7, true, { goods_state: 0 }), line(7, true, { num: 3 })]
  Object.assign(services.store, { cartList: [line(7, true), line(7, false), line(8, true), ...gone] })
  await pass()
  expect(textsOf('.bar-total .price')).toEqual(['21.00'])
})

it('takes an unknown kind for no promotion', async () => {
  const { element, sentTo } = await open({ marketType: 'other' })
  expect(element.textContent).toContain('暂未开启活动')
  expect(sentTo('/api/goods/market/items')).toEqual([])
})
