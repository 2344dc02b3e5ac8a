/*
 * Checks which buttons an account offers, how they split between the row and the list below, and
 * which address a button opens.
 */
import { expect, it } from 'vitest'
import type { FundAccount } from '@/common/api/wallet'
import { accountButtons, buttonAddress } from './rows'

const four = { type: 0, withdrawType: 9, rollOut: 1, transfer: 1, rechargeToSub: 1 } as const

// A withdrawType of 0 offers no withdrawal. Four buttons fit the row; a fifth leaves three there
// and moves two below.
it.each<[FundAccount, string, string]>([
  [{ type: 0, withdrawType: 0, recharge: 1 }, '', ''],
  [four, '兑换 转出 转账 给下级上账', ''],
  [{ ...four, withdrawType: 1, applyRecharge: 1 }, '提现 转出 转账', '申请打款 给下级上账'],
])('keeps at most four buttons in the row of %j', (account, row, more) => {
  const lists = Object.values(accountButtons(account, '申请打款'))
  expect(lists.map((list) => list.map(({ name }) => name).join(' '))).toEqual([row, more])
})

it("offers in a member's accounts only what is done with the member", () => {
  // All seven offers are on, yet only the four that involve the member remain.
  const all = {
    ...four,
    withdrawType: 1,
    applyRecharge: 1,
    isSameLevelTransfer: 1,
    strikeABalanceSub: 1,
  } as const
  const { btnArrayCross, btnArrayVertical } = accountButtons(all, '申请打款', true)
  expect([...btnArrayCross, ...btnArrayVertical].map(({ name }) => name)).toEqual([
    '转账',
    '平级转账',
    '给下级冲账',
    '给下级上账',
  ])
})

it('has a member chosen, unless the accounts are those of one', () => {
  const pool = { type: 10, policyId: 501, customerType: 'person' }
  // Without a held member the action travels as sub to the chooser; with one it goes as forother
  // straight to the recharge page.
  expect([false, true].map((held) => buttonAddress(pool, { name: '转账', action: 1 }, held))).toEqual([
    '/pages_sub/warehouse/choose_sub?type=10&sub=1&ct=person&policy_id=501',
    '/pages_sub/account/recharge?type=10&forother=1&ct=person&policy_id=501',
  ])
})
