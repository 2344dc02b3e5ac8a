/*
 * Derives what the withdrawal page shows and checks from the account: the withdrawable sum, the
 * amount rules, the balance line and the tips. The same withdrawable sum feeds both the upper
 * bound of the rules and the balance line, so the two agree.
 */
import { boundRules, fenOf } from '@/areas/withdraw/amount'
import { arrivalTips, chooseTips, feeTip } from '@/areas/withdraw/tips'
import type { MineConfig } from '@/common/api/home'
import type { FundAccount } from '@/common/api/wallet'
import type { BankCard } from '@/common/api/withdraw/cards'
import { getSum, getYuan } from '@/common/filters/money'
import type { ValidationRule } from '@/common/method'

/**
 * A compared amount of 0 counts and is not replaced by the available one.
 */
export const withdrawableOf = (account: FundAccount) =>
  account.amtComparedWithdraw ?? account.amtAvailable ?? 0

export const amountRules = (account: FundAccount): ValidationRule[] => [
  { required: true, msg: '请输入金额' },
  { regexp: 'testMoney', validator: (yuan) => fenOf(yuan) > 0, msg: '请输入正确的金额' },
  ...boundRules(account.amtCashoutDown, account.amtCashoutTop, withdrawableOf(account)),
]

export function balanceLine(account: FundAccount) {
  const reserve = `，储备金额为\u00a0\u00a0${getSum(account.reserveAmount)}元以供支出用途使用。`
  return `总计可提现金额\u00a0\u00a0${getSum(withdrawableOf(account))}元${account.isShowReserve ? reserve : ''}`
}

export function tipsOf(mine: MineConfig, account: FundAccount, card?: BankCard) {
  const { amtCashoutDown, amtCashoutTop, dayMaxCashoutTimes = 0 } = account
  // Unset limits leave a falsy entry, which is filtered out before joining, so no stray comma
  // appears.
  const limits = [
    `单次提现金额最低${getYuan(amtCashoutDown)}元`,
    amtCashoutTop && `最高${getYuan(amtCashoutTop)}元`,
    dayMaxCashoutTimes > 0 && `每天可提${dayMaxCashoutTimes}次`,
  ]
  return chooseTips(mine, card, [
    ...arrivalTips(mine),
    feeTip({
      name: account.cashoutFeeTypeName,
      type: account.cashoutFeeType,
      amount: account.amtCashoutFee,
      detail: account.cashoutFeeDetail,
    }),
    { text: limits.filter(Boolean).join('，') },
  ])
}

/** The ids of a JSON list, joined by commas. */
export function readAwardIds(text: string): string | undefined {
  // '[8,9]' gives '8,9' and '[]' gives undefined. Malformed JSON throws, and so does a value
  // without join, such as 5; both end as undefined.
  try {
    return JSON.parse(text).join(',') || undefined
  } catch {
    return undefined
  }
}
