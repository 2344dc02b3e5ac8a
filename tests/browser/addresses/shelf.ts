import type { Addresses } from '.'

export const addresses: Addresses = [
  '/pages/goods/shop_goods',
  '/pages/goods/shop_goods?type=search',
  ...['', '?t=off_shelf', '?name=inventory'].map((query) => `/pages_sub/goods/manage_list${query}`),
  ...['30119', '30000&action=modify', '%'].map((id) => `/pages_sub/goods/manage_detail?id=${id}`),
  '/pages_third/dashboard/index?goods_id=30000',
].map((address) => ({ address, company: 'agent', user: 3004 }))
