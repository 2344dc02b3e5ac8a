/*
 * Lists visits to account pages. Names that go through ofDealer open for the company 'dealer'; the
 * bare strings name neither company nor user, and one entry sets user 1004 alone.
 */
import type { Addresses } from '.'

/**
 * Without 'as const' the company would widen to string, since nothing here tells the compiler
 * which type is wanted.
 */
const ofDealer = (page: string) => ({ address: `/pages_sub/account/${page}`, company: 'dealer' as const })

/**
 * A lone % is no valid escape, and constructor is a name that plain objects inherit, so a lookup
 * by type can find a value where no key was set.
 */
export const addresses: Addresses = [
  ...['index', 'index?name=policy', 'index?type=3', 'index?name=policy&type=10&id=501'].map(ofDealer),
  ...['recharge', 'recharge?name=policy', 'recharge?type=10&policy_id=501&m=200&disabled=1'].map(ofDealer),
  ...['recharge?forother=3', 'recharge?forother=12', 'recharge?forother=12&type=3'].map(ofDealer),
  ...['flow_detail?type=3', 'flow_detail?type=10&policy_id=501', 'transfer_funds?type=0'].map(ofDealer),
  ...['exchange?type=4', 'exchange?state=1&wId=1', 'exchange_detail?id=2004&type=4'].map(ofDealer),
  '/pages_sub/account/recharge?forother=%&type=constructor',
  '/pages_sub/account/recharge_balance',
  '/pages_sub/account/sub_account',
  '/pages_sub/account/sub_account_add',
  '/pages_sub/account/sub_account_add?id=901',
  '/pages/me/flow_detail',
  { address: '/pages/me/flow_detail?shop=1&type=0', user: 1004 },
  '/pages_third/recharge/tip',
]
