import type { Id } from '@/common/api'
import type { Deferred } from '@/common/deferred'
import { WITHDRAW_TYPE } from '@/common/fundsConstants'
import { piecesOf } from '@/common/market'
import { pageAddress } from '@/common/method'
import { sum } from '@/common/method/number'
import type { Services } from '@/common/services'
import type { ModalOptions } from '@/components/dialog/vModal.vue'
import { platform } from '@/platform'
import { isInWeChat } from '@/platform/device'
import type { PayableLine } from './types'

// Where paying sends the user away: to bind a card, to Alipay's page, to the mini program.

export const BIND_CARD_PAGE = '/pages_four/member/bind_card'

export const ASK_TO_BIND_CARD = { content: '请先绑定快捷支付银行卡', cancelText: '取消' }

export const bindQuickCardPage = (query: { ac?: number } = {}) =>
  pageAddress(BIND_CARD_PAGE, { t: WITHDRAW_TYPE.BANKCARD_COMPANY_AUDIT, ...query })

/** Stands on the page while the user pays elsewhere. */
export const askAfter = (place: string) => ({
  content: `即将跳转到${place}完成支付`,
  confirmText: '支付成功',
  cancelText: '遇到问题',
  hidesBeside: true,
})

/** "beside": the user has closed the question without an answer. */
export type AskHow = (options: ModalOptions) => Promise<'paid' | 'trouble' | 'beside'>

/** Has the user tell how a payment went that is made elsewhere. */
export const askHowBy =
  (modal: {
    readonly value: { show(options: ModalOptions): Deferred<void, true | undefined> } | null
  }): AskHow =>
  (options) =>
    new Promise((told) => {
      const asked = modal.value?.show(options)
      asked?.done(() => told('paid')).fail((isTrouble) => told(isTrouble ? 'trouble' : 'beside'))
    })

/** WeChat opens no page of Alipay's: there the user is handed the address on the relay page. */
export const needsRelay = ({ CONFIG }: Services) => CONFIG.platform === 'wx' || isInWeChat()

export const relayPage = (query: { url: string; orderId?: Id; n_split_order?: number; chargeId?: Id }) =>
  pageAddress('/pages_third/alipay', query)

export function openAlipayPage({ CONFIG, goPage, trust }: Services, url: string) {
  const { device } = platform
  const isIphoneApp = CONFIG.platform === 'app' && device.system().platform === 'ios'
  // Payment pages refuse to be shown in a frame, which is all that a browser has for them.
  if (isIphoneApp || !device.hasApp('alipay')) device.openUrl(url)
  else goPage(trust(url))
}

/** What the mini program shows of an order's lines. */
export const describeLines = (lines?: readonly PayableLine[] | null) => ({
  goods_name: lines?.[0]?.goods_name,
  num: sum(lines, piecesOf),
})
