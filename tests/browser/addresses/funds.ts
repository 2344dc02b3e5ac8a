/*
 * Lists the funds pages for user 1004, the account page with and without a type.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  'index',
  'my_wallet',
  'funds_account',
  'funds_account?type=zj',
  'bill_calc',
  'bill_info?orderId=100050',
].map((page) => ({ address: `/pages_third/funds/${page}`, user: 1004 }))
