/*
 * Lists the order pages: lists, details, deliveries and handing an order on. The same detail page
 * is opened for the buyer's, the seller's and other views, which the whose parameter selects along
 * with a fitting user or company.
 */
import type { Addresses } from '.'

/**
 * Extra parameters come with their own leading &, as they are pasted directly behind the id.
 */
const detail = (id: number | string, more = '') => `/pages/me/order_detail?id=${id}${more}`

const list = (query: string) => `/pages/me/order_list?${query}`
const handOn = (id: number, type: string) => `/pages_third/me/transfer_order?id=${id}&type=${type}`

/**
 * `constructor` and `toString` are inherited by plain objects, so they test lookups by an unknown
 * key. The ids go through an arrow because a bare `map(detail)` would paste the array index behind
 * each id.
 */
export const addresses: Addresses = [
  ...['', 'w=overgroup', 'w=other', 'w=constructor&t=%&tc=9&f=toString'].map(list),
  { address: list('w=seller&tc=1'), user: 1004 },
  { address: list('w=next'), company: 'dealer' },
  '/pages_third/me/logistics_detail?id=100008',
  '/pages_sub/order/deliver_record?id=100008',
  '/pages_third/me/transfer_order',
  { address: handOn(100002, 'consignment'), user: 1004 },
  { address: handOn(200071, 'transfer'), company: 'dealer' },
  { address: '/pages_sub/order/order_transfer?id=200076', company: 'dealer' },
  ...[100001, 100005, 100008, 100015, 100020, 100023, 100025, 100026, 100034, 100043].map((id) => detail(id)),
  detail(100050, '&whose=other&m_id=1007'),
  detail('%E4', '&whose=%'),
  '/pages/me/order_detail',
  { address: detail(100041, '&whose=seller'), user: 1004 },
  { address: detail(300002, '&whose=seller'), company: 'agent', user: 3004 },
  { address: detail(200061), company: 'dealer' },
  { address: detail(200062), company: 'dealer' },
  { address: detail(200071, '&whose=next'), company: 'dealer' },
]
