import { type Ref, ref } from 'vue'
import { usePhoneWord } from '@/areas/pay/phoneWord'
import { type StockLine, toItems } from '@/areas/warehouse/lines'
import { purchaseStanding, useResumeRecord } from '@/areas/warehouse/resumeRecord'
import { POST_JSON } from '@/common/ajax/options'
import { isRefusal } from '@/common/ajax/refused'
import type { Failure, Id } from '@/common/api'
import type { StockPurchase } from '@/common/api/warehouse'
import type { Deferred } from '@/common/deferred'
import { pageAddress } from '@/common/method'
import { purchaseSubject } from '@/common/payments'
import { useApp } from '@/common/services'
import type { Steps } from '@/components/action/action'
import type { ModalOptions } from '@/components/dialog/vModal.vue'
import { platform } from '@/platform'
import { isLastPayment, nextText, splitText } from './purchase'

interface Desk {
  applyId?: Id
  /** The purchase that was begun; empty before, and once its payment was broken off. */
  transNo: Ref<string>
  lines: Ref<StockLine[]>
  /** Where the goods go; none: the user has yet to say so. */
  delivery(): Promise<{ addr_id?: Id; remark?: string } | undefined>
  ask(options: ModalOptions): Deferred<void, unknown> | undefined
}

/** The life of a first purchase, which WeChat takes in one payment or in several. */
export function useFirstPurchase({ applyId, transNo, lines, delivery, ask }: Desk) {
  const services = useApp()
  const { $ajax, store, warehouse, payments, wechat, $showLoading, $hideLoading } = services
  const { toast } = platform.feedback
  const records = useResumeRecord()
  const hearPhone = usePhoneWord()
  /** The server has yet to hear of the last payment. */
  const isConfirming = ref(false)
  let isLastTaken = false

  const askServer = () => {
    const manner = { type: 'post', loading: !isConfirming.value, noAlert: isConfirming.value } as const
    return $ajax('/api/agent/stock/pay', { payment: 'wxpay', transNo: transNo.value }, manner).promise()
  }

  function finish({ leave }: Steps) {
    records.finish({ transNo: transNo.value, apply_id: applyId })
    leave({ to: pageAddress('/pages_sub/warehouse/success', { t: warehouse.agent ? 4 : 3, id: applyId }) })
  }

  /** A purchase that the server has given up would else hold the user on this page for good. */
  async function offerToDrop(steps: Steps) {
    // The toast that tells why would cover the number.
    await steps.pause(2000)
    const content = `这笔进货（交易号 ${transNo.value}）无法继续支付。如已付款，请记下交易号，点“保留”后联系客服；如未付款，可放弃后重新进货。`
    await steps.ask(ask({ content, confirmText: '放弃', cancelText: '保留' }))
    records.drop(transNo.value)
    steps.leave()
  }

  /** Broken off, or paid all the same? Rejects without a word when nothing has been taken. */
  async function settleBreak(time: number, { totalPayTime }: StockPurchase, isCertain: boolean) {
    const { data } = await askServer()
    if (!data || purchaseStanding(data, time - 1) !== 'offered' || (data.currPayTime ?? 1) > time) return
    if (isCertain && time === 1) records.drop(transNo.value)
    if (isCertain && (totalPayTime ?? 1) === 1) transNo.value = ''
    return Promise.reject()
  }

  async function payPart(purchase: StockPurchase) {
    const { wxpay, currPayTime } = purchase
    if (!wxpay) return
    const time = currPayTime ?? 1
    if (purchase.transNo && purchase.transNo !== transNo.value) {
      records.drop(transNo.value)
      transNo.value = purchase.transNo
    }
    const record = { shiftGoods: lines.value, transNo: transNo.value, apply_id: applyId }
    // Before WeChat opens: the phone may end the app meanwhile.
    records.keep({ ...record, taken: time - 1 })
    const layer = $showLoading({ mask: false })
    const word = await hearPhone(wechat.pay(wxpay)).finally(() => $hideLoading(layer))
    if (word !== 'paid') return settleBreak(time, purchase, word === 'cancelled')
    records.keep({ ...record, taken: time })
    isLastTaken = isLastPayment(purchase)
    // Whoever goes back to choose begins anew.
    warehouse.setGoods(null)
  }

  async function goOn(steps: Steps): Promise<unknown> {
    const { data } = await askServer().catch(async (failure: Failure) => {
      if (isRefusal(services, failure)) await (isLastTaken ? finish(steps) : offerToDrop(steps))
      return Promise.reject()
    })
    if (!data) {
      toast('获取支付参数失败')
      return offerToDrop(steps)
    }
    const standing = purchaseStanding(data, records.find(transNo.value)?.taken)
    isConfirming.value = standing === 'confirming'
    if (standing === 'paid') return finish(steps)
    if (standing === 'confirming') return
    await steps.ask(ask({ content: nextText(data), confirmText: '确定' }))
    await payPart(data)
    return goOn(steps)
  }

  async function create(steps: Steps) {
    const goesTo = await steps.ask(delivery(), { busy: true })
    if (!goesTo) return
    const body = {
      ...goesTo,
      goods: toItems(lines.value),
      receiver_shop_id: warehouse.agent?.shop_id,
      apply_id: applyId,
    }
    const { data } = await $ajax('/api/agent/stock/create', body, POST_JSON).promise()
    if (!data?.wxpay) return toast('创建订单失败')
    if ((data.totalPayTime ?? 1) > 1)
      await steps.ask(ask({ content: splitText(data), confirmText: '确定', cancelText: '取消' }))
    await payPart(data)
    return goOn(steps)
  }

  return {
    isConfirming,
    /** Creates the purchase, or goes on with the one that was begun for the application. */
    async submit(steps: Steps) {
      // The resume records lie under the user's id.
      await store.getProfile()
      const record = transNo.value
        ? records.find(transNo.value)
        : applyId && (await records.unfinished(applyId))
      if (record) {
        transNo.value = record.transNo
        lines.value = record.shiftGoods
      }
      // It may have turned out to be paid.
      if (!transNo.value && payments.find(purchaseSubject(applyId))) return finish(steps)
      await (transNo.value ? goOn(steps) : create(steps))
    },
  }
}
