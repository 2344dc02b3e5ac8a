import { getSum } from '@/common/filters/money'
import { usedUpNotice } from '@/common/market'
import { useApp } from '@/common/services'
import { useTimer } from '@/components/time/timers'
import { platform } from '@/platform'
import { removePresent } from './cloudStock'
import { rowsAmount, withGifts } from './lines'
import type { Order } from './order'
import { renewRowPrices } from './rowPrices'
import { type CheckoutSummary, splitNotice } from './summary'

const JOIN_LIMIT_MS = 1500
const CLOUD_NOTICE_MS = 4000
const PREVIEW_AFTER_MS = 1000

/**
 * To another price than `before`, the buyer agrees by another tap. Where it is the same, as without a gift that has
 * gone, or nothing is left to buy, the reason counts.
 */
export function tellChange({ lines, result }: Order, before?: number) {
  const isAboutGoods = result.total === before || lines.every(({ _disabled }) => _disabled)
  const gone = isAboutGoods ? withGifts(lines).find(({ _disabled }) => _disabled) : undefined
  platform.feedback.toast(
    gone
      ? `“${gone.goods_name}”${gone._disabled?.msg || '已不能购买'}`
      : `订单金额已变为¥${getSum(result.total)}，请确认后再提交`,
  )
}

interface NoticeHost {
  /** Resolves when the buyer has read it. */
  tellSplit(text: string): Promise<void> | undefined
  previewAgain(): void
  /** When no preview is under way. Tells whether the order has its price. */
  atRest(): Promise<boolean>
}

/** What the buyer hears after a preview, one thing at a time: a split, used-up promotions, lost presents. */
export function useNotices(order: Order, { tellSplit, previewAgain, atRest }: NoticeHost) {
  const services = useApp()
  const { toast } = platform.feedback
  const reading = useTimer()
  const followUp = useTimer()
  let hasToastRebate = false

  function reconcile() {
    const outcome =
      order.purchase.cartType === 'purchase' && removePresent(order.lines, order.result.cloud_deduction)
    if (!outcome) return
    if (!hasToastRebate) toast(outcome.message, { duration: CLOUD_NOTICE_MS })
    hasToastRebate ||= outcome.losesMoney
    order.lines = outcome.lines
    if (outcome.losesPresents) followUp.start(previewAgain, PREVIEW_AFTER_MS)
  }

  /** An offer may have ended, or begun, since the lines were chosen. */
  async function followPrices(before: CheckoutSummary) {
    const { goods_amount } = order.result
    if (goods_amount === before.goods_amount || goods_amount === rowsAmount(order.lines)) return
    if (!(await renewRowPrices(services, order.lines))) return
    if (await atRest()) tellChange(order)
  }

  return async function tell(before: CheckoutSummary) {
    followPrices(before)
    const split = splitNotice(order.result, before)
    if (split) await tellSplit(split)
    const usedUp = usedUpNotice(order.lines.map(({ _common_market }) => _common_market))
    if (!usedUp) return reconcile()
    toast(usedUp, { duration: JOIN_LIMIT_MS })
    reading.start(reconcile, JOIN_LIMIT_MS)
  }
}
