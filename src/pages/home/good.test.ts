/*
 * Checks the goods list that opens from links with a coupon, a store card, ids or an action: which
 * address it asks, how it reloads, and how it treats the cart. The tests mount the page through
 * openInShop and read the sent requests, the shown names and the store, except the last two, which
 * call the sums directly. For a dealer they also follow the move between cloud and local stock,
 * which dhType calls online and offline.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import type { MarketActivity } from '@/common/api/market'
import type { Services } from '@/common/services'
import { cartInUse } from '@/common/store/cart'
import { emit } from '@/platform/pages'
import { pass, tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { openInShop, textsOf } from '../../../tests/support/shopping'
import Good from './good.vue'
import { meetsThreshold, tickedTotal } from './goodSelection'

it('neither doubles nor loses goods when a batch of a reload fails', async () => {
  const ids = Array.from({ length: 12 }, (_, n) => String(n + 1))
  let round = 'a'
  const { page } = openInShop(Good, `/pages/home/good?ids=${ids}`, {
    answers: {
      '/api/goods/config/list': ({ params }) => {
        // Twelve ids come as a batch of ten and one of two, so in round b the length of 10 singles
        // out the first batch to fail.
        const batch = String(params.goodsIds).split(',')
        if (round === 'b' && batch.length === 10) return { code: 1, msg: '繁忙' }
        return { data: batch.map((id) => ({ goodsId: Number(id), goodsName: round + id })) }
      },
    },
  })
  await vi.waitFor(() => expect(textsOf('.name')).toHaveLength(12))
  round = 'b'
  emit(page, 'onPullDownRefresh')
  // The second pull overlaps the first, and neither may add the goods twice.
  emit(page, 'onPullDownRefresh')
  // The failed batch keeps its ten old names, and only goods 11 and 12 get the prefix b.
  await vi.waitFor(() => expect(textsOf('.name')).toEqual(ids.map((id, at) => (at < 10 ? 'a' : 'b') + id)))
})

// The third link asks for a store card's goods although overgroup is set too, as the card is
// looked at before the other addresses are chosen. In the second, hide=1 narrows is_shows from 0,1
// to 1.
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

it('shows goods that come after the patience of the page has ended', async () => {
  vi.useFakeTimers()
  // Registered before anything can fail, so the real timers come back for the next test in any
  // case.
  onTestFinished(() => void vi.useRealTimers())
  const late = { data: [{ goods_id: 1, goods_name: '茶' }] }
  const answers = {
    '/api/goods/list': () => new Promise<typeof late>((resolve) => setTimeout(resolve, 25_000, late)),
  }
  const { element } = openInShop(Good, '/pages/home/good', { answers })
  // The answer takes 25 seconds: it is still out at 21 and has arrived at 26.
  await pass(21_000)
  expect(element.textContent).not.toContain('网络超时')
  await pass(5000)
  expect(textsOf('.name')).toEqual(['茶'])
})

it('whoever has set out with a coupon buys with it, at once and on the page of the goods', async () => {
  const spec = [{ spec_id: 11, price: 5000, n_available: 5 }]
  const goods = { goods_id: 1, shop_id: 9, goods_name: '茶', allow_cart: 1, allow_buy: 1, spec }
  const info = { user_id: 1, phone: '13800138001', invitor_user_id: 2, vip_auth: 1 }
  const { services, pages, element } = openInShop(Good, '/pages/home/good?couponId=7&CUId=3', {
    answers: {
      '/api/goods/list': { data: [goods] },
      '/api/goods/detail': { data: goods },
      '/api/user/profile': { data: { info } },
    },
  })
  await vi.waitFor(() => expect(textsOf('.name')).toEqual(['茶']))
  tapIn(element, '茶')
  expect(pages.navigateTo).toHaveBeenCalledWith(expect.stringMatching(/goods\/detail.*&offerId=7$/))
  element.querySelector<HTMLElement>('[aria-label="加入购物车"]')?.click()
  await vi.waitFor(() => expect(textsOf('button')).toContain('立即下单'))
  tapIn(element, '立即下单')
  await vi.waitFor(() => expect(services.store.nowList).toMatchObject([{ _specilObj: { offerId: '7' } }]))
})

it.each<[string, (services: Services, page: Element) => void, string]>([
  ['has only looked is back in the cloud', () => {}, 'online'],
  ['has put something into the cart finds it', ({ changes }) => changes.note(), 'offline'],
  ['has gone on to the cart stays there', (_, page) => tapIn(page, '去购物车'), 'offline'],
])("offers are bought for a dealer's local stock, and whoever %s", async (_, act, mode) => {
  const url = '/pages/home/good?couponId=7'
  // The page is mounted twice on the same services. The second mount finds the stock already
  // offline, so the earlier online has to come from what the first one kept.
  const { services } = openInShop(Good, url, {
    purpose: 'dealer',
    mine: { warehouse: { showBtn: 1 } },
    stored: { dhType: 'online' },
    answers: { '/api/cart/goods/list': { data: [] } },
  })
  const holdsCart = () => expect(services.store.cartList._cart).toBe(cartInUse(services))
  // The phone drops the page, and builds it anew.
  const { page, element } = mountComponent(Good, services, { url })
  expect(services.store.cart_type).toBe('purchase')
  await vi.waitFor(holdsCart)
  act(services, element)
  // The stock goes back to online only if the remembered one is still online; a changed cart or
  // the way to the cart has turned that to offline.
  emit(page, 'onUnload')
  expect(services.warehouse.dhType).toBe(mode)
  await vi.waitFor(holdsCart)
})

it("sums up also what a coupon's search hides", async () => {
  // The page itself lists goods 1 alone; goods 2, which is in the cart, is known only from the
  // request for 999 goods. Two pieces at 5100 fen make 102.00.
  const { services } = openInShop(Good, '/pages/home/good?couponId=7&limit=100', {
    answers: {
      '/api/goods/list': ({ params }) => ({
        data: (params.num === '999' ? [1, 2] : [1]).map((goods_id) => ({ goods_id, goods_name: '茶' })),
      }),
    },
  })
  const line = {
    id: 1,
    goods_id: 2,
    goods_state: 1,
    shop_id: 1,
    head: [],
    num: 2,
    spec: { spec_id: 1, price: 5100 },
  }
  const held = { _one: true as const, _cart: cartInUse(services) }
  services.store.setCartList(Object.assign([{ ...line, _check: true, _left: 0, _num: 2 }], held))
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
    goods_state: 1,
    _check: true,
    num: 2,
    spec: { spec_id: 1, price: 1200 },
    buy_unit: { unit_num: 12 },
  }
  // Two boxes of 12 at 80 each come to 1920; the box price of the spec would give 2400.
  expect(tickedTotal([{ ...box, common_market }], [{ goods_id: 1 }])).toBe(1920)
})

it('sums the ticked lines of listed goods, and wants more than the threshold', () => {
  const line = (goods_id: number, _check: boolean) => ({
    goods_id,
    goods_state: 1,
    _check,
    num: 2,
    spec: { spec_id: 1, price: 50 },
  })
  // Of the three lines one is unticked and one belongs to goods that aren't listed, which leaves 2
  // × 50 = 100.
  const total = tickedTotal([line(1, true), line(1, false), line(2, true)], [{ goods_id: 1 }])
  expect(total).toBe(100)
  // The last pair shows why the total must also be above 0: the limit is -1 when the link has no
  // readable number, and an empty selection would exceed it.
  expect([meetsThreshold(total, 100), meetsThreshold(total, 99), meetsThreshold(0, -1)]).toEqual([
    false,
    true,
    false,
  ])
})
