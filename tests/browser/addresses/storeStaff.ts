/*
 * Lists visits to the shop's overview and shoppers pages, with the company and, for 'agent', the
 * user written out on each. The invite opens twice: bare as user 3004, and with sid and
 * invite_code as 3008.
 */
import type { Addresses } from '.'

const PAGES = '/pages_third/shop'

export const addresses: Addresses = [
  { address: `${PAGES}/overview`, company: 'admin' },
  { address: `${PAGES}/overview?current=2`, company: 'admin' },
  { address: `${PAGES}/overview?current=3`, company: 'admin' },
  { address: `${PAGES}/shoppers_change`, company: 'admin' },
  { address: `${PAGES}/shoppers_list`, company: 'agent', user: 3004 },
  { address: `${PAGES}/shoppers_auth?uid=3001`, company: 'agent', user: 3004 },
  { address: `${PAGES}/shoppers_invite`, company: 'agent', user: 3004 },
  { address: `${PAGES}/shoppers_invite?sid=3002&invite_code=YX3004`, company: 'agent', user: 3008 },
]
