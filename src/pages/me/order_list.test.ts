/*
 * Checks the order lists at two levels. The tables call `configOf` and `filterOf` directly, with
 * no page, and compare tabs, endpoints and filters. The tests below them mount the page with faked
 * services and time, and look at which requests it sends for a given address.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import OrderList from './order_list.vue'
import { configOf, filterOf, type Setting } from './orderList/lists'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

// The names are compared in order. A bar's tabs replace the list's own, as the last row shows.
test.each<[string, Setting, string]>([
  ['me', { hasSelfTake: true, isDealer: true }, '全部 待付款 待确认 待发货 待自提 待收货 已完成'],
  ['seller', { hasSelfTake: true }, '待发货 待自提 待收货 待付款 全部'],
  ['seller', { topBar: 1 }, '全部 待收款 已收款 退款成功'],
])('the tabs of %s with %j', (whose, setting, names) => {
  expect(configOf(whose, setting)?.tab.map(({ name }) => name)).toEqual(names.split(' '))
})

// The second tab is used because the first is often `all`, which would show little. `group` has
// neither a `poolUrl` nor fixed filters, so the pool 12 and `pos` change nothing there.
test.each<[string, Setting, string, string, object]>([
  ['me', {}, 'pos', '/api/order/list', { order_type: 'to_pay', type: 'shop_pos', query_str: '茶' }],
  [
    'group',
    { poolId: 12 },
    'pos',
    '/api/order/list',
    { market_type: 'group', order_type: 'all', market_state: 0, query_str: '茶' },
  ],
  ['resale', {}, '', '/api/order/resale/list', { resaleState: 'to_resale', queryStr: '茶' }],
  [
    'seller',
    { isDealer: true },
    '',
    '/api/agent/order/list',
    { order_type: 'delivered', app_type: 'agent', query_str: '茶' },
  ],
  [
    'seller',
    { isDealer: true, topBar: 0 },
    '',
    '/api/agent/order/list',
    { order_type: 'delivered', query_str: '茶' },
  ],
  ['next', { poolId: -1 }, '', '/api/policy/order/reserve/list', { orderType: 'to_confirm', queryStr: '茶' }],
  [
    'next',
    { poolId: 12 },
    '',
    '/api/policy/order/reserve/list',
    { orderType: 'to_confirm', policyId: 12, queryStr: '茶' },
  ],
])('a search on the second tab of %s with %j', (whose, setting, fixed, url, filter) => {
  const config = configOf(whose, setting)
  const tab = config?.tab[1]
  // A missing config or tab gives `undefined` here and fails the comparison instead of throwing.
  expect([config?.url, tab && filterOf(config, tab, fixed, '茶')]).toEqual([url, filter])
})

/**
 * `asked` counts requests to order endpoints only, so the page's other loads don't disturb the
 * numbers.
 */
async function open(query: string) {
  const data = [{ order_id: 7, order_state: 1, pay_state: 1, pay_expire: 90 }]
  const fresh = freshServices({ token: 'token', answers: { '/api/order/list': { data } } })
  const mounted = mountComponent(OrderList, fresh.services, { url: `/pages/me/order_list?${query}` })
  await pass(100)
  return { ...fresh, ...mounted, asked: () => fresh.sent.filter(({ path }) => path.includes('/order/')) }
}

// The unknown tab in the address must not stop the list from loading. The pay button leads to the
// order's detail page.
test('without shop and pools it loads once, and the pay button counts down, leads on and goes', async () => {
  const { element, asked, pages } = await open('t=nonsense')
  expect(asked()).toHaveLength(1)
  expect(element.textContent).toMatch(/去支付\(01分(29|30)秒\)/)
  await tapText('去支付')
  expect(pages.navigateTo).toHaveBeenCalledWith('/pages/me/order_detail?id=7&whose=me')
  await pass(91_000)
  expect(element.textContent).not.toContain('去支付')
})

// Each object inherits a `constructor`, so this name would slip through a careless lookup of the
// role.
test('an unknown role asks for nothing', async () => {
  const { element, asked } = await open('w=constructor')
  expect(asked()).toEqual([])
  expect(element.textContent).toContain('暂无订单哦～')
})

// The pools are switched on, but their request has no answer. `me` has a `poolUrl` and depends on
// them; `group` doesn't.
test('a list that needs no pools opens while these are out of reach', async () => {
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': { data: { mine: { warehouse: { hasPolicy: 1 } } } },
      '/api/order/list': { data: [] },
    },
  })
  for (const whose of ['me', 'group']) {
    const { unmount } = mountComponent(OrderList, services, { url: `/pages/me/order_list?w=${whose}` })
    await pass(100)
    unmount()
  }
  // The array has to match in length too, so the single entry proves that `me` sent nothing to
  // this path.
  expect(sentTo('/api/order/list')).toMatchObject([{ market_type: 'group' }])
})
