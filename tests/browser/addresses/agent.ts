/*
 * Lists the agent pages, nearly all in the dealer company. Where a page is repeated with several
 * user ids or with none, the visitor is what changes, not the address.
 */
import type { Addresses, Visit } from '.'

const dealer = (page: string, user?: Visit['user']): Visit => ({
  address: `/pages_sub/agent/${page}`,
  company: 'dealer',
  user,
})

/**
 * The last group calls the helper through an arrow, because a bare `map(dealer)` would pass the
 * array index on as the user.
 */
export const addresses: Addresses = [
  ...[2005, 2021, 2022, 2023].map((user) => dealer('index', user)),
  ...[2001, 2013].map((user) => dealer('upgrade_apply', user)),
  dealer('book', 2004),
  ...['book?type=1', 'book?no=SQ2001', 'book?no=SQ2008', 'sales_ranking'].map((page) => dealer(page, 'none')),
  ...[
    'agent_new',
    'agent_new_list',
    'audit_list',
    'audit_detail?id=202100',
    'invite',
    'book',
    'invite_consumer',
    'invite_consumer_detail?uid=2005&oid=200500',
    'open_consumer',
  ].map((page) => dealer(page)),
  { address: '/pages_sub/agent/invite?type=1', company: 'commission' },
  { address: '/pages_sub/agent/index', company: 'agent', user: 3005 },
]
