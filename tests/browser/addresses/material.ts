/*
 * Lists the material pages in the mall and the agent company, then four materials by id.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  '/pages/dynamics/index',
  '/pages/dynamics/index?tagId=12',
  { address: '/pages/dynamics/index', company: 'agent' },
  { address: '/pages/home/page?uri=page_302', company: 'agent' },
  ...[9001, 9002, 9003, 9006].map((id) => `/pages_sub/dynamics/detail?id=${id}`),
]
