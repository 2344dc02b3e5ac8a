/*
 * Checks the pure functions behind the tab bar: which tabs a viewer gets, which one a name
 * selects, and what the title bar then shows. The tests that build tabs share one configuration
 * and one viewer, the owner of an agent shop looking as a seller, and override just the fields
 * under test. The others pass literal tabs.
 */
import { expect, it } from 'vitest'
import type { HomeConfig } from '@/common/api/home'
import type { ShopRecord } from '@/common/api/shop'
import { glyphs } from '@/components/icon/glyphs'
import { chooseTab, getOnlyPage, toTabs, toTitle, type Viewer } from './tabs'

/**
 * `goods` alone has `def`, and stands second, so a fall back to the default can be told from one
 * to the first tab.
 */
const config = {
  tab: [
    { url: 'page_7', name: '首页' },
    { url: 'goods', name: '分类', def: 1, iconSel: 'selected.png' },
    { url: 'cart', name: '购物车' },
    { url: 'shopGoods', name: '选品' },
  ],
} as HomeConfig

const own: ShopRecord = { shop_id: 5, my_shop: { shop_id: 5 } }
const viewer: Viewer = {
  companyType: 'agent',
  mine: { tabs: { seller: ['shopGoods', 'cart'], buyer: ['page_7', 'goods'] } },
  shop: own,
  onGoshop: 'seller',
}

/**
 * The change is merged shallowly: a case that gives `mine` replaces both lists.
 */
const urls = (change: Partial<Viewer>) => toTabs(config, { ...viewer, ...change }).map(({ url }) => url)
const all = ['page_7', 'goods', 'cart', 'shopGoods']

// The allowed lists filter but don't sort: `shopGoods, cart` comes out as `cart, shopGoods`, the
// order of the configuration. An empty list counts as no restriction.
it.each([
  ['the owner as a seller', {}, ['cart', 'shopGoods']],
  ['the owner as a buyer', { onGoshop: 'buyer' }, ['page_7', 'goods']],
  ['a visitor of the shop', { shop: { shop_id: 5, my_shop: { shop_id: 6 } } }, ['page_7', 'goods']],
  ['an empty list', { mine: { tabs: { seller: [], buyer: ['cart'] } } }, all],
  ['no shop yet', { shop: null }, all],
  ['another company type', { companyType: 'dealer' }, all],
] satisfies [string, Partial<Viewer>, string[]][])(
  'shows the tabs of the side from which an agent shop is seen: %s',
  (_, change, expected) => {
    expect(urls(change)).toEqual(expected)
  },
)

it('reads keys of either case and gives each tab its glyph', () => {
  const [decorated, goods, , shopGoods] = toTabs(config, { ...viewer, companyType: 'social_mall' })
  expect(decorated?.icon).toBe(glyphs.home)
  expect(goods).toMatchObject({ icon: glyphs.category, icon_sel: 'selected.png' })
  expect(shopGoods?.icon).toBeUndefined()
})

it('falls back to the default tab, then to the first', () => {
  const tabs = toTabs(config, { ...viewer, companyType: 'social_mall' })
  expect(chooseTab(tabs, 'cart')?.url).toBe('cart')
  expect(chooseTab(tabs, 'gone')?.url).toBe('goods')
  // Without the first two tabs no default is left, so the first of the rest, `cart`, is taken.
  expect(chooseTab(tabs.slice(2), 'gone')?.url).toBe('cart')
  expect(chooseTab([], 'cart')).toBeUndefined()
})

it('knows a company whose one tab is a page of its own', () => {
  expect(getOnlyPage([{ url: '/pages/shop/index', name: '' }])).toBe('/pages/shop/index')
  expect(getOnlyPage([{ url: 'cart', name: '' }])).toBeUndefined()
  expect(
    getOnlyPage([
      { url: '/pages/shop/index', name: '' },
      { url: 'cart', name: '' },
    ]),
  ).toBeUndefined()
})

it('keeps the colours on the way to "me" and to a decorated page', () => {
  const held = { uri: 'page_', title: '春日', frontColor: '#fff', bgColor: '#c00', isSticky: false }
  expect(toTitle({ url: 'me', name: '我的' }, held)).toEqual({
    uri: 'me',
    title: '我的',
    frontColor: '#fff',
    bgColor: '#c00',
    isSticky: true,
  })
  // `isSticky` stays false here because the held title is spread, while "me" sets it to true.
  expect(toTitle({ url: 'page_9', name: '首页' }, held)).toEqual({ ...held, uri: 'page_9', title: '首页' })
  expect(toTitle({ url: 'page_9', name: '首页' }, null)).toMatchObject({ uri: 'page_9', bgColor: '#ffffff' })
})
