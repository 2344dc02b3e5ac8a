import { platform } from '@/platform'
import type { PaymentResult } from '@/platform/payment'
import { pageAddress } from './method'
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

/** WeChat and the code scanner. What only exists inside WeChat's own browser does nothing here or refuses. */
export function createWechat(services: Services): Wechat {
  async function refuse(): Promise<never> {
    platform.feedback.toast('为了你的账户安全，请在微信上登录')
    return Promise.reject()
  }

  return {
    scanQRCode({ success, fail }) {
      platform.scanner.scan().then(success, fail ?? (() => {}))
    },

    pay(record) {
      // The phone's WeChat reads the record under these names.
      Object.assign(record, { partnerid: record.mch_id, noncestr: record.nonce_str, sign: record.paysign })
      return platform.payment.pay({
        provider: 'wxpay',
        orderInfo: JSON.stringify(record),
        timeStamp: record.timestamp,
        nonceStr: record.nonce_str,
        package: record.package,
        signType: record.signtype,
        paySign: record.paysign,
      })
    },

    async payMiniPro(record) {
      try {
        const phoneServices = await platform.sharing.services()
        phoneServices
          .find(({ id }) => id === 'weixin')
          ?.launchMiniProgram({
            id: services.store.shareId,
            path: pageAddress('/pages/cart/apppay', { obj: JSON.stringify(record) }),
            type: services.CONFIG.isOnline ? 0 : 2,
            webUrl: services.CONFIG.shareWebUrl,
          })
      } catch (error) {
        services.METHOD.log(`获取分享服务列表失败：${error instanceof Error ? error.message : error}`)
      }
    },

    share() {},
    initJssdk: refuse,
    invoke: refuse,
  }
}
