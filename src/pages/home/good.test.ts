import { expect, it, vi } from 'vitest'
import type { MarketActivity } from '@/common/api/market'
import { emit } from '@/platform/pages'
import { openInShop, textsOf } from '../../../tests/support/shopping'
import Good from './good.vue'
import { meetsThreshold, tickedTotal } from './goodSelection'

it('neither doubles nor loses goods when a batch of a reload fails', async () => {
  const ids = Array.from({ length: 12 }, (_, n) => String(n + 1))
  let round = 'a'
  const { page } = openInShop(Good, `/pages/home/good?ids=${ids}`, {
    answers: {
      '/api/goods/config/list': ({ params }) => {
        const batch = String(params.goodsIds).split(',')
        if (round === 'b' && batch.length === 10) return { code: 1, msg: '繁忙' }
        return { data: batch.map((id) => ({ goodsId: Number(id), goodsName: round + id })) }
      },
    },
  })
  await vi.waitFor(() => expect(textsOf('.name')).toHaveLength(12))
  round = 'b'
  emit(page, 'onPullDownRefresh')
  emit(page, 'onPullDownRefresh')
  await vi.waitFor(() => expect(textsOf('.name')).toEqual(ids.map((id, at) => (at < 10 ? 'a' : 'b') + id)))
})

it.each([
  ['action=resale', '/api/sell/goods/list', { stock_type: 'local', is_shows: '0,1' }],
  ['overgroup=1&hide=1', '/api/over/goods/list', { stock_type: 'local', is_shows: '1' }],
  ['overgroup=1&storeCardId=5', '/api/store/card/card/goods/list', { cardId: '5' }],
])('lists %s for a dealer', async (query, path, params) => {
  const { sentTo } = openInShop(Good, `/pages/home/good?${query}`, { purpose: 'dealer' })
  await vi.waitFor(() => expect(sentTo(path)).toMatchObject([params]))
})

it('an owner picks goods for their own shop, while looking at another', async () => {
  const { sentTo, services } = openInShop(Good, '/pages/home/good?action=select', { purpose: 'agent' })
  services.store.shop = { shop_id: 1, my_shop: { shop_id: 2 } }
  await vi.waitFor(() => expect(sentTo('/api/goods/list')).toMatchObject([{ shop_id: '2', read: 'company' }]))
})

it("sums up also what a coupon's search hides", async () => {
  const { services } = openInShop(Good, '/pages/home/good?couponId=7&limit=100', {
    answers: {
      '/api/goods/list': ({ params }) => ({
        data: (params.num === '999' ? [1, 2] : [1]).map((goods_id) => ({ goods_id, goods_name: '茶' })),
      }),
    },
  })
  const line = { id: 1, goods_id: 2, shop_id: 1, head: [], num: 2, spec: { spec_id: 1, price: 5100 } }
  services.store.setCartList(Object.assign([{ ...line, _check: true, _left: 0, _num: 2 }], { _cart: '' }))
  await vi.waitFor(() => expect(textsOf('.bar-total .price')).toEqual(['102.00']))
})

it('sums a box in a period discount at the price that is taken, before the cart has shown it', () => {
  const common_market: MarketActivity = {
    market_id: 5,
    market_type: 'period_discount',
    market_state: 1,
    market_config: { trepeat_begin: 1, trepeat_end: 2 ** 33 },
    spec: [{ spec_id: 1, price: 80 }],
  }
  const box = {
    goods_id: 1,
    _check: true,
    num: 2,
    spec: { spec_id: 1, price: 1200 },
    buy_unit: { unit_num: 12 },
  }
  expect(tickedTotal([{ ...box, common_market }], [{ goods_id: 1 }])).toBe(1920)
})

it('sums the ticked lines of listed goods, and wants more than the threshold', () => {
  const line = (goods_id: number, _check: boolean) => ({
    goods_id,
    _check,
    num: 2,
    spec: { spec_id: 1, price: 50 },
  })
  const total = tickedTotal([line(1, true), line(1, false), line(2, true)], [{ goods_id: 1 }])
  expect(total).toBe(100)
  expect([meetsThreshold(total, 100), meetsThreshold(total, 99), meetsThreshold(0, -1)]).toEqual([
    false,
    true,
    false,
  ])
})
