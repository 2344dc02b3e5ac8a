import type { PaymentResult } from '@/platform/payment'
import type { Services } from './services'

/** The payment record of the server; the fields that aren't named pass through. */
export interface WxpayRecord {
  mch_id: string
  nonce_str: string
  paysign: string
  timestamp: string
  package: string
  signtype: string
  [key: string]: unknown
}

export interface Wechat {
  scanQRCode(options: {
    success?: (text: string) => void
    fail?: (error: unknown) => void
    barCode?: boolean
  }): void
  pay(record: WxpayRecord): Promise<PaymentResult>
  payMiniPro(record: object): void
  share(info: { title?: string; desc?: string; imgUrl?: string; imageUrl?: string; path?: string }): void
  initJssdk(): Promise<never>
  invoke(command: string, args?: unknown): Promise<never>
}

export function createWechat(_services: Services): Wechat {
  return {} as Wechat
}
