/*
 * Lists the pages that show many goods at once: the catalogue, search, selections, favourites and
 * prices. The catalogue is opened in several companies, and the selection page with a different
 * filter each time, such as an id, several ids or a coupon.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  '/pages/goods/index',
  { address: '/pages/goods/index', company: 'commission' },
  { address: '/pages/goods/index?policy_id=502&t=online', company: 'dealer' },
  { address: '/pages/goods/index?action=select', company: 'agent' },
  '/pages/goods/search?type=goods',
  '/pages/goods/search?type=community&topicId=7&title=%E5%BC%80%E7%AE%B1',
  '/pages/home/good?id=100',
  '/pages/home/good?ids=10000,10001,10130',
  '/pages/home/good?couponId=1&limit=9900',
  '/pages/home/good?overgroup=1',
  '/pages/home/good?action=resale',
  { address: '/pages/home/good?storeCardId=3021', company: 'agent' },
  '/pages_sub/fav/index',
  '/pages_sub/fav/index?type=2',
  { address: '/pages_sub/goods/price', company: 'dealer' },
]
