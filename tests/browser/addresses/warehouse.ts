/*
 * Lists visits to the warehouse pages, all for the company 'dealer'.
 */
import type { Addresses } from '.'

const page = (name: string) => `/pages_sub/warehouse/${name}`

/**
 * The index path lies outside the prefix that page adds, so it stands whole. The last two visits
 * are kept out of the map because they need user 2008 beside the company.
 */
export const addresses: Addresses = [
  ...[
    '/pages/warehouse/index',
    ...['choose_sub', 'choose_sub?type=0&sub=4&name=%', 'pickup_number', 'shift', 'change_spec'].map(page),
    ...['goods_record', 'goods_record?t=1', 'goods_record?type=transfer'].map(page),
    ...['success?t=1', 'success?t=2', 'success?t=3', 'success?t=4'].map(page),
  ].map((address) => ({ address, company: 'dealer' as const })),
  { address: page('purchase_number'), company: 'dealer', user: 2008 },
  { address: page('confirm_purchase?id=200800&need_addr=1'), company: 'dealer', user: 2008 },
]
