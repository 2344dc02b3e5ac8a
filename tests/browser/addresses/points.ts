/*
 * Lists the points pages, the personal one in two other companies.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  '/pages_sub/integral/index',
  { address: '/pages_third/me/integral', company: 'commission' },
  { address: '/pages_third/me/integral?shop=1', company: 'agent', user: 3004 },
]
