/*
 * Checks the order of the faults in an application and how a new preview is merged into the lines
 * held.
 */
import { expect, test } from 'vitest'
import { type ApplicationForm, type ClaimLine, findFault, mergePreview, toChoices } from './application'

const newSpec = { spec_id: 7, num: 1 }

// Where two things are wrong, the earlier check wins: the second row lacks a reason too, and the
// third also claims 3 of 2, but neither is told.
test.each<[Partial<ApplicationForm>, Partial<ClaimLine>, string | undefined]>([
  [{}, {}, undefined],
  [{ reason: '' }, { count: 0 }, '请至少添加一个商品'],
  [{ type: 'exchange' }, { count: 3 }, '请选择换货商品'],
  [{}, { count: 3 }, '超出可售后数量'],
  [{ type: 'refund', reason: '' }, {}, '请选择退款/退货原因'],
  [{ type: 'exchange', phone: '' }, { newSpec }, '请输入联系方式'],
  [{ type: 'exchange' }, { newSpec }, '请选择地址'],
  [{ type: 'refund' }, {}, '请选择货物状态'],
])('%o with %o: %s', (form, line, fault) => {
  const filled = { orderId: 1, type: 'returned', reason: '其他原因', describe: '', phone: '1', images: [] }
  const choices = toChoices([{ orderItemId: 1, count: 1, maxNum: 2, ...line }])
  expect(findFault({ ...filled, ...form }, choices)).toBe(fault)
})

test('an exchange gives no more than it takes back', () => {
  const held = [{ orderItemId: 1, count: 3, newSpec: { spec_id: 7, num: 3 } }]
  // The preview grants 2 of the 3 pieces, so the 3 new ones asked for come down to 2 as well.
  expect(mergePreview(held, [{ orderItemId: 1, previewNum: 2 }])).toMatchObject([{ newSpec: { num: 2 } }])
})

test('a new preview keeps the chosen spec, and the lines that it leaves out', () => {
  const other = { orderItemId: 2, count: 1 }
  const lines = mergePreview(
    [{ orderItemId: 1, count: 3, newSpec }, other],
    [{ orderItemId: 1, previewNum: 2 }],
  )
  expect(lines).toMatchObject([{ count: 2, newSpec }, other])
})
