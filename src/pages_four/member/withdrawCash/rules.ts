/*
 * Turns what the server says about an account into the rules for the amount, the tips beside it
 * and the lines of the fee preview. The functions keep no state and send nothing. Sums are in fen
 * and become yuan only in texts, through `getYuan`.
 */
import { boundRules } from '@/areas/withdraw/amount'
import { arrivalTips, chooseTips, feeTip, lastDigits } from '@/areas/withdraw/tips'
import type { MineConfig } from '@/common/api/home'
import type { PreCashOut, WithdrawInfo } from '@/common/api/withdraw'
import type { BankCard } from '@/common/api/withdraw/cards'
import { getYuan } from '@/common/filters/money'
import type { ValidationRule } from '@/common/method'

/**
 * Only null or undefined falls back to the next figure; a compared amount of 0 stands and means
 * that nothing can be withdrawn.
 */
export const withdrawableOf = (info: WithdrawInfo) => info.amt_compared_withdraw ?? info.amt_withdraw ?? 0

export const isWholeOnly = (info: WithdrawInfo) => info.withdraw_amt_type === 1

export function amountRules(info: WithdrawInfo): ValidationRule[] {
  const withdrawable = withdrawableOf(info)
  // For a whole-only account the least is all there is: with 50000 fen withdrawable and no lower
  // limit, anything below 500 yuan is too little.
  const least = Math.max(info.amt_cashout_down ?? 0, isWholeOnly(info) ? withdrawable : 0)
  const top = info.amt_cashout_top ?? 0
  // A whole amount above the top is refused as the least that would have to be withdrawn.
  const isImpossible = isWholeOnly(info) && top > 0 && withdrawable > top
  // The impossible case stands before the bounds, so that 500 yuan under a top of 200 is answered
  // with the least of 500 and not with the top.
  return [
    { required: true, msg: '请输入提现金额' },
    { regexp: 'testMoney', msg: '请输入正确的提现金额' },
    { validator: () => !isImpossible, msg: `最低可提现${getYuan(least)}元` },
    ...boundRules(least, top, withdrawable),
  ]
}

/**
 * What is left before verification is the minimum less this month's withdrawals: 1000 − 400 = 600,
 * reached by 600 itself. Missing figures count as 0.
 */
export const reachesThreshold = (info: WithdrawInfo, fen: number) =>
  (info.amt_min_verify ?? 0) - (info.amt_month_cashout ?? 0) <= fen

export function tipsOf(mine: MineConfig, info: WithdrawInfo, card: BankCard) {
  const { amt_cashout_down: least, amt_cashout_top: top } = info
  // A limit of 0 or none is falsy and drops out; if both do, the tip about limits is left out
  // below.
  const limits = [least && `不低于${getYuan(least)}元`, top && `不高于${getYuan(top)}元`].filter(Boolean)
  return chooseTips(mine, card, [
    { text: `该笔款项将提现到你尾号${lastDigits(card)}的银行卡`, hasChange: true },
    ...arrivalTips(mine),
    feeTip({
      name: info.cashout_fee_type_name,
      type: info.cashout_fee_type ?? 1,
      amount: info.amt_cashout_fee,
      detail: info.cashout_fee_detail,
    }),
    ...(limits.length ? [{ text: `提现金额${limits.join('，')}` }] : []),
  ])
}

export function sumsOf(preview: PreCashOut) {
  // The order is that of the list: the service fee first, optional deductions next, and what
  // arrives last.
  const sums: [string, number?][] = [['综合服务费', preview.cashout_fee]]
  if (preview.show_management) sums.push(['管理费', preview.management_fee])
  if (preview.show_tax) sums.push(['个税金额', preview.amt_tax])
  sums.push(['实际到账', preview.amt_cashout])
  return sums
}
