/*
 * Holds the menus that the app brings along and the rule for dividing entries into columns.
 * `getMenu` picks a function by name and calls it with the viewer, so titles and lists follow the
 * kind of company at the moment of the call. Entries such as the address are built once and shared
 * by the lists, so changing one in place would change it for every later menu.
 */
import type { MenuItem, MenuTitle } from '@/common/api/layout'
import type { RootStore } from '@/common/store/types'
import { glyphs, type IconName } from '@/components/icon/glyphs'

interface Menu {
  title?: MenuTitle
  list?: MenuItem[]
}

export type MenuName = 'good' | 'sellerOrder' | 'order' | 'more' | 'test'
type Viewer = Pick<RootStore, 'companyType' | 'mine'>

/**
 * `more` is spread last and would win over the name, icon or address.
 */
const entry = (name: string, icon: IconName, url: string, more?: MenuItem): MenuItem => ({
  name,
  icon: glyphs[icon],
  url,
  ...more,
})

/**
 * Only names where a number is to be found; nothing is read here. `order.to_pay` is a path within
 * `userInfo`, for example.
 */
const count = (parent: string, pn: string): MenuItem => ({ parent, pn })

const goodsPage = (state: string) => `/pages_sub/goods/manage_list?t=${state}`
const orderPage = (whose: string, state: string) => `/pages/me/order_list?w=${whose}&t=${state}`

const address = entry('我的地址', 'location', '/pages/me/address_list', { noInvite: 1 })
const messages = entry('消息管理', 'message', '/pages/message/index', count('unReadMsg', ''))
const account = entry('账号管理', 'settings', '/pages/me/account', { noInvite: 1 })
const coupons = entry('我的优惠券', 'coupon', '/pages_third/me/coupon')
const realNames = entry('实名认证', 'real-name', '/pages_sub/me/real/list')

/**
 * `mine.warehouse` is read for a dealer alone, so the other kinds can do without it. An unknown
 * kind gets an empty list.
 */
function getMore({ companyType, mine }: Viewer): MenuItem[] {
  switch (companyType) {
    case 'dealer': {
      const invite = entry('邀请代理', 'user-add', '/pages_sub/agent/invite')
      return [address, ...(mine.warehouse.showInvite ? [invite] : []), messages, account]
    }
    case 'agent':
      return [
        entry('我是代理', 'store', 'openShop://'),
        entry('我的粉丝', 'users', '/pages/member/team'),
        coupons,
        realNames,
        address,
        messages,
        account,
      ]
    case 'social_mall':
      return [
        coupons,
        realNames,
        address,
        entry('商品收藏', 'star', '/pages_sub/fav/index', { noInvite: 1 }),
        messages,
        entry('客服咨询', 'headset', 'kefu://'),
        account,
      ]
    case 'commission':
      return [entry('订单中心', 'order', orderPage('other', 'all')), account]
    default:
      return []
  }
}

/**
 * Functions rather than finished menus, because `order` and `more` depend on the viewer.
 */
const menus: Record<MenuName, (viewer: Viewer) => Menu> = {
  good: () => ({
    title: { name: '商品管理', url: goodsPage('all') },
    list: [
      entry('售卖中', 'store', goodsPage('in_sale')),
      entry('已下架', 'goods', goodsPage('off_shelf')),
      entry('全部商品', 'grid', goodsPage('all')),
    ],
  }),
  sellerOrder: () => ({
    title: { name: '我的订单', url: orderPage('seller', 'all') },
    list: [
      entry(
        '待发货',
        'to-deliver',
        orderPage('seller', 'to_deliver'),
        count('selleData', 'order.to_deliver'),
      ),
      entry('待收货', 'truck', orderPage('seller', 'delivered'), count('selleData', 'order.delivered')),
      entry('待付款', 'to-pay', orderPage('seller', 'to_pay'), count('selleData', 'order.to_pay')),
    ],
  }),
  order: ({ companyType, mine }) => ({
    title: {
      name: companyType === 'dealer' ? `${mine.warehouse.tihuo}订单` : '我的订单',
      moreText: '全部',
      url: orderPage('me', 'all'),
    },
    list: [
      entry('待付款', 'to-pay', orderPage('me', 'to_pay'), count('userInfo', 'order.to_pay')),
      entry('待发货', 'to-deliver', orderPage('me', 'to_deliver'), count('userInfo', 'order.to_deliver')),
      entry('待收货', 'truck', orderPage('me', 'delivering'), count('userInfo', 'order.delivered')),
      entry('已完成', 'order', orderPage('me', 'received')),
      entry('售后', 'return', '/pages/me/apply_list'),
    ],
  }),
  more: (viewer) => ({ title: { name: '更多' }, list: getMore(viewer) }),
  test: () => ({ list: [entry('test入口', 'tools', '/pages_sub/test')] }),
}

/** A menu that the app brings along. */
export const getMenu = (name: MenuName, viewer: Viewer): Menu => menus[name](viewer)

/** How many entries stand in a row. */
export function getColumns(entries: number, { col, dT }: { col?: number; dT?: string }): number {
  // A `col` of 2.7 gives 2, and one outside 1 to 5 gives 5. With 0 or none the entries decide.
  if (col) return col >= 1 && col <= 5 ? Math.floor(col) : 5
  // Two orders entries still get four columns, so they keep the width they have in a full row.
  if (dT === 'order') return entries > 4 ? 5 : 4
  // No entries give 1, so a width divided by the result stays finite.
  return Math.min(Math.max(entries, 1), 4)
}
