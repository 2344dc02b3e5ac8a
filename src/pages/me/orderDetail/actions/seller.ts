/*
 * Lets a seller or a superior confirm, write off, discount, pass on or ship an order. The first
 * three ask a question, post through `answerOf` with the desk's reload at hand, and report success
 * through `succeed`. Passing on and shipping from the cloud post nothing themselves: they lead to
 * other pages, the latter with its checkout lines left in the store.
 */
import { CHECKOUT_PAGE, NO_ORDER_PERMISSION } from '@/areas/cart/settlement'
import { piecesToShip } from '@/areas/order/rules'
import { POST, POST_JSON_UNMASKED } from '@/common/ajax/options'
import { answerOf } from '@/common/ajax/unanswered'
import type { CheckoutLine } from '@/common/api/cart'
import type { OrderRecord } from '@/common/api/order'
import { pageAddress } from '@/common/method'
import { policyHeader } from '@/common/policyHeader'
import { useApp } from '@/common/services'
import { isPermitted } from '@/common/store/rights'
import { useAction } from '@/components/action/action'
import { useGoOn } from '@/components/action/goOn'
import { copyText } from '@/components/text/copyText'
import { platform } from '@/platform'
import { type OrderView, showPolicy } from '../view'
import { type Desk, succeed } from './desk'

const confirmQuestion = ({ order_type, orderer }: OrderRecord) =>
  order_type === 'reserve'
    ? `确认后，将给成员 ${orderer?.shop_name ?? ''}(${orderer?.phone ?? ''})移仓，是否确定确认订单？`
    : '确认后下级将不可取消订单，是否确定确认订单？'

/** The order's goods as a checkout ships them from the cloud stock. */
const toReshipLines = ({ order, orderId }: OrderView): CheckoutLine[] =>
  (order.items ?? []).filter(piecesToShip).map((line) => {
    // `num` comes from `piecesToShip`, which may differ from the line's own number; lines for
    // which it gives 0 are filtered out before. The remark is kept only when both are equal: with
    // 3 pieces to ship out of 5, it would still describe 5.
    const { goods_id, goods_name, shop_id, price = 0, spec_name, spec_id, img } = line
    return {
      goods_id,
      goods_name,
      shop_id,
      num: piecesToShip(line),
      // Chosen packaging counts the pieces.
      remark: piecesToShip(line) === line.num ? line.remark : undefined,
      spec: { price, spec_name, spec_id, _img: img?.pic_thumb },
      _specilObj: {
        sourceOrderId: orderId,
        policy_id: order.policy_id || undefined,
        address: order.address ?? undefined,
      },
    }
  })

/** What a seller or a superior does to an order. */
export function useSellerActions(desk: Desk) {
  const services = useApp()
  const { store, $ajax, goPage } = services
  const goOn = useGoOn()

  const confirm = useAction(async ({ ask }, view: OrderView) => {
    const { order, orderId } = view
    await ask(desk.confirm({ content: confirmQuestion(order) }))
    // `policyHeader` gets the order's policy id only in a context where `showPolicy` holds, and
    // false otherwise.
    const header = policyHeader(showPolicy(view) && order.policy_id)
    const { data: short } = await answerOf(
      $ajax('/api/reserve/confirm', { order_id: orderId }, { ...POST, header }),
      desk.load.reload,
    )
    // The answer may list goods that are short. An empty or absent list means success. Otherwise
    // its entries are shown one to a line and copied once the dialog is confirmed, and `succeed`
    // isn't called.
    if (!short?.length) return succeed(desk, order.order_type === 'reserve' ? '已成功移仓' : '操作成功')
    const content = short.join('\n')
    await ask(
      desk.confirm({ title: '以下商品库存不充足哦：', content, confirmText: '复制并关闭', cancelText: '' }),
    )
    await copyText(content)
  })

  const writeOff = useAction(async ({ ask }, { order, orderId }: OrderView) => {
    const code = await ask(desk.askCode())
    const body = { orderId, orderNo: order.order_no ?? '', code }
    await answerOf($ajax('/api/order/writeOff', body, POST_JSON_UNMASKED), desk.load.reload)
    await succeed(desk, '已核销', 'success')
  })

  /** Another phone of the seller's may have changed it. */
  async function loadTotal() {
    await desk.load.reload()
    const { failure, data } = desk.load
    if (!failure) return data?.amt_after_discount
    platform.feedback.toast(failure.msg)
    // Rejects without a reason, as the failure has just been shown; the caller stops here.
    return Promise.reject()
  }

  const discount = useAction(async ({ ask, mask }, { orderId }: OrderView) => {
    // It travels as a difference, so the total that it is taken from must be the server's.
    await loadTotal()
    const discount = await ask(desk.askDiscount())
    mask()
    // Remembered before the next load replaces it. If this is 10000 and the server now answers
    // 9000, nothing is posted and the discount has to be entered again.
    const total = desk.load.data?.amt_after_discount
    if ((await loadTotal()) !== total) return platform.feedback.toast('订单总额已变化，请重新输入')
    await answerOf($ajax('/api/order/discount', { orderId, discount }, POST_JSON_UNMASKED), desk.load.reload)
    await succeed(desk, '已修改', 'success')
  })

  const transfer = useAction(async ({ ask }, { orderId: id }: OrderView) => {
    // Without the right, the action ends in a notice with a single button.
    if (await isPermitted(services, 'order')) goOn(pageAddress('/pages_third/me/transfer_order', { id }))
    else await ask(desk.confirm({ content: NO_ORDER_PERMISSION, confirmText: '知道了', cancelText: '' }))
  })

  const shipFromCloud = useAction((_, view: OrderView) => {
    // Both store writes come before `goPage`, so the checkout opens on these lines with no share
    // code left over.
    store.shareCode = null
    store.setNowList(toReshipLines(view))
    goPage(CHECKOUT_PAGE)
  })

  return { confirm, writeOff, discount, transfer, shipFromCloud }
}
