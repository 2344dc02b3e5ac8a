/*
 * Opens one page three ways: in another company, with a flag and as another user.
 */
import type { Addresses } from '.'

const address = '/pages_sub/account/employed_certification'

export const addresses: Addresses = [
  { address, company: 'dealer' },
  `${address}?shi=1`,
  { address, user: 1004 },
]
