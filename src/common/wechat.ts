import { platform } from '@/platform'
import type { ShareInfo } from '@/platform/pages'
import type { PaymentResult } from '@/platform/payment'
import type { MiniProgramLaunch } from '@/platform/sharing'
import type { WxpayRecord } from './api/pay'
import { pageAddress } from './method'
import type { Services } from './services'

export interface Wechat {
  scanQRCode(options: {
    success?: (text: string) => void
    fail?: (error: unknown) => void
    barCode?: boolean
  }): void
  pay(record: WxpayRecord): Promise<PaymentResult>
  payMiniPro(record: object): void
  share(info: { title?: string; desc?: string; imgUrl?: string; imageUrl?: string; path?: string }): void
  /** Sends a card that opens a page of the mini program to a chat. */
  shareCard(info: ShareInfo): Promise<void>
  /** Gets the enterprise-chat client ready ahead of the first `invoke`, which then is quick. Tells of no failure. */
  initJssdk(): Promise<unknown>
  /** Calls an interface of the enterprise-chat client. */
  invoke(command: string, args?: object): Promise<unknown>
}

/** Asks the picture host for a picture of the size of a card. */
const CARD_PICTURE = '?x-oss-process=image/resize,w_400,h_400/quality,q_50'

/** WeChat and the code scanner. What only exists inside WeChat's own browser does nothing here or refuses. */
export function createWechat(services: Services): Wechat {
  async function refuse(): Promise<never> {
    platform.feedback.toast('为了你的账户安全，请在微信上登录')
    return Promise.reject()
  }

  const miniProgram = (path: string): MiniProgramLaunch => ({
    id: services.store.shareId,
    path,
    type: services.CONFIG.isOnline ? 0 : 2,
    webUrl: services.CONFIG.shareWebUrl,
  })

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
          ?.launchMiniProgram(miniProgram(pageAddress('/pages/cart/apppay', { obj: JSON.stringify(record) })))
      } catch (error) {
        services.METHOD.log(`获取分享服务列表失败：${error instanceof Error ? error.message : error}`)
      }
    },

    share() {},

    async shareCard({ title = '', imageUrl = '', path = '' }) {
      const card = { title, imageUrl: imageUrl && imageUrl.replace(/\?.*$/, '') + CARD_PICTURE }
      try {
        await platform.sharing.share({
          scene: 'session',
          type: 'miniProgram',
          ...card,
          miniProgram: { ...miniProgram(path), ...card },
        })
      } catch (error) {
        services.METHOD.log(`分享未完成：${error instanceof Error ? error.message : error}`)
      }
    },

    initJssdk: async () =>
      services.CONFIG.isWeChat ? (await import('./chatBridge')).connect(services, true) : refuse(),
    invoke: async (command, args) =>
      services.CONFIG.isWeChat ? (await import('./chatBridge')).invoke(services, command, args) : refuse(),
  }
}
