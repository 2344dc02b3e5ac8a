/*
 * Lists the goods pages: details of single goods first, then the catalogue, search, selections,
 * favourites and prices. Most are opened by the mall's main user, and some again in another
 * company.
 */
import type { Addresses } from '.'

/**
 * A string may bring further parameters along: `10145&gb_id=1145` becomes
 * `goods_id=10145&gb_id=1145`. One that starts with & leaves goods_id empty, as the review_key
 * entry does.
 */
const detail = (query: string | number) => `/pages/goods/detail?goods_id=${query}`

/**
 * `%7B` decodes to a single opening brace, which is not complete JSON.
 */
export const addresses: Addresses = [
  ...[10000, 10101, 10106, 10111, 10113, 10114, 10132, 10135, 10138, 10141, 10150, 10165, 10175].map(detail),
  detail('10145&gb_id=1145'),
  detail('10151&action=resale&market_id=1151'),
  detail('&review_key=review-10105'),
  detail('10000&room=%7B&manage_state=5'),
  { address: detail(10130), user: 'none' },
  { address: detail(20120), company: 'dealer' },
  { address: detail('30000&action=select&has_sync=1&manage_state=1'), company: 'agent', user: 3004 },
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
