import { computed, reactive, ref } from 'vue'
import { areBound } from '@/areas/code/bound'
import { type CodeEntry, entriesOf, scannedTotal } from '@/areas/code/entries'
import { dropCodes, holdCodes, settleHeldCodes } from '@/areas/code/heldCodes'
import { useOrderCodes } from '@/areas/code/orderCodes'
import { hasLeft, hasLeftBy, isCancelled, type Transport } from '@/areas/code/waybill'
import { piecesToShip } from '@/areas/order/rules'
import { POST, POST_JSON, POST_JSON_UNMASKED } from '@/common/ajax/options'
import { isRefusal } from '@/common/ajax/refused'
import type { Failure } from '@/common/api'
import type { CodeLogisticsRequest } from '@/common/api/code/shipping'
import type { OrderLine, OrderRecord } from '@/common/api/order'
import { useApp } from '@/common/services'
import { isLoginMissing } from '@/common/store/login'
import { useAction } from '@/components/action/action'
import { usePostOnce } from '@/components/action/postOnce'
import { useUnsavedCodes } from '@/components/action/unsaved'
import type VModal from '@/components/dialog/vModal.vue'
import { useKept } from '@/components/page/kept'
import { useLoad } from '@/components/page/load'
import type { Placed } from '@/components/page/placed'
import { platform } from '@/platform'
import { transportOf, type WaybillForm, waybillMistake } from './waybillForm'

const REBINDING = '该订单已绑定防伪码，重新扫码将先解除绑定，是否继续？'

/** What is to be done, or why nothing is. */
type Stage = 'scan' | 'waybill' | 'shipped' | 'cancelled'

/**
 * What this visit has sent, as far as it knows. "waybill": it may have arrived. "parcel": it has, and the codes are
 * to be bound. "codes": the phone goes on binding them, also when the page is left.
 */
type Sent = 'nothing' | 'waybill' | 'parcel' | 'codes'

/** The codes under their own specs, the lowest spec first. */
function codesBySpec(entries: CodeEntry[]): CodeLogisticsRequest['compatible'] {
  return [...new Set(entries.map(({ specId }) => String(specId)))]
    .sort((one, other) => Number(one) - Number(other))
    .map((specId) => ({
      specId,
      codeId: entries.filter((entry) => String(entry.specId) === specId).map(({ codeId }) => codeId),
    }))
}

/** An order that leaves the seller's own stock: its codes are scanned, its waybill is sent, and they are bound to it. */
export function useShipment(modal: Placed<typeof VModal>) {
  const services = useApp()
  const { store, METHOD, $ajax } = services
  const { toast } = platform.feedback

  let orderId = ''
  const stage = ref<Stage>('scan')
  const sent = ref<Sent>('nothing')
  const form = reactive<WaybillForm>({ isSelfDelivery: false, number: '' })
  Object.assign(form, useKept('waybill', () => form).held)

  const { lines, scan, start, remove, settled } = useOrderCodes<OrderLine>((codeValue, lines, held) =>
    $ajax(
      '/api/securityCode/scan',
      {
        codeValue,
        logisticsType: 'sell',
        orderId,
        orderType: order.data?.order_type,
        orderGoods: lines.map((line) => ({
          goodsId: line.goods_id,
          specId: line.spec_id,
          totalGoodsNum: piecesToShip(line),
          scanAccumulatedGoodsNum: scannedTotal(line),
        })),
        scannedSnList: held.map(({ sn }) => sn),
      },
      POST_JSON_UNMASKED,
    ).promise(),
  )

  const askOrder = () => $ajax('/api/order/detail', { order_id: orderId }, { loading: true })

  const order = useLoad(
    async ({ query, wait }) => {
      orderId = METHOD.decode(query.id ?? '')
      await wait(settleHeldCodes(services, orderId))
      return (await wait(askOrder())).data
    },
    { pull: false, done: (data) => data && open(data) },
  )

  /** All that can be left is to bind its codes. */
  const isOnItsWay = computed(
    () => sent.value === 'parcel' || sent.value === 'codes' || (!!order.data && hasLeft(order.data)),
  )

  useUnsavedCodes(() => {
    if (stage.value === 'shipped' || stage.value === 'cancelled' || sent.value === 'codes') return false
    // A parcel that has just left without its codes still needs them.
    return (sent.value === 'nothing' ? entriesOf(lines.value) : lines.value).length > 0
  })

  function open(data: OrderRecord) {
    const coded = (data.items ?? []).filter(
      (line) => Number(line.delivery_need_scan) === 1 && piecesToShip(line),
    )
    if (hasLeft(data)) {
      const { no: number = '', name = '' } = data.logistics ?? {}
      Object.assign(form, { isSelfDelivery: !number, number, courier: { name, code: '' } })
    }
    scanAnew(coded)
    if (isCancelled(data)) stage.value = 'cancelled'
    else if (hasLeft(data) && (!coded.length || Number(data.is_binded) === 1)) stage.value = 'shipped'
  }

  function scanAnew(given: OrderLine[]) {
    start(given)
    stage.value = given.length ? 'scan' : 'waybill'
    if (sent.value === 'codes') sent.value = 'parcel'
  }

  /** What was bound without an answer is freed first, and what still waits to be bound is forgotten. */
  const rescan = useAction(async ({ ask }) => {
    if (sent.value !== 'nothing') {
      const { data } = await askOrder().promise()
      if (Number(data?.is_binded) === 1) {
        await ask(modal.value?.show({ content: REBINDING, cancelText: '取消', confirmText: '重新扫码' }))
        await $ajax('/api/antifake/unbindlogistics', { orderId }, POST_JSON).promise()
      }
    }
    dropCodes(orderId)
    scanAnew(lines.value)
  })

  const postOnce = usePostOnce<Transport, OrderRecord>({ list: askOrder, isIt: hasLeftBy, isKept: true })

  async function sendWaybill(transport: Transport, codes: CodeEntry[], binding: CodeLogisticsRequest) {
    const waybill = {
      order_id: orderId,
      codeIds: codes.map(({ codeId }) => codeId),
      sellerUserId: store.userInfo?.info?.user_id,
      scan: lines.value.length ? 1 : 0,
    } as const
    try {
      await postOnce(transport, (asSent) => {
        // The phone may end the app before they are bound.
        if (codes.length) holdCodes(binding, asSent)
        sent.value = 'waybill'
        return $ajax('/api/order/waybill/input', { ...waybill, ...asSent }, POST)
      })
    } catch (failure) {
      if (isRefusal(services, failure as Failure)) {
        dropCodes(orderId)
        await followOthers()
      }
      throw failure
    }
    sent.value = 'parcel'
  }

  /** Somebody else may have shipped or cancelled it. Otherwise the codes stay. */
  async function followOthers() {
    const { data } = await askOrder().promise()
    if (data && (hasLeft(data) || data.order_state !== order.data?.order_state)) await order.reload()
  }

  /** Whether the books hold these codes, though no success has come. Undefined: this user isn't told. */
  async function areBooked(codes: CodeEntry[]) {
    const answer = await askOrder()
      .promise()
      .catch(() => undefined)
    return Number(answer?.data?.is_binded) === 1 && areBound(services, codes, answer?.data?.order_no)
  }

  async function bindCodes(codes: CodeEntry[], binding: CodeLogisticsRequest) {
    holdCodes(binding)
    sent.value = 'codes'
    const request = $ajax('/api/securityCode/dstribution/logistics', binding, POST_JSON)
    request.mute()
    try {
      await request.promise()
    } catch (reason) {
      const failure = reason as Failure
      if (isRefusal(services, failure)) sent.value = 'parcel'
      const areOwn = await areBooked(codes)
      // That the order lacks no codes is sure by now.
      if (areOwn === undefined) stage.value = 'shipped'
      else if (!areOwn && !isLoginMissing(services, failure)) toast(failure.msg)
      if (!areOwn) throw failure
    }
    dropCodes(orderId)
  }

  const ship = useAction(async ({ ask, mask, leave }) => {
    const mistake = !isOnItsWay.value && waybillMistake(form)
    if (mistake) return toast(mistake)
    const transport = transportOf(form)
    await settled()
    const codes = entriesOf(lines.value)
    const binding: CodeLogisticsRequest = {
      orderId,
      isTransfer: order.data?.has_transferred ? 1 : 0,
      compatible: codesBySpec(codes),
    }
    if (!isOnItsWay.value) {
      await ask(modal.value?.show({ content: '确定发货?', cancelText: '取消', confirmText: '发货' }))
      mask()
      await sendWaybill(transport, codes, binding)
    }
    if (codes.length) await bindCodes(codes, binding)
    toast('发货成功', { icon: 'success' })
    leave()
  })

  return { order, stage, isOnItsWay, form, lines, scan, remove, rescan, ship }
}
