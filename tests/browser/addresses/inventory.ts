/*
 * Lists the warehouse, inventory and stock transfer pages, all for user 3004 of the agent company.
 */
import type { Addresses } from '.'

/**
 * The transfer detail appends its entry to `type=`, so `out&id=300202` becomes
 * `type=out&id=300202`. An empty entry opens the page without a query.
 */
export const addresses: Addresses = [
  '/pages_third/warehouse/manage',
  ...['', '?action=out&stockType=local', '?action=stockTransfer'].map(
    (query) => `/pages_third/goods/inventory${query}`,
  ),
  '/pages_third/goods/stock_transfer',
  '/pages_third/goods/stock_transfer_add',
  ...['out&id=300202', 'in&id=300203', 'in&id=%'].map(
    (query) => `/pages_third/goods/stock_transfer_detail?type=${query}`,
  ),
  '/pages_sub/goods/inventory_confirm?action=warehouse',
  '/pages_sub/goods/inventory_record',
  ...['id=300205', 'logId=300201'].map((query) => `/pages_sub/goods/inventory_record_detail?${query}`),
  '/pages_sub/goods/store_record',
  '/pages_sub/goods/store_record?goodsId=30000',
].map((address) => ({ address, company: 'agent', user: 3004 }))
