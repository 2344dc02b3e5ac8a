/*
 * Checks the amount rules by the message that a typed sum brings, and the threshold at its exact
 * edge. Typed sums are in yuan, the account's figures in fen.
 */
import { expect, test } from 'vitest'
import type { WithdrawInfo } from '@/common/api/withdraw'
import { validate } from '@/common/method'
import { amountRules, reachesThreshold } from './rules'

const info: WithdrawInfo = { withdraw_type: 10, type: 0, amt_withdraw: 50_000 }

test.each<[string, Partial<WithdrawInfo>, string | undefined]>([
  ['0', {}, undefined],
  ['19.99', { amt_cashout_down: 1999, amt_cashout_top: 1999 }, undefined],
  ['1.999', {}, '请输入正确的提现金额'],
  ['200', { amt_compared_withdraw: 10_000 }, '最多可提现100元'],
  ['200', { amt_compared_withdraw: null }, undefined],
  ['500', { withdraw_amt_type: 1, amt_cashout_top: 20_000 }, '最低可提现500元'],
])('%s yuan under %o: %s', async (typed, more, message) => {
  // `validate` rejects with the message of the broken rule, which `catch(String)` turns into a
  // value; a sum that passes gives undefined.
  expect(await validate({ typed }, { typed: amountRules({ ...info, ...more }) }).catch(String)).toBe(message)
})

test('the threshold is reached by the very amount that is left, and always without one', () => {
  // 1000 − 400 leaves 600, so 599 falls short and 600 reaches it. Without both fields the rest is
  // 0, which even 1 fen reaches.
  const limited = { ...info, amt_min_verify: 1000, amt_month_cashout: 400 }
  expect([599, 600].map((fen) => reachesThreshold(limited, fen))).toEqual([false, true])
  expect(reachesThreshold(info, 1)).toBe(true)
})
