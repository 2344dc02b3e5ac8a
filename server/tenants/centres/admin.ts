/*
 * Describes the personal centre for staff as layout data: a head with the progress of one's tasks,
 * then groups of links to customers, goods, the store and other services. The head's figures
 * aren't held here; its elements name an address and the fields to read from the answer. `centre`
 * joins the head and the groups, which the helpers from `parts` build. The group for running a
 * store is the only one given `STAFF` as its audience.
 */
import type { PeltoLayout } from '@/common/api/layout'
import { area, card, centre, grey, ink, ownShop, person, service, text } from './parts'

/**
 * Accent of the head's figures and of the first group.
 */
const navy = '#3b4a6b'
/**
 * Used by both texts and the bar in the head, so that the completed count, the total and the
 * progress rest on the same source.
 */
const tasks = '/api/mot/task/statistics'

/** A newcomer has no level, and works in no store yet. */
export const STAFF = { level: [1, 2, 3] }

/**
 * Positions depend on each other. The task card starts at 296 and is 180 high, and the link area
 * at the end of the list repeats both numbers, so move them together. The bar and the count on the
 * right both end at 694 (56 + 638 and 494 + 200). The texts with an `api` start out empty: the
 * field named by `pn` takes the place of `%fix%`.
 */
const head: PeltoLayout = {
  height: 496,
  bgc: 'linear-gradient(180deg, #cfd6e6 0%, #e6eaf2 50%, #f5f5fa 100%)',
  color: ink,
  url: '/pages/me/account',
  position: [
    ...person(navy),
    card(296, 180),
    text('我的任务', { left: 56, top: 324, size: 28, lh: 40, bold: 1 }),
    text('', {
      left: 494,
      top: 320,
      width: 200,
      size: 32,
      lh: 48,
      bold: 1,
      align: 'right',
      color: navy,
      api: tasks,
      pn: 'completed',
      fix: '已完成 %fix%',
    }),
    {
      type: 'bar',
      left: 56,
      top: 388,
      width: 638,
      height: 12,
      radius: 6,
      bgc: '#e9ecf3',
      api: tasks,
      pnChu: ['completed', 'total'],
      child: { height: 12, radius: 6, bgc: 'linear-gradient(90deg, #6d82b5, #3b4a6b)' },
    },
    text('', {
      left: 56,
      top: 418,
      size: 22,
      lh: 32,
      color: grey,
      api: tasks,
      pn: 'total',
      fix: '共 %fix% 项',
    }),
    area(24, 296, 702, 180, '/pages_third/task/index'),
  ],
}

/**
 * Groups appear in the order of this list. `ownShop` takes its entries without a title or options,
 * unlike `service`.
 */
export const adminCentre = centre(head, [
  service(
    '客户经营',
    [
      { name: '客户', icon: 'contact', url: '/pages/me/relation/index' },
      { name: '新增客户', icon: 'user-add', url: '/pages_four/custom/add' },
      { name: '群管理', icon: 'comments', url: '/pages_third/groupManagement/index' },
      { name: '日程', icon: 'calendar', url: '/pages_third/task/calendar' },
      { name: '我的任务', icon: 'task', url: '/pages_third/task/index' },
      { name: '话术库', icon: 'chat', url: '/pages_third/reply/index' },
      { name: '删人提醒', icon: 'bell', url: '/pages_third/wechat_work/delWarning' },
      { name: '共享客户', icon: 'share', url: '/pages_third/wechat_work/course' },
    ],
    { color: navy },
  ),
  ownShop(
    { name: '商品管理', icon: 'goods', url: '/pages_sub/goods/manage_list?t=all' },
    { name: '新增商品', icon: 'plus', url: '/pages_sub/goods/add' },
    { name: '盘点', icon: 'barcode', url: '/pages_sub/goods/inventory_record' },
    { name: '仓库管理', icon: 'warehouse', url: '/pages_third/warehouse/manage' },
  ),
  service(
    '门店管理',
    [
      { name: '门店数据', icon: 'chart', url: '/pages_third/shop/overview' },
      { name: '开单收款', icon: 'receipt', url: '/pages_third/pos/index' },
      { name: '收款记录', icon: 'order', url: '/pages_third/funds/collection_record' },
      { name: '门店储值卡', icon: 'bank-card', url: '/pages_sub/storeCard/list?whose=seller' },
      { name: '导购管理', icon: 'users', url: '/pages_third/shop/shoppers_list' },
      { name: '任职门店', icon: 'briefcase', url: '/pages_third/shop/shoppers_change' },
    ],
    { audience: STAFF },
  ),
  service('更多服务', [
    { name: '我的余额', icon: 'coins', url: '/pages/member/balance' },
    { name: '收款账户', icon: 'bank', url: '/pages_third/account/operation' },
    { name: '切换门店', icon: 'swap', url: '/pages/shop/index' },
    { name: '开店申请', icon: 'building', url: '/pages_third/shop/open' },
  ]),
])
