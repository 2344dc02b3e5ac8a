import type { Addresses } from '.'

// Lines reach these pages through the store: opened by address, they have none.
export const addresses: Addresses = [
  '/pages/cart/order?s=cart&couponId=611',
  { address: '/pages/cart/order', company: 'dealer' },
  { address: '/pages/cart/order', company: 'agent' },
  { address: '/pages/cart/order', user: 'none' },
  { address: '/pages_sub/order/order_remark?id=20110&spec_id=201100', company: 'dealer' },
]
