/*
 * Lists visits to the pages for withdrawals, bound cards, certification and records. The same path
 * can stand several times for another visitor: withdraw?type=0 opens bare, as 'dealer' and as
 * 'agent'. Entries that are plain strings name no company.
 */
import type { Addresses } from '.'

const account = '/pages_sub/account'

/**
 * aids=% and m=%E4 are broken escapes, on which decodeURIComponent throws. The queries of
 * bind_card bring their own question mark, so the template adds none.
 */
export const addresses: Addresses = [
  `${account}/withdraw?type=0`,
  `${account}/withdraw?type=0&aids=%&m=%E4`,
  { address: `${account}/withdraw?type=0`, company: 'dealer' },
  { address: `${account}/withdraw?type=0`, company: 'agent' },
  { address: '/pages_four/member/withdraw_cash', company: 'commission' },
  { address: '/pages_four/member/withdraw_cash', company: 'live' },
  { address: `${account}/withdraw?type=0&at=shop&shop=1`, company: 'live', user: 6004 },
  { address: '/pages_four/member/withdraw_cash?shop=1', company: 'agent', user: 3004 },
  ...['', '?t=4', '?t=1&id=1&ac=0', '?t=10'].map((query) => `/pages_four/member/bind_card${query}`),
  '/pages_sub/me/bank_list?t=1',
  '/pages_sub/me/bank_card?id=1014',
  '/pages_sub/me/bank_card?id=1014&edit=1',
  { address: `${account}/telegraph`, company: 'commission' },
  `${account}/self_employed_certification`,
  `${account}/self_employed_certification?s=1`,
  `${account}/upload_certification`,
  { address: `${account}/record?type=1`, company: 'dealer' },
  { address: `${account}/record_detail?id=2904&type=1`, company: 'dealer' },
  { address: '/pages_four/withdraw/index?id=2901', company: 'dealer' },
]
