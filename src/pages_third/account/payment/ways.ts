/*
 * Names the payment ways and answers the questions that pages ask about them: which to show, how
 * many channels are in a state, where to go next, and what is wrong with an application.
 */
import type { PayWayState } from '@/common/api/merchant/channels'
import { pageAddress } from '@/common/method'

export const WECHAT = 10
const UNION_PAY = 40

/** `icon` names a setting of the build. */
export const PAY_WAYS: Record<number, { name: string; icon: 'wechatIcon' | 'alipayIcon' | 'unionPayIcon' }> =
  {
    [WECHAT]: { name: '微信', icon: 'wechatIcon' },
    20: { name: '支付宝', icon: 'alipayIcon' },
    [UNION_PAY]: { name: '银联', icon: 'unionPayIcon' },
  }

export const STATUS = { APPLYING: 0, OPENED: 1, FAILED: 2 } as const

/**
 * Without a list, or with an empty one, 10 and 20 are shown and 40 is hidden; 40 has to be listed.
 */
export const isWayShown = (payWay: number, tenantList?: number[]) =>
  tenantList?.length ? tenantList.includes(payWay) : payWay !== UNION_PAY

export function countOf({ stateList }: PayWayState, status: number) {
  const names = stateList?.find((group) => group.status === status)?.payTypeNames
  // 'A、B' gives 2. The empty text needs its own case, since splitting it would give 1.
  return names ? names.split('、').length : 0
}

export const hasRecords = ({ stateList }: PayWayState) =>
  !!stateList?.some(({ payTypes }) => payTypes?.length)

export const wayPage = (page: 'list' | 'open', payWay: number | string) =>
  pageAddress(`/pages_third/account/payment/${page}`, { payWay })

export function findChannelMistake(payChannelIds: unknown[], servicePhone: string) {
  if (!payChannelIds.length) return '请选择支付功能'
  if (!servicePhone) return '请输入客服电话'
  // Digits, blanks, + and - may occur: '400-800 1' passes, '400a' doesn't.
  return /[^\d\s+-]/.test(servicePhone) ? '客服电话不正确' : undefined
}
