/*
 * Lists the pages for looking up, scanning and recording codes, all in the dealer company.
 */
import type { Addresses } from '.'

/**
 * In `sn=%` the percent sign starts no valid escape, so decodeURIComponent throws on that value.
 */
const inDealerCompany = [
  ...['sn=P200010N1', 'sn=B200010N1', 'inner=1&sn=B200010N93', 'sn=%'].map(
    (query) => `/pages_sub/fake/index?${query}`,
  ),
  '/pages_sub/fake/scan?id=200071',
  '/pages_sub/fake/scanSearch',
  ...['', '?apply=1', '?apply=2&where=scanSearch'].map((query) => `/pages_sub/fake/selfWilledScan${query}`),
  '/pages_sub/fake/selfWilledRecord?type=out',
  '/pages_four/pda/index',
  '/pages_four/pda/order?id=200070&no=SF1401584354330',
  '/pages_four/pda/confirm?id=200071&no=SF1401584362249',
]

/**
 * `as const` keeps the company a literal type instead of widening it to string.
 */
export const addresses: Addresses = [
  ...inDealerCompany.map((address) => ({ address, company: 'dealer' as const })),
  { address: '/pages_sub/fake/scan?id=200080', company: 'dealer', user: 2004 },
]
