/*
 * Checks what goods cells, the sorting tabs and the recommendations offer a buyer. The first cases
 * hand a record and a manner to plain functions and compare the words or shapes that come back.
 * The later ones mount a component on fresh faked services, click in the document and read the
 * outcome from recorded navigation, requests, reports or the page itself. Records and services are
 * built anew for each case, so only the manner and the small builders below are shared.
 */
import { expect, it, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import type { GoodsRecord } from '@/common/api/goods'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import GoodsList from './goodsList.vue'
import GoodsRecommend from './goodsRecommend.vue'
import { buttonOf, type CellManner, seckillWords, soldOutText } from './grid/cell'
import TabSort from './tabSort.vue'

const manner: CellManner = {
  kind: 'default',
  isSelect: false,
  onlyAddCart: false,
  isDirect: false,
  showsEarn: true,
  style: undefined,
}
const goods = (more: Partial<GoodsRecord> = {}): GoodsRecord => ({
  goods_id: 1,
  shop_id: 9,
  n_available: 5,
  ...more,
})
/**
 * By the words expected below, 0 is announced, 1 runs and 3 is over: with nothing left, 1 reads
 * 已抢完, while 3 reads 已售罄 and stamps the picture 已结束.
 */
const seckill = (state: 0 | 1 | 3) => ({ seckill: { state, spec: [] } })
/**
 * Searches the whole document and silently does nothing when the selector finds no element, so a
 * case that expects no effect needs another sign that the click arrived.
 */
const tap = (selector: string, at = 0) => document.querySelectorAll<HTMLElement>(selector)[at]?.click()

// The columns are the record, the button's text, whether it is dim, and the stamp on the picture.
// Where text and dim are both undefined there is no button: `limited_buy` takes it away unless
// `allow_cart` is set.
it.each<[Partial<GoodsRecord>, string | undefined, boolean | undefined, string | undefined]>([
  [{}, '立即购买', false, undefined],
  [{ allow_buy: false }, '敬请期待', false, undefined],
  [{ goods_type: 'free', n_available: 0 }, '已领完', true, '已领完'],
  [{ ...seckill(1), n_available: 0 }, '已抢完', true, '已售罄'],
  [{ ...seckill(3), n_available: 0 }, '已售罄', true, '已结束'],
  [{ n_available: 0, regular_sale: { tips: {} } }, '已售罄', false, undefined],
  [{ limited_buy: 1 }, undefined, undefined, undefined],
  [{ limited_buy: 1, allow_cart: 1 }, '立即购买', false, undefined],
  [{ buy_limit_msg: '仅供展示' }, undefined, undefined, undefined],
])('words the button and the picture of %j', (more, text, dim, stamp) => {
  const button = buttonOf(goods(more), manner)
  expect([button?.text, button?.dim, soldOutText(goods(more))]).toEqual([text, dim, stamp])
})

it('calls a cart what it is', () => {
  expect(buttonOf(goods(), { ...manner, kind: 'medium' })).toMatchObject({
    shape: 'round',
    label: '加入购物车',
  })
})

// The limit lies just above 80: there the count and the percentage still show, at 81 only the
// warning does.
it.each([
  [80, ['已售8件', '80%']],
  [81, ['即将抢完']],
  [100, ['已抢完']],
])('tells of a flash sale of which %i in 100 are sold', (_seckill_pec, words) => {
  expect(seckillWords({ ...goods(seckill(1)), _seckill_pec, _n_hasbuy: 8 })).toEqual(words)
})

it.each<[Partial<GoodsRecord>, string]>([
  [{}, 'direct'],
  [{ group: { state: 1, spec: [] } }, '拼'],
  [{ group: { state: 2, spec: [] } }, 'direct'],
  [{ over_group: { state: 0, spec: [] } }, '预'],
  [{ new_user_act: { state: 1, spec_list: [] } }, 'round'],
  [{ common_market: { market_type: 'pre_sell', market_state: 1 } }, 'round'],
  [{ common_market: { market_type: 'rebate', market_state: 1 } }, 'direct'],
])('puts %j into the cart only at the price of its card: %s', (more, face) => {
  // A text wins over the shape, so the last column is a word where the button has one and its
  // shape otherwise.
  const button = buttonOf(goods({ ...more, allow_cart: 1 }), { ...manner, kind: 'medium', isDirect: true })
  expect(button?.text ?? button?.shape).toBe(face)
})

it.each([seckill(0), { over_group: { state: 0 as const, spec: [] } }])(
  'opens the page of what is announced from its button, and only once',
  (more) => {
    const { services, pages } = freshServices()
    mountComponent(GoodsList, services, { props: { list: [goods(more)] } })
    tap('.action')
    tap('.goods-cell')
    // One entry for two clicks: the button and the cell around it must not both navigate.
    expect(pages.navigateTo.mock.calls).toEqual([['/pages/goods/detail?goods_id=1&shop_id=9&action=common']])
  },
)

it('sells what is announced at once to whoever buys it for somebody else', async () => {
  const { services, pages, sentTo } = freshServices()
  const props = { list: [goods(seckill(0))], specilObj: { belong_user_id: 5 } }
  mountComponent(GoodsList, services, { props })
  tap('.action')
  // By the time the request is out the click has been handled, so the missing navigation below
  // means something.
  await vi.waitUntil(() => sentTo('/api/goods/detail').length)
  expect(pages.navigateTo).not.toHaveBeenCalled()
})

it('gives way to the pages of a shop that picks its goods', () => {
  const { services, pages } = freshServices()
  const list = [goods({ over_group: { state: 0, spec: [] } })]
  mountComponent(GoodsList, services, { props: { list, action: 'select', replace: true } })
  tap('.action')
  tap('.goods-cell')
  // Flattening the calls gives the URLs in click order: the button leads to managing the goods,
  // the cell to its page.
  expect(pages.redirectTo.mock.calls.flat()).toEqual([
    '/pages_sub/goods/manage_detail?id=1',
    '/pages/goods/detail?goods_id=1&shop_id=9&action=select&has_sync=0',
  ])
})

it('hides the price of a coming over-group from a shop that picks its goods too', () => {
  const spec = [{ spec_id: 1, price: 33_500, group_price: 16_080 }]
  const list = [goods({ spec, over_group: { state: 0, spec } })]
  mountComponent(GoodsList, freshServices().services, { props: { list, cell: 2, action: 'select' } })
  expect(document.querySelector('.advised')?.textContent).toBe('建议售价:￥???')
})

it('never shows the picture of the goods that stood there before', async () => {
  const props = reactive({ list: [goods()] })
  mountComponent(GoodsList, freshServices().services, { props })
  const before = document.querySelector('img')
  props.list = [goods({ goods_id: 2 })]
  await nextTick()
  // A reused element would still be connected, and could show the old picture until the new one
  // has loaded.
  expect(before?.isConnected).toBe(false)
})

it('alternates the price order, and restores the arrival order of a further page too', async () => {
  const priced = (goods_id: number, price: number) => goods({ goods_id, spec: [{ spec_id: 1, price }] })
  // Plays the parent of a `v-model:list`: each emitted order is written back to the props and is
  // what the next sort starts from.
  const props: Record<string, unknown> & { list: GoodsRecord[] } = reactive({
    list: [priced(1, 30), priced(2, 10)],
    'onUpdate:list': (list: GoodsRecord[]) => Object.assign(props, { list }),
  })
  mountComponent(TabSort, freshServices().services, { props })
  async function sortBy(tab: number) {
    // Lets the component take in a list that was assigned just before the click.
    await nextTick()
    tap('[role=tab]', tab)
    return props.list.map(({ goods_id }) => goods_id)
  }
  expect(await sortBy(2)).toEqual([2, 1])
  // The new page joins the sorted list, which is now 2, 1, 3, 4 at prices 10, 30, 20, 5. The next
  // price sort falls, giving 1, 3, 2, 4, although another tab was visited in between; the first
  // tab must still put 1 before 2.
  props.list = [...props.list, priced(3, 20), priced(4, 5)]
  await sortBy(1)
  expect(await sortBy(2)).toEqual([1, 3, 2, 4])
  expect(await sortBy(0)).toEqual([1, 2, 3, 4])
})

it('a group that holds only the goods on whose page it stands is not recommended there', () => {
  const { services } = freshServices()
  services.store.recommend = [1, 2].map((goods_id) => ({
    name: `组${goods_id}`,
    list: [goods({ goods_id })],
  }))
  // `below` is a text while the ids are numbers, so they have to match across types. That empties
  // the first group, and a single remaining group gets a heading but no tabs.
  const { element } = mountComponent(GoodsRecommend, services, { props: { below: '1' } })
  expect([element.querySelector('h2')?.textContent, element.querySelector('[role=tab]')]).toEqual([
    '组2',
    null,
  ])
})

it('records the exposure of each group of recommendations once', async () => {
  const { services } = freshServices()
  const report = vi.spyOn(services, '$report')
  services.store.recommend = [1, 2].map((goods_id) => ({
    name: `组${goods_id}`,
    list: [goods({ goods_id })],
  }))
  mountComponent(GoodsRecommend, services)
  for (const tab of [1, 0, 1]) tap('[role=tab]', tab)
  // Three taps, two reports: coming back to the second group adds none.
  expect(report.mock.calls).toMatchObject(
    [2, 1].map((goods_id) => ['sharePage', { action: 'expose', goods_id }]),
  )
})
