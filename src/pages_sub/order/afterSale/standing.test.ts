/*
 * Runs the functions that derive texts, steps and buttons from a request, without a page or a
 * server. `record` supplies a plain return whose goods were delivered, and each case overrides
 * only the fields that decide its outcome. `sent` and `inspected` differ in state alone: both
 * carry the buyer's waybill number, which makes it the merchant's turn.
 */
import { expect, test } from 'vitest'
import type { AfterSaleRecord } from '@/common/api/afterSale'
import { afterSaleButtons } from './buttons'
import { guidanceOf } from './guidance'
import { deadlineText, noticesOf, stepsOf } from './standing'

type Given = Partial<AfterSaleRecord>
const record = (given: Given): AfterSaleRecord => ({
  id: 1,
  type: 'returned',
  goodsDeliverState: true,
  ...given,
})
const sent = { state: 'returning', buyerLogisticsNo: 'B1' } as const
const inspected = { ...sent, state: 'handling' } as const

// 93,784 is 86,400 + 2 × 3600 + 3 × 60 + 4: the 4 seconds are dropped, as there are minutes. 7205
// has no minutes, so its 5 seconds show. Exactly 86,400 still reads as 24 hours, not as one day.
test.each([
  [93_784, '01天02时03分'],
  [7205, '02时05秒'],
  [86_400, '24时00秒'],
])('%i seconds read %s', (seconds, text) => {
  expect(deadlineText(seconds)).toBe(text)
})

test.each<[Given, string | undefined, number]>([
  [{ state: 'returning' }, '寄回商品', 2],
  [sent, '商家退款', 3],
  [{ ...sent, type: 'exchange' }, '商家换货', 3],
  [inspected, '商家退款', 3],
  [{ state: 'refunding', type: 'refund' }, undefined, 2],
  [{ state: 'handling' }, undefined, 1],
])('the steps of %o', (given, step, done) => {
  // A state between two steps gives a half, such as 1.5 for `refunding` of a plain refund. No step
  // has that index, hence the undefined, and rounding up gives the 2 steps that are done.
  const { steps = [], current = 0 } = stepsOf(record(given)) ?? {}
  expect([steps[current], Math.ceil(current)]).toEqual([step, done])
})

test.each<[Given, string[]]>([
  [{ state: 'returning' }, ['撤销申请', '填写单号']],
  [sent, []],
  [inspected, []],
  [{ state: 'handling' }, ['撤销申请']],
  [{ state: 'handle_refused' }, ['撤销申请', '重新发起']],
  [{ ...sent, state: 'exchanging' }, ['确认完成']],
  [{ state: 'completed', supportTypes: ['refund'] }, ['申请售后']],
  [{ state: 'completed', supportTypes: ['exchange'] }, []],
  [{ state: 'reviewing', goodsDeliverState: false }, []],
  [{ state: 'reviewing', banOperate: true }, []],
])('a dealer without exchanges has, for %o, %o', (given, texts) => {
  expect(
    afterSaleButtons(record(given), { order: { hideExchange: 1 } }, true).map(({ text }) => text),
  ).toEqual(texts)
})

test('the deadline is the buyer’s until the parcel is sent', () => {
  expect(noticesOf(record({ state: 'returning' }), 60)[0]?.text).toMatch(/^您需在01分内响应/)
  expect(noticesOf(record(sent), 60)).toEqual([{ text: '商家将在01分内处理' }])
})

test('goods that the merchant inspects still show by which parcel they have come', () => {
  expect(guidanceOf(record(inspected))?.waybill?.no).toBe('B1')
})

test.each([
  [undefined, 'B1'],
  ['S1', 'S1'],
])('while exchanging with the merchant’s parcel %s, the waybill is %s', (sellerLogisticsNo, no) => {
  // `sent` has already set the buyer's B1, so the second case proves that S1 takes precedence over
  // it.
  const exchanging = record({ ...sent, state: 'exchanging', sellerLogisticsNo })
  expect(guidanceOf(exchanging)?.waybill?.no).toBe(no)
})
