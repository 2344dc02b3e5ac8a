/*
 * Checks that a page doesn't carry out a decision whose grounds have changed while its question
 * was open. Each case taps up to the question, swaps the server's answers, and only then gives the
 * last tap. Nothing may be sent to the deciding path, and a toast must tell the user to look
 * again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { pass, tapText } from './hands'
import { mountComponent } from './mount'
import { type Answers, freshServices } from './services'

interface Decision {
  /**
   * Called within the test, so a page's module is loaded only when its own case runs.
   */
  page: () => Promise<{ default: Component }>
  url: string
  answers: Answers
  /** Up to the question's answer. */
  taps: string[]
  /** What others change while the question stands there. */
  meanwhile: Answers
  /**
   * The path that must get no request, even though the last tap says yes.
   */
  sends: string
}

const AGENT: Answers = {
  '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
  '/api/user/profile': { data: { info: { user_id: 1, phone: '138' } } },
  '/api/agent/detail': { data: { activated: 1, shop_id: 3 } },
}

/** With a piece too many, which one tap takes out. */
const specs = (...nums: number[]) => ({
  data: [{ goodsId: 1, specs: [{ total: 10, items: nums.map((num, at) => ({ specId: at + 1, num })) }] }],
})
/**
 * One grade takes 3,000,000, so 6,000,000 covers two shares, and the 3,000,000 left in the
 * meantime covers just one.
 */
const campaign = (availableAmount: number) => ({
  data: {
    state: 1,
    activeType: 'common',
    availableAmount,
    gradeList: [{ gradeId: 7, gradeName: 'A', gradeAmt: 3_000_000, selectable: 1 }],
  },
})
const opening = (state: number) => ({ data: [{ activeShopId: 5, tradeNo: 9, state }] })
/**
 * Against 800 paid, an actual fee of 900 leaves a gap of 100, and one of 9000 a gap of 8200.
 */
const feeDay = (actualFee: number) => ({
  data: [{ date: '2025-03-05', state: 'TO_PAY', paidFee: 800, actualFee }],
})
const preview = (liveTime: string) => ({
  data: { id: 3, userId: 1, roomTitle: '上新夜', liveTime, liveSecond: 3600 },
})

const DECISIONS: Record<string, Decision> = {
  'a share of a campaign': {
    page: () => import('@/pages_third/active/index.vue'),
    url: '/pages_third/active/index?id=601',
    answers: { ...AGENT, '/api/policy/active/info': campaign(6_000_000) },
    taps: ['选档', '增加', '确定', '确认'],
    meanwhile: { '/api/policy/active/info': campaign(3_000_000) },
    sends: '/api/policy/active/exchange/item/save',
  },
  'a conversion of specs': {
    // First 8 + 3 = 11 against a total of 10, then 7 + 4 = 11. The sum stays the same, so a page
    // that compares only sums would miss the change.
    page: () => import('@/pages_sub/warehouse/change_spec.vue'),
    url: '/pages_sub/warehouse/change_spec',
    answers: { ...AGENT, '/api/dealer/transfer_spec/list': specs(8, 3) },
    taps: ['减少', '确认转换', '确定'],
    meanwhile: { '/api/dealer/transfer_spec/list': specs(7, 4) },
    sends: '/api/dealer/transfer_spec/confirm',
  },
  'an opened shop': {
    page: () => import('@/pages_third/active/open.vue'),
    url: '/pages_third/active/open?id=6011&aid=601',
    answers: { '/api/active/shop/list': opening(0) },
    taps: ['取消开店', '确认'],
    meanwhile: { '/api/active/shop/list': opening(1) },
    sends: '/api/policy/active/shop/cancel',
  },
  "a day's freight": {
    page: () => import('@/pages_third/match/list.vue'),
    url: '/pages_third/match/list',
    answers: { '/api/logistics_fee/verification/list': feeDay(900) },
    taps: ['确认支付', '确定'],
    meanwhile: { '/api/logistics_fee/verification/list': feeDay(9000) },
    sends: '/api/logistics_fee/verification/confirm',
  },
  "a live's preview": {
    page: () => import('@/pages_sub/live/notice.vue'),
    url: '/pages_sub/live/notice?id=3',
    answers: { ...AGENT, '/api/live/preacquaint/detail': preview('2025-03-05 20:00') },
    taps: ['取消预告', '确认'],
    meanwhile: { '/api/live/preacquaint/detail': preview('2025-03-06 20:00') },
    sends: '/api/live/preacquaint/cancel/3',
  },
  'a bank card': {
    // The address keeps id=1 throughout; only the card number behind it differs.
    page: () => import('@/pages_sub/me/bank_card.vue'),
    url: '/pages_sub/me/bank_card?id=1',
    answers: { '/api/bank/card/detail': { data: { bankCardNo: '6228480402560001' } } },
    taps: ['删除银行卡', '确定'],
    meanwhile: { '/api/bank/card/detail': { data: { bankCardNo: '6225880137216688' } } },
    sends: '/api/bank/card/delete',
  },
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each(Object.entries(DECISIONS))(
  '%s that others change behind the question is shown anew, and decided on only then',
  async (_, { page, url, answers, taps, meanwhile, sends }) => {
    const { default: Page } = await page()
    // A copy, since the swap below writes into it and the table's entry should stay as declared.
    // The swap works only because the services look answers up in this same object at each call.
    const served = { ...answers }
    const { services, sentTo, feedback } = freshServices({ token: 'token', answers: served })
    mountComponent(Page, services, { url })
    await pass()
    // All taps but the last, which leaves the question open and unanswered.
    for (const text of taps.slice(0, -1)) await tapText(text)
    // Replaces whole answers by path; paths that the case doesn't name go on answering as before.
    Object.assign(served, meanwhile)
    await tapText(taps.at(-1) ?? '')
    expect(sentTo(sends)).toEqual([])
    expect(feedback.toast).toHaveBeenCalledWith('内容已更新，请核对后再操作')
  },
)
