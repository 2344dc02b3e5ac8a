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

it('counts down to the start, and then to the end', async () => {
  const now = Date.now() / 1000
  await open({ marketType: 'rebate', marketState: 0, tStart: now + 3, tEnd: now + 60 })
  expect(textsOf('.tip')).toEqual(['距开始还剩'])
  await pass(4000)
  expect(textsOf('.tip')).toEqual(['距结束还剩'])
  await pass(60_000)
  expect(textsOf('.tip')).toEqual([])
})

it('sums the ticked lines of this promotion only', async () => {
  const { services } = await open({ marketType: 'rebate', marketState: 1 })
  const line = (market_id: number, _check: boolean) => ({
    _check,
    num: 2,
    spec: { price: 1050 },
    common_market: { market_id },
  })
  Object.assign(services.store, { cartList: [line(7, true), line(7, false), line(8, true)] })
  await pass()
  expect(textsOf('.bar-total .price')).toEqual(['21.00'])
})

it('takes an unknown kind for no promotion', async () => {
  const { element, sentTo } = await open({ marketType: 'other' })
  expect(element.textContent).toContain('暂未开启活动')
  expect(sentTo('/api/goods/market/items')).toEqual([])
})
