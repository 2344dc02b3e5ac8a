/*
 * Pins down the pure helpers for cards and flows by example, without mounting a page. Instants are
 * given at +08:00, and the expected texts are in that zone. `toFilter` gets a fixed now, so that
 * its periods don't depend on the clock.
 */
import { expect, test } from 'vitest'
import { giftsText, ruleGroups, windowText } from './cards'
import { toFilter, toStoreLine } from './flows'

const rule = { ruleId: 1, rechargeAmount: 100 }

// Times come as text, as seconds and as milliseconds. The end keeps its year only in the second
// row, which crosses into 2025.
test.each([
  ['2024-03-01 08:00:00', new Date('2024-04-30T00:00+08:00').getTime() / 1000, '2024.03.01 - 04.30'],
  [new Date('2024-12-20T00:00+08:00').getTime(), '2025-01-10 00:00:00', '2024.12.20 - 2025.01.10'],
  [undefined, undefined, ''],
])('the window from %s to %s reads "%s"', (beginTime, endTime, text) => {
  expect(windowText({ activityId: 1, timeLimit: { beginTime, endTime } })).toBe(text)
})

test("the card's own rules count only without activities, and empty groups are dropped", () => {
  expect(ruleGroups({ cardId: 1, activityList: [], storeRule: [rule] })).toEqual([
    { name: '', rules: [rule] },
  ])
  // The activity has no rules, yet the card's own rule doesn't come back.
  expect(ruleGroups({ cardId: 1, activityList: [{ activityId: 2 }], storeRule: [rule] })).toEqual([])
})

test('gifts are levels, then coupons', () => {
  const coupons = [{ couponName: '满减' }, { couponName: '新人券' }]
  const gifts = { vip: { vipLevelName: '黄金会员' }, agent: { agentLevelName: '总代' }, coupons }
  expect(giftsText({ ...rule, ...gifts })).toBe('成为黄金会员、成为总代、满减x1、新人券x1')
  expect(giftsText({ ...rule, vip: {}, coupons: null })).toBe('')
})

// The week starts seven days back at the full hour, 09:00 for a now of 09:30:05, while its end is
// the next midnight.
test.each([
  ['', undefined, undefined],
  ['today', '2024-05-01 00:00:00', '2024-05-02 00:00:00'],
  ['yesterday', '2024-04-30 00:00:00', '2024-05-01 00:00:00'],
  ['week', '2024-04-24 09:00:00', '2024-05-02 00:00:00'],
])('the period "%s" runs from %s to %s', (period, rechargeBeginTime, rechargeEndTime) => {
  const choice = { period, username: '', operateType: 'pay', rechargeType: '' }
  expect(toFilter(choice, new Date('2024-05-01T09:30:05+08:00'))).toEqual({
    operateType: 'pay',
    rechargeBeginTime,
    rechargeEndTime,
  })
})

test.each([
  ['recharge', 'redeem', '储值卡充值-口令储值', true],
  ['refund', undefined, '储值卡退款', true],
  ['other', 'other', '储值卡', false],
])('a flow of %s by %s is titled %s', (operateType, rechargeType, title, isIncome) => {
  expect(toStoreLine({ operateType, rechargeType })).toMatchObject({ title, isIncome })
})
