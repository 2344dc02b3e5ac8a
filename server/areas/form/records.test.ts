// @vitest-environment node
import { expect, test } from 'vitest'
import type { FieldData, QueryCondition } from '@/common/api/form'
import { findPayment, pay } from '../../model/payments'
import { expectBooksInOrder, openPlace, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'
import { CUSTOMERS, EXPENSES, VISITS } from './forms/parts'

/**
 * A function, so that each test opens a place for itself.
 */
const staff = () => ({ ...openPlace('admin'), userId: 5001 })
type Staff = ReturnType<typeof staff>

const CLAIM = { formId: EXPENSES, recordId: '100301' }

/**
 * Turns the list of fields in the answer into an object by key, so that tests can compare whole
 * records.
 */
function valuesOf(user: Staff, record: typeof CLAIM): FieldData {
  const { fields } = callAs(user, 'GET /api/form/record/detail', record)
  return Object.fromEntries((fields ?? []).map(({ key, value }) => [key, value]))
}

/**
 * The valid base for the refusals below: each case spreads one wrong value over it, so the message
 * can come from that value alone.
 */
const customer = { name: '新叶家居', level: 'b', contact: '叶子' }

test.each([
  [{ name: '' }, '客户名称不能为空'],
  [{ phone: '139' }, '请输入11位手机号码'],
  [{ level: '普通客户' }, '客户等级格式不正确'],
  [{ credit: '1.234' }, '授信额度格式不正确'],
  [{ trade: [{ label: '餐饮', value: '9' }] }, '所属行业格式不正确'],
  [{ nickname: 'x' }, '字段nickname不存在'],
])('a record with %j is refused', (wrong, msg) => {
  const save = () =>
    callAs(staff(), 'POST /api/form/record/save', { formId: CUSTOMERS, fieldData: { ...customer, ...wrong } })
  expect(refusalOf(save)).toBe(msg)
})

// Days are sent as the string '5' and come back as a number. The allowance becomes 5 * 80 = 400
// and payable 1794.5 + 400 = 2194.5. The state sent along is ignored, because that field is locked
// and only a button may move it.
test('a partial update keeps the other fields, works formulas out and leaves the state alone', () => {
  const user = staff()
  const before = valuesOf(user, CLAIM)
  callAs(user, 'POST /api/form/record/edit', {
    ...CLAIM,
    partUpdate: true,
    fieldData: { days: '5', state: 'passed' },
  })
  expect(valuesOf(user, CLAIM)).toEqual({
    ...before,
    days: 5,
    allowance: 400,
    payable: 2194.5,
    state: 'waiting',
    total: 1794.5,
  })
})

// '印刷' is no longer among the options of tags. The same edit passes for one record and is refused
// for the other, so the check has to look at what a record already holds.
test('a retired option stays, but cannot be chosen', () => {
  const user = staff()
  const tag = (recordId: string) => () =>
    callAs(user, 'POST /api/form/record/edit', {
      formId: EXPENSES,
      recordId,
      partUpdate: true,
      fieldData: { tags: ['fair', '印刷'] },
    })
  expect(tag('100302')).not.toThrow()
  expect(refusalOf(tag('100301'))).toBe('费用用途格式不正确')
})

// The order matters: visit 100203 must get the referrer while the customer can still be chosen.
// After the button is triggered, the same edit passes there but is refused for 100204, which never
// had this referrer.
test('a customer who has left stays the referrer of a visit, but becomes that of no other', () => {
  const user = staff()
  const left = { formId: CUSTOMERS, recordId: '100102' }
  const refer = (recordId: string) => () =>
    callAs(user, 'POST /api/form/record/edit', {
      formId: VISITS,
      recordId,
      partUpdate: true,
      fieldData: { referrer: [left] },
    })
  refer('100203')()
  callAs(user, 'POST /api/form/:formId/custom-button/:buttonId/trigger', { ...left, buttonId: 13 })
  expect(refer('100203')).not.toThrow()
  expect(refusalOf(refer('100204'))).toBe('介绍人不能选择该记录')
})

// One case each for an option, a relation and a range of times. The ids are compared in order, so
// the cases also fix the order of the list.
test.each<[QueryCondition, string[]]>([
  [{ fieldKey: 'result', dataType: 'OPTION', filterType: 11, values: 'lost' }, ['100204', '100208']],
  [
    { fieldKey: 'customer', dataType: 'ASSOCIATION_FORM', filterType: 11, values: '100102' },
    ['100202', '100207'],
  ],
  [{ fieldKey: 'arrivedAt', dataType: 'DATE', filterType: 7, values: '15:00,16:30' }, ['100206', '100207']],
])('visits are filtered by %j', (condition, ids) => {
  // The view with id 1 has no lists test of its own, so the condition alone decides what is found.
  const queryFieldsFilter = { spliceType: 1, queryConditions: [condition] }
  const { formData } = callAs(staff(), 'POST /api/form/record/list', {
    formId: VISITS,
    viewId: 1,
    queryFieldsFilter,
  })
  expect(formData?.map(({ recordId }) => recordId)).toEqual(ids)
})

test('a loan is paid once, and only at the amount that the record holds', () => {
  const user = staff()
  // Looks the payment up anew on each call, through the record's payment button. Without such a
  // button the result is undefined.
  const transaction = () => {
    const button = callAs(user, 'GET /api/form/:formId/record/:recordId/custom-button', CLAIM).find(
      ({ clickType }) => clickType === 5,
    )
    const id = button?.redirect?.mobile?.redirectParams?.find(
      ({ paramKey }) => paramKey === 'payTransId',
    )?.value
    return id ? findPayment(user, Number(id)) : undefined
  }
  // The default is evaluated at the time of the call, so payFor() takes the payment that is
  // current then, while payFor(outdated) keeps to the old one.
  const payFor = (payment = transaction()) => payment && pay(user, payment, { channel: 'balance' })
  const outdated = transaction()
  // Asking for the buttons again must not open a second payment for an unchanged loan.
  expect(transaction()).toBe(outdated)
  // Changing the loan makes the earlier payment outdated, so the next line expects a refusal.
  callAs(user, 'POST /api/form/record/edit', { ...CLAIM, partUpdate: true, fieldData: { loan: 300 } })
  expect(refusalOf(() => payFor(outdated))).toBe('记录已变更，请刷新后重试')
  payFor()
  // These are the changes listed under pays in the expenses form.
  expect(valuesOf(user, CLAIM)).toMatchObject({ hasLoan: 'close', loan: 0 })
  // With the loan closed, the button's condition fails, so there is nothing left to pay.
  expect(transaction()).toBeUndefined()
  expectBooksInOrder(user)
})
