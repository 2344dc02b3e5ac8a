/*
 * Checks that the coupon page's chosen category survives a changed category list, and falls back
 * to all when it is no longer listed.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { openInShop, textsOf } from '../../../tests/support/shopping'
import CouponReceive from './coupon_receive.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('keeps the chosen category while others come and go, and shows all once it has gone itself', async () => {
  let ids = [1, 2]
  // A function, so each request reads `ids` as they are at that moment.
  const answer = () => ({
    data: {
      total: 3,
      coupons: [],
      category: ids.map((cat_id) => ({ cat_id, cat_name: `类${cat_id}`, num: 1 })),
    },
  })
  openInShop(CouponReceive, '/pages_third/me/coupon_receive', { answers: { '/api/coupon/list': answer } })
  await pass()
  ids = [2]
  await tapText('类2(1)')
  expect(textsOf('[aria-selected=true]')).toEqual(['类2(1)'])
  // The button of category 2 is still on the page when it is tapped, but the answer to that tap no
  // longer lists it.
  ids = [1]
  await tapText('类2(1)')
  expect(textsOf('[aria-selected=true]')).toEqual(['全部(3)'])
})
