/*
 * Lists the pages for adding goods, empty and with an id, for user 3004 of the agent company.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  ...['add', 'add?id=30000', 'add?id=%', 'add_category', 'add_spec', 'add_detail'],
  ...['add_freight', 'add_freight?id=30000', 'add_commission', 'add_commission?id=30000'],
].map((page) => ({ address: `/pages_sub/goods/${page}`, company: 'agent' as const, user: 3004 }))
