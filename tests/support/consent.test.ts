/*
 * Checks that three ways of settling goods without a purchase keep no share code left over from an
 * earlier one. Each case mounts its page in a dealer's shop on canned answers, puts a code in the
 * store, taps through to the settlement and reads what was kept under TO_SETTLE.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { TO_SETTLE } from '@/common/store/mutations'
import OrderDetail from '@/pages/me/order_detail.vue'
import PickUp from '@/pages_sub/warehouse/pickup_number.vue'
import GiftChoice from '@/pages_third/active/choose.vue'
import { pass, tapText } from './hands'
import type { Answers } from './services'
import { openInShop } from './shopping'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const line = { goods_id: 1, spec_id: 11, goods_name: '面膜', num: 9 }
const order = {
  order_id: 7,
  order_type: 'common',
  user: { is_seller: true },
  cw_deliverable: true,
  items: [line],
}
const gift = { goodsId: 1, specId: 11, policyId: 5, couponId: 3, giftState: 1 }

test.each<[string, Component, string, Answers, string[]]>([
  ['a pick-up', PickUp, '', { '/api/agent/goods/list': { data: [line] } }, ['增加', '立即提货']],
  [
    'a shipment from the cloud stock',
    OrderDetail,
    '/pages/me/order_detail?id=7&whose=seller',
    { '/api/order/detail': { data: order }, '/api/page/extends/fields': { data: [] } },
    ['云仓发货'],
  ],
  [
    'a gift',
    GiftChoice,
    '/pages_third/active/choose?id=2',
    {
      '/api/policy/active/gift/summary': { data: { packNum: 1 } },
      '/api/policy/active/gift/option': { data: [gift] },
      '/api/policy/active/gift/record': { data: [gift] },
      '/api/policy/active/gift/check': {},
    },
    ['立即兑换'],
  ],
])('%s takes no inviter from a purchase that was given up', async (_, page, url, answers, taps) => {
  // A case's own answers are spread last, so they win over the shared ones for the same path.
  const { services, kept } = openInShop(page, url, {
    purpose: 'dealer',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': { data: { activated: 1, shop_id: 3 } },
      ...answers,
    },
  })
  // Without this leftover code, a null at the end would prove nothing.
  services.store.shareCode = 'DL20260001'
  await pass()
  for (const text of taps) await tapText(text)
  // The list must hold exactly one row, and the code must be there as null: a missing field fails
  // too. The gift's goodsId 1 has to arrive as goods_id 1.
  expect(kept.get(TO_SETTLE)).toMatchObject({ nowList: [{ goods_id: 1 }], shareCode: null })
})
