/*
 * Lists the freight and match pages for user 3004 of the agent company. The add page is opened
 * both empty and with an existing id.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  '/pages_third/freight/index',
  ...['', '?id=300202&ltype=EXPRESS', '?ltype=STORE', '?id=300203&ltype=STORE'].map(
    (query) => `/pages_third/freight/add${query}`,
  ),
  '/pages_third/freight/set?type=weight&at=0',
  '/pages_third/freight/good?id=300201',
  '/pages_third/match/list',
  '/pages_third/match/detail?id=2026-01-01',
].map((address) => ({ address, company: 'agent', user: 3004 }))
