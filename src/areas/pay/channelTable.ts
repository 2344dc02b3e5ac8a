import type { Channel } from '@/common/api/pay'
import type { IconName } from '@/components/icon/glyphs'

interface ChannelLook {
  /** On an order that is paid. A way on offer has the server's name. */
  name: string
  icon: IconName
  color: string
  /** How the till takes it: the cashier scans the payer's code, shows a code, or has the money in hand. */
  atTill?: 'scan' | 'show' | 'hand'
}

const WECHAT = { icon: 'wechat-pay', color: '#09BB07' } as const
const ALIPAY = { icon: 'alipay', color: '#1A92ED' } as const
const MONEY = { icon: 'money-fill', color: '#FF8A1F' } as const

export const CHANNELS: Record<Channel, ChannelLook> = {
  wxpay: { name: '微信支付', ...WECHAT },
  alipay: { name: '支付宝支付', ...ALIPAY },
  alipayH5: { name: '支付宝支付', ...ALIPAY },
  zhongjin: { name: '银行卡支付', icon: 'bank-card-fill', color: '#FCBE2D' },
  zjScanWxPay: { name: '微信支付', ...WECHAT, atTill: 'show' },
  ZjScanAliPay: { name: '支付宝支付', ...ALIPAY, atTill: 'show' },
  zjReverseScanWxPay: { name: '扫码支付', icon: 'scan', color: '#1A92ED', atTill: 'scan' },
  balance: { name: '余额支付', ...MONEY },
  shopBalance: { name: '店铺余额支付', ...MONEY },
  storeCard: { name: '储值卡', ...MONEY },
  offline: { name: '线下支付', ...MONEY, atTill: 'hand' },
  offlineRebate: { name: '返利支付', ...MONEY },
}

export const isChannel = (text = ''): text is Channel => Object.hasOwn(CHANNELS, text)
