/*
 * Pins down the pure coupon rules by example: the wording of an offer, the button a list shows,
 * the look, and the link to the goods. Each case starts from a bare coupon and adds just the
 * fields it is about.
 */
import { expect, it } from 'vitest'
import type { Coupon } from '@/common/api/coupon'
import { malformed } from '../../../tests/support/services'
import { type CouponListType, couponAction, couponGoodsLink, couponLook, couponText } from './coupon'

// Limits and `amt_coupon_discount` are in fen, `value` is in yuan: 10000 reads 100, and 2050 reads
// 20.5. A short name wins over a value.
it.each<[string, Partial<Coupon>]>([
  ['满100减5', { value: '5.00', prefix: '¥', amt_coupon_limit: 10000 }],
  ['无门槛减5', { value: 5, coupon_limit_type: 1 }],
  ['无门槛打8.5折', { value: 8.5, suffix: '折', coupon_limit_type: 1 }],
  ['满99打9折', { value: 9, suffix: '折', amt_coupon_limit: 9900 }],
  ['满99减20.5', { amt_coupon_discount: 2050, amt_coupon_limit: 9900 }],
  ['新人专享', { short_name: '新人专享', value: 5 }],
])('tells the offer as "%s"', (text, coupon) => {
  expect(couponText({ coupon_id: 1, ...coupon })).toBe(text)
})

// In the centre `can_take` outranks state 10, and state 0 falls through to the rule for the user's
// own coupons.
it.each<[CouponListType, Partial<Coupon>, string | undefined]>([
  ['getcenter', { state: 9 }, 'take'],
  ['getcenter', { state: 10, can_take: true }, 'take'],
  ['getcenter', { state: 10, can_take: false }, 'taken'],
  ['getcenter', { state: 11 }, 'gone'],
  ['getcenter', { state: 0, can_use: 1 }, 'use'],
  ['getcenter', { state: 1 }, undefined],
  ['', { state: 0, can_use: 1 }, 'use'],
  ['', { state: 0, can_use: 0 }, undefined],
  ['', { state: 9, can_take: true }, undefined],
  ['choose', { state: 0, can_use: 1 }, undefined],
])('in a list "%s" offers for %o: %s', (list, coupon, action) => {
  expect(couponAction({ coupon_id: 1, ...coupon }, list)).toBe(action)
})

// State 1 is not in force, so its type no longer counts; state 0 keeps the logistics look.
it('greys what is over before it colours by kind', () => {
  const looks = [1, 0].map((state) => couponLook({ coupon_id: 1, state, type: 'logistics' }))
  expect(looks).toEqual(['unused', 'logistics'])
})

// The ampersand in the name must become %26, or it would end the `couponText` parameter early.
it('links to the goods that an offer without a copy or a threshold applies to', () => {
  expect(couponGoodsLink({ coupon_id: 7, short_name: '5折&包邮' })).toBe(
    '/pages/home/good?couponId=7&limit=0&CUId=&couponText=5%E6%8A%98%26%E5%8C%85%E9%82%AE',
  )
})

it('writes no null into the link to its goods', () => {
  const coupon = { coupon_id: 1, suffix: '折', value: malformed(null), coupon_user_id: malformed(null) }
  expect(couponGoodsLink(coupon)).not.toContain('null')
})
