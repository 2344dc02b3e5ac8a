import type { PayWayEntry, QuickCard } from '@/common/api/pay'
import { platform } from '@/platform'
import type { WayCodes } from './types'

export const codesOf = ({ value, payment, paymentDetail, paymentProcessType }: PayWayEntry): WayCodes => ({
  payment: payment || value || '',
  paymentDetail: paymentDetail || value || '',
  paymentProcessType: paymentProcessType || value,
})

/** Names a way from one answer to the next. */
export const keyOf = ({ payment, paymentDetail, paymentProcessType }: Partial<WayCodes>) =>
  [payment, paymentDetail, paymentProcessType].join()

export const isBalance = ({ paymentProcessType }: Partial<WayCodes>) =>
  paymentProcessType === 'balance' || paymentProcessType === 'shopBalance'

export const isQuickPay = ({ paymentProcessType }: Partial<WayCodes>) => paymentProcessType === 'zhongjin'

/** WeChat Pay and Alipay are other apps, which a browser can't open. */
export function canOpen({ paymentProcessType }: Partial<WayCodes>) {
  if (paymentProcessType === 'wxpay') return platform.device.hasApp('wechat')
  return paymentProcessType !== 'alipay' || platform.device.hasApp('alipay')
}

/** The server takes it without asking anybody else, so it needs the pay password. */
export const isOwnMoney = (way: Partial<WayCodes>) =>
  isBalance(way) || isQuickPay(way) || way.payment === 'storeCard'

export const isOffline = (way?: Partial<WayCodes> | null) => way?.payment === 'offline'

/** Empty for all but quick pay with a card. */
export const cardTip = (way: Partial<WayCodes> & { bindCardInfo?: QuickCard | null }) =>
  isQuickPay(way) && way.bindCardInfo ? `(尾号${String(way.bindCardInfo.bank_card_no ?? '').slice(-4)})` : ''
