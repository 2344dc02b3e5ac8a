/*
 * Lists the coupon pages; the receiving page is opened with and without an id.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  '/pages_third/me/coupon',
  '/pages_third/me/coupon_redemption',
  '/pages_third/me/coupon_receive',
  '/pages_third/me/coupon_receive?id=602',
]
