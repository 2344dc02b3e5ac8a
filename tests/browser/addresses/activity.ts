/*
 * Lists the pages for buying together, promotions and messages. Bare strings are opened by the
 * mall's main user; the objects switch company where the page is wanted in another one.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  '/pages_third/goods/buy_now',
  '/pages_third/goods/buy_now?ids=10130%2C10132',
  '/pages_third/goods/group',
  { address: '/pages_third/goods/group', company: 'commission' },
  '/pages_third/goods/crowd',
  '/pages_sub/goods/sharegroup',
  '/pages_third/me/group_detail?group_id=1135&og_id=11351',
  '/pages_third/me/group_detail?market_id=1138&og_id=11381',
  '/pages_sub/goods/common_market?id=1160',
  '/pages_sub/goods/common_market?id=1179',
  '/pages/message/index',
  { address: '/pages/index?name=message', company: 'admin' },
  '/pages_third/message/list?id=2',
]
