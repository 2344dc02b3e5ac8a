/*
 * Lists the shop's shelf pages and those for its own goods, all for user 3004 of the agent
 * company, and exports them as one area.
 */
import type { Addresses } from '.'

/**
 * The id is pasted in as text, so `30000&action=modify` adds a second parameter.
 */
const shelves: Addresses = [
  '/pages/goods/shop_goods',
  '/pages/goods/shop_goods?type=search',
  ...['', '?t=off_shelf', '?name=inventory'].map((query) => `/pages_sub/goods/manage_list${query}`),
  ...['30189', '30000&action=modify', '%'].map((id) => `/pages_sub/goods/manage_detail?id=${id}`),
  '/pages_third/dashboard/index?goods_id=30000',
].map((address) => ({ address, company: 'agent', user: 3004 }))

/**
 * Both rows are joined before map runs, so each page gets the same path, company and user.
 */
const ownGoods: Addresses = [
  ...['add', 'add?id=30000', 'add?id=%', 'add_category', 'add_spec', 'add_detail'],
  ...['add_freight', 'add_freight?id=30000', 'add_commission', 'add_commission?id=30000'],
].map((page) => ({ address: `/pages_sub/goods/${page}`, company: 'agent' as const, user: 3004 }))

export const addresses = [...shelves, ...ownGoods]
