import { onScopeDispose, reactive } from 'vue'
import { POST_JSON } from '@/common/ajax/options'
import type { Id } from '@/common/api'
import type { OfflineMark } from '@/common/api/pos'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import type { Steps } from '@/components/action/action'
import { platform } from '@/platform'
import { closeBill, codesOf, type PosLine, readBill } from './bill'
import { clearHandOver, readHandOver, writeHandOver } from './sale'

const PAID = 3
const QUERY_PAUSE_MS = 1000
const MOST_QUERIES = 11

/** The ids of the bill's codes by spec, in rising order; none of a line that checkout has dropped. */
function codesToBind(bill: PosLine[], ordered: { spec_id?: Id }[]) {
  const codes = codesOf(bill).filter(({ specId }) => ordered.some(({ spec_id }) => isSameId(spec_id, specId)))
  return [...new Set(codes.map(({ specId }) => String(specId)))]
    .sort((a, b) => Number(a) - Number(b))
    .map((specId) => ({
      specId,
      codeId: codes.filter((code) => isSameId(code.specId, specId)).map(({ codeId }) => codeId),
    }))
}

/** A sale from its hand-over until its money has come, or hasn't. */
export function useCollecting() {
  const { $ajax } = useApp()
  const state = reactive({
    record: readHandOver(),
    orderId: '' as Id,
    /** The picture of the code that the customer scans. */
    payeeCode: '',
    /** The order is a credit sale of the past. */
    isSettlement: false,
    /** Checkout then lies below this page. */
    isCreatedHere: false,
    end: undefined as 'success' | 'failure' | undefined,
  })

  let isGone = false
  onScopeDispose(() => {
    isGone = true
    if (state.end) return
    if (state.payeeCode) cancelPayment()
    else if (state.orderId && !state.isSettlement) finishUnseen()
  })

  function cancelPayment() {
    $ajax('/api/order/pay/cancel', { order_id: state.orderId }, { type: 'post', noAlert: true })
  }

  function bindCodes(ordered: { spec_id?: Id }[]) {
    const compatible = codesToBind(readBill(), ordered)
    if (!compatible.length) return
    const { vip_user_id: buyerUserId = '', vip_user_name: buyerName = '' } = state.record?.obj ?? {}
    $ajax(
      '/api/securityCode/dstribution/logistics',
      { orderId: state.orderId, isTransfer: 0, compatible, logisticsType: 'pos', buyerUserId, buyerName },
      { ...POST_JSON, noAlert: true },
    )
  }

  function finish(end: typeof state.end) {
    clearHandOver()
    closeBill()
    Object.assign(state, { end, record: undefined })
  }

  /** The cashier has gone back, but the order stands. One that was made here is paid in hand. */
  function finishUnseen() {
    if (state.isCreatedHere) bindCodes(state.record?.obj.items ?? [])
    finish(undefined)
    platform.feedback.toast('订单已提交，请到订单中查看')
  }

  async function createOrder(mark?: OfflineMark) {
    const { record } = state
    const body = record?.obj
    if (!record || !body?.items) throw undefined
    const payment_detail = mark && body.payment_detail === 'offline' ? mark : body.payment_detail
    // A page that is reloaded before the answer must not find the sale and order it again.
    clearHandOver()
    const { data } = await $ajax('/api/order/create', { ...body, payment_detail }, POST_JSON)
      .fail(() => isGone || writeHandOver(record))
      .promise()
    Object.assign(state, { orderId: data?.order_id ?? '', isCreatedHere: true })
    return body.items
  }

  /** While the customer has a code to scan it asks without end; else behind a layer, and gives up. */
  async function followPayment({ mask, pause }: Steps) {
    if (!state.payeeCode) mask('支付查询中')
    for (let asked = 0; !isGone && (state.payeeCode || asked < MOST_QUERIES); asked++) {
      const answer = await $ajax('/api/order/detail', { order_id: state.orderId }, { noAlert: true })
        .promise()
        .catch(() => undefined)
      if (!isGone && answer?.data?.pay_state === PAID) {
        if (!state.isSettlement) bindCodes(state.record?.obj.items ?? answer.data.items ?? [])
        return finish('success')
      }
      await pause(QUERY_PAUSE_MS)
    }
    if (isGone) return
    finish('failure')
    cancelPayment()
  }

  async function sellOnCredit() {
    const ordered = await createOrder()
    if (isGone) return finishUnseen()
    bindCodes(ordered)
    finish('success')
  }

  async function takeOffline(steps: Steps, mark: OfflineMark) {
    const params = { order_id: state.orderId, payment: 'offline', payment_detail: mark, union_pay_params: [] }
    await (state.isSettlement ? $ajax('/api/order/pay/new', params, POST_JSON).promise() : createOrder(mark))
    if (isGone && state.isCreatedHere) return finishUnseen()
    clearHandOver()
    await followPayment(steps)
  }

  return { state, followPayment, sellOnCredit, takeOffline }
}
