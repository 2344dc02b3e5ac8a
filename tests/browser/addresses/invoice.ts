/*
 * Lists the invoice pages; forms are opened both empty and with an id.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  'index',
  'order',
  'add',
  'add?id=100003',
  'rise',
  'rise_add',
  'rise_add?id=1',
  'record',
  'detail?id=1',
  'detail?id=2',
].map((page) => '/pages_sub/invoice/'.concat(page))
