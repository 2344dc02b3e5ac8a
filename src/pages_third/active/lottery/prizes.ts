/*
 * Turns a won prize into the sentence shown for it and the page where it can be used, both from
 * its type and state.
 */
import type { UserAward } from '@/common/api/lottery'
import { getYuan } from '@/common/filters'

/**
 * Failure is tested first and so outranks the type. Types other than coupon and cash fall through
 * to the exchange by code.
 */
export function prizeSummary({ type, awardState, prizeAmount, cashType }: UserAward): string {
  const isIssued = awardState === 'issued'
  if (awardState === 'failed') return '奖品兑换失败，请联系客服。'
  if (type === 'coupon') return `${isIssued ? '优惠券已自动发放' : '优惠券待发放'}，如有问题请联系客服`
  if (type === 'cash')
    return `红包${getYuan(prizeAmount)}元已转入你的${cashType === 'wx_cash' ? '微信零钱' : '个人钱包'}，请注意查收`
  return isIssued ? '奖品已兑换，如有问题请联系客服' : '请凭兑换码联系客服完成奖品兑换'
}

/** Where the prize can be used, if in the app. */
export function prizePage({ type, awardState, cashType }: UserAward): string | undefined {
  // A coupon leads on only once it is issued.
  if (type === 'coupon' && awardState === 'issued') return '/pages_third/me/coupon'
  return type === 'cash' && cashType !== 'wx_cash' ? '/pages_sub/account/index' : undefined
}
