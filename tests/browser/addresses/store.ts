/*
 * Gathers the addresses of the shop pages in two groups and exports them as one list, finder first
 * and staff after it. The finder entries are plain paths that one map gives the company 'admin'.
 * The staff entries are written out, because company and user change from one to the next.
 */
import type { Addresses } from '.'

const finder: Addresses = [
  '/pages/shop/index',
  '/pages_third/shop/choose_address',
  '/pages_third/shop/detail?id=5021',
  '/pages_third/shop/open',
  '/pages_third/shop/add',
  ...[801, 802, 803, 804].map((id) => `/pages_third/shop/add?id=${id}`),
  '/pages_third/shop/address',
].map((address) => ({ address, company: 'admin' }))

const PAGES = '/pages_third/shop'

/**
 * The two shoppers_invite entries differ in user: the bare one opens as 3004, the one with an
 * invite_code as 3008.
 */
const staff: Addresses = [
  { address: `${PAGES}/overview`, company: 'admin' },
  { address: `${PAGES}/overview?current=2`, company: 'admin' },
  { address: `${PAGES}/overview?current=3`, company: 'admin' },
  { address: `${PAGES}/shoppers_change`, company: 'admin' },
  { address: `${PAGES}/shoppers_list`, company: 'agent', user: 3004 },
  { address: `${PAGES}/shoppers_auth?uid=3001`, company: 'agent', user: 3004 },
  { address: `${PAGES}/shoppers_invite`, company: 'agent', user: 3004 },
  {
    address: `${PAGES}/shoppers_invite?sid=3002&invite_code=YX3004&ddl=4102444800`,
    company: 'agent',
    user: 3008,
  },
]

export const addresses = [...finder, ...staff]
