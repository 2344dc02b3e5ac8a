import type { Addresses } from '.'

const detail = (id: number | string, more = '') => `/pages/me/order_detail?id=${id}${more}`

export const addresses: Addresses = [
  ...[100001, 100008, 100015, 100020, 100023, 100025, 100026, 100034, 100043].map((id) => detail(id)),
  detail(100050, '&whose=other&m_id=1007'),
  detail('%E4', '&whose=%'),
  '/pages/me/order_detail',
  { address: detail(100041, '&whose=seller'), user: 1004 },
  { address: detail(300002, '&whose=seller'), company: 'agent', user: 3004 },
  { address: detail(200061), company: 'dealer' },
  { address: detail(200071, '&whose=next'), company: 'dealer' },
]
