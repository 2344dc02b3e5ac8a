/*
 * Lists the paths of the shop pages, four of them made from ids, as visits of the company 'admin'.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  '/pages/shop/index',
  '/pages_third/shop/choose_address',
  '/pages_third/shop/detail?id=5021',
  '/pages_third/shop/open',
  '/pages_third/shop/add',
  ...[801, 802, 803, 804].map((id) => `/pages_third/shop/add?id=${id}`),
  '/pages_third/shop/address',
].map((address) => ({ address, company: 'admin' }))
