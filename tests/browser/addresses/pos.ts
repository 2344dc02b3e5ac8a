/*
 * Lists the point-of-sale pages and the collection record, all in the admin company.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  'pos/index',
  'pos/barcode?all=1',
  'pos/barcode?fuwu=1',
  'pos/adjust',
  'pos/confirm',
  'pos/choose',
  'pos/money',
  'funds/collection_record',
].map((page) => ({ address: '/pages_third/'.concat(page), company: 'admin' }))
