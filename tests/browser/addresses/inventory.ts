import type { Addresses } from '.'

export const addresses: Addresses = [
  '/pages_third/warehouse/manage',
  ...['', '?action=out&stockType=local', '?action=stockTransfer'].map(
    (query) => `/pages_third/goods/inventory${query}`,
  ),
  '/pages_third/goods/stock_transfer',
  '/pages_third/goods/stock_transfer_add',
  '/pages_third/goods/stock_transfer_detail?type=in&id=%',
  '/pages_sub/goods/inventory_confirm?action=warehouse',
  '/pages_sub/goods/inventory_record',
  '/pages_sub/goods/inventory_record_detail?logId=3000001',
  '/pages_sub/goods/store_record',
  '/pages_sub/goods/store_record?goodsId=30000',
].map((address) => ({ address, company: 'agent', user: 3004 }))
