/*
 * Lists the pages about customers, their groups and relations, all opened in the admin company.
 */
import type { Addresses } from '.'

/**
 * An empty query stands for the bare page. `%E4` begins a multi-byte character that never ends, so
 * decoding it throws.
 */
const pages = [
  '/pages/index?name=leida',
  '/pages/index?name=kefu',
  ...['', '?type=leida', '?type=kehu'].map((query) => `/pages/me/relation/index${query}`),
  '/pages_four/custom/add',
  ...[
    ...['info', 'order', 'task', 'leida', 'record', 'storeCard'].map(
      (tab) => `customer?id=500101&tab=${tab}`,
    ),
    'customer?id=500103&tab=bussiness',
    'customer?id=%E4',
    'tag?id=500101&customer_id=500101',
    'group_detail?id=50013',
  ].map((page) => `/pages_sub/me/relation/${page}`),
  '/pages_third/groupManagement/index',
  ...['delWarning', 'course', 'business_detail?id=1'].map((page) => `/pages_third/wechat_work/${page}`),
]

/**
 * The company is added here once, so the entries above can stay plain addresses.
 */
export const addresses: Addresses = pages.map((address) => ({ address, company: 'admin' }))
