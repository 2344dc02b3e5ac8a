/*
 * Opens the cart as three visitors, first with a cut-off escape as its coupon.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  '/pages/cart/index?couponId=%E4%BD',
  { address: '/pages/cart/index', user: 1004 },
  { address: '/pages/cart/index', company: 'dealer', user: 2004 },
]
