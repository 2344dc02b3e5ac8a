import { getSum } from '@/common/filters/money'
import { usedUpNotice } from '@/common/market'
import { useApp } from '@/common/services'
import { useTimer } from '@/components/time/timers'
import { platform } from '@/platform'
import { removePresent } from './cloudStock'
import { rowsAmount } from './lines'
import type { Order } from './order'
import { renewRowPrices } from './rowPrices'
import { type CheckoutSummary, splitNotice } from './summary'

const JOIN_LIMIT_MS = 1500
const CLOUD_NOTICE_MS = 4000
const PREVIEW_AFTER_MS = 1000

/** To another price the buyer agrees by another tap. */
export const tellTotal = ({ result }: Order) =>
  platform.feedback.toast(`订单金额已变为¥${getSum(result.total)}，请确认后再提交`)

interface NoticeHost {
  /** Resolves when the buyer has read it. */
  tellSplit(text: string): Promise<void> | undefined
  previewAgain(): void
  /** When no preview is under way. */
  atRest(): Promise<unknown>
}

/** What the buyer hears after a preview, one thing at a time: a split, used-up promotions, lost presents. */
export function useNotices(order: Order, { tellSplit, previewAgain, atRest }: NoticeHost) {
  const services = useApp()
  const { store } = services
  const { toast } = platform.feedback
  const reading = useTimer()
  const followUp = useTimer()
  let hasToastRebate = false

  function reconcile() {
    const outcome =
      order.purchase.cartType === 'purchase' && removePresent(store.nowList, order.result.cloud_deduction)
    if (!outcome) return
    if (!hasToastRebate) toast(outcome.message, { duration: CLOUD_NOTICE_MS })
    hasToastRebate ||= outcome.losesMoney
    store.setNowList(outcome.lines)
    if (outcome.losesPresents) followUp.start(previewAgain, PREVIEW_AFTER_MS)
  }

  /** An offer may have ended, or begun, since the lines were chosen. */
  async function followPrices(before: CheckoutSummary) {
    const { goods_amount } = order.result
    if (goods_amount === before.goods_amount || goods_amount === rowsAmount(store.nowList)) return
    if (!(await renewRowPrices(services, store.nowList))) return
    await atRest()
    tellTotal(order)
  }

  return async function tell(before: CheckoutSummary) {
    followPrices(before)
    const split = splitNotice(order.result, before)
    if (split) await tellSplit(split)
    const usedUp = usedUpNotice(store.nowList.map(({ _common_market }) => _common_market))
    if (!usedUp) return reconcile()
    toast(usedUp, { duration: JOIN_LIMIT_MS })
    reading.start(reconcile, JOIN_LIMIT_MS)
  }
}
