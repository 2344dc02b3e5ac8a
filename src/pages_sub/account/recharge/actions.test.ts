/*
 * Checks the amount rules, the question before an action and the voucher rules without mounting a
 * page. A failed rule makes validate reject, and catch(String) turns that into the message to
 * compare; undefined means that all rules hold.
 */
import { expect, it } from 'vitest'
import { validate } from '@/common/method'
import { accountAction, amountRules, confirmation } from './actions'
import { fieldRules, VOUCHER_FIELD } from './fields'

function actionOf(code: number) {
  const action = accountAction(String(code), {})
  if (!action) throw new Error(`No action ${code}`)
  return action
}

/**
 * In fen: 19.99 yuan are available, and a recharge may be 10 to 500 yuan.
 */
const account = { type: 0, amtAvailable: 1999, minAmtRecharge: 1000, maxAmtRecharge: 50_000 }

// Both bounds are inclusive, as 500 and 19.99 show. A recharge may exceed the available amount,
// and other actions ignore the recharge limits.
it.each([
  [0, '', '请输入充值金额'],
  [0, '0', '输入金额需大于0'],
  [0, '12.345', '请输入正确的充值金额'],
  [0, '9.99', '最低充值门槛10元'],
  [0, '500.01', '最大充值上限500元'],
  [0, '500', undefined],
  [1, '19.99', undefined],
  [1, '20', '余额不足'],
  [4, '1e1', '请输入正确的转账金额'],
  [3, '20', '冲账金额不能超过成员余额'],
  [2, '9999', undefined],
  [12, '0.01', undefined],
])('action %i with the amount "%s": %s', async (code, amount, message) => {
  const rules = { amount: amountRules(actionOf(code), account) }
  expect(await validate({ amount }, rules).catch(String)).toBe(message)
})

it('warns before a strike, and knows no action beyond the six', () => {
  expect(confirmation(actionOf(3), '5.0', { name: '吴桐' })).toBe(
    '是否确认给 吴桐 冲账5.0 元？确定后将扣减成员账户余额',
  )
  expect(['5', 'x'].map((code) => accountAction(code, {}))).toEqual([undefined, undefined])
})

it.each([
  [0, '请上传支付凭证'],
  [6, undefined],
  [7, '最多只能上传6张'],
])('%i vouchers: %s', async (count, message) => {
  const values = { payVoucher: Array(count).fill('/a.png') }
  expect(await validate(values, fieldRules([VOUCHER_FIELD])).catch(String)).toBe(message)
})
