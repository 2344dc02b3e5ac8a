/*
 * Holds what a buyer can do to an order: cancel it, confirm its receipt, offer it for resale or
 * have it sent after all. An action asks first, then sends its request, and ends with `succeed`,
 * which shows a message and loads the order again. Cancelling is the long one, because a payment
 * may be under way and other orders may be cancelled along with this one.
 */
import { freeCodes } from '@/areas/code/heldCodes'
import { isOwing } from '@/areas/order/rules'
import { isOffline } from '@/areas/pay/ways'
import { POST, POST_JSON } from '@/common/ajax/options'
import { answerOf } from '@/common/ajax/unanswered'
import type { OrderRecord } from '@/common/api/order'
import type { CancelTips } from '@/common/api/order/detail'
import { orderSubject, STILL_OPEN } from '@/common/payments'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { askAsShown } from '@/components/action/lookAgain'
import type { ModalOptions } from '@/components/dialog/vModal.vue'
import { platform } from '@/platform'
import { type OrderView, roleOf, showPolicy } from '../view'
import { type Desk, succeed } from './desk'

/**
 * The first reason that applies is the one told: orders tied by a promotion go before those split
 * from the same purchase, and the plain question is left for the rest.
 */
function cancelQuestion({ un_support_and_logistics }: OrderRecord, tips?: CancelTips | null) {
  if (tips?.hasRelatedOrder) return '因参与营销活动，取消该订单将一并取消营销关联其他订单，是否确认取消订单？'
  if (un_support_and_logistics)
    return '因邮费计算问题，取消该订单会一并取消拆单前其余商品的订单，是否需要取消订单？'
  return '是否确定取消该订单？'
}

/**
 * Goods that go into a shop's stock get their own question, whatever else holds. Otherwise a
 * configured tip replaces the usual text, including the notice that some goods are in after-sales
 * service.
 */
function receiptQuestion({ order: { in_stock_shop_name: shop, items }, mine }: OrderView): ModalOptions {
  if (shop) return { content: `确认收货后，商品会入库到${shop}中，是否收货？`, confirmText: '收货' }
  const usual = items?.some(({ service_id }) => service_id)
    ? '该订单有售后中的商品，是否确认收货？'
    : '是否确定已收到该订单的商品？'
  return { content: mine.order?.comfirmOrderTip || usual, confirmText: '已收货' }
}

const RESALE_TERMS = [
  '1、提交后商品将在活动结束后自动上架',
  '2、成功转售后款项将自动退回"我的钱包"',
  ' 3、有效期内未售出系统将自动安排发货',
].join('\n')

/** What a buyer does to an order. The other roles cancel in the same way. */
export function useBuyerActions(desk: Desk) {
  const services = useApp()
  const { $ajax, payments, warehouse } = services

  const mayPay = (view: OrderView) =>
    roleOf(view) === 'buyer' && view.order.order_state === 1 && isOwing(view.order) && !isOffline(view.order)

  /** Whoever cancels what they take for unpaid may have paid it. */
  async function isSurelyUnpaid({ orderId }: OrderView) {
    // Just 'unpaid' lets the cancelling go on. In the other states the user is told why it stops,
    // and for a paid or closed order the page is loaded again.
    const state = await payments.withdraw(orderId)
    if (state === 'paid') await succeed(desk, '订单已支付，请查看后再操作')
    if (state === 'closed') await succeed(desk, '订单已关闭')
    // What is still open is held, unless nobody has answered.
    if (state === 'open')
      platform.feedback.toast(payments.find(orderSubject(orderId)) ? STILL_OPEN : '网络异常')
    return state === 'unpaid'
  }

  /** Others may have paid, confirmed or claimed it. */
  function standing() {
    // The values that matter are put in plain lists, so that two looks at the order can be
    // compared. Before anything has loaded, the result is one pair of undefined values.
    const { order_state, pay_state, items } = desk.load.data ?? {}
    return [[order_state, pay_state], ...(items ?? []).map(({ id, service_id }) => [id, service_id])]
  }

  // The steps go from refusals to questions to requests. Nothing checks the result of `ask`, so
  // the code after it relies on a refusal ending the action there.
  const cancel = useAction(async (steps, view: OrderView) => {
    const { ask } = steps
    const { order, orderId } = view
    if (order.cancel?.status === 'show')
      return ask(desk.confirm({ content: order.cancel.popup_tips, confirmText: '知道了', cancelText: '' }))
    // Without the tips, another order might be cancelled unasked.
    const { data: tips } = await $ajax('/api/order/cancel_tips', { orderId }, { loading: true }).promise()
    if (tips?.hasRelatedDeliveredOrder)
      return ask(
        desk.confirm({ content: '参与营销活动关联的其他订单已发货，该订单暂不支持取消哦', cancelText: '' }),
      )
    // The policy is settled before the question, so the user isn't asked to confirm something that
    // then lacks it.
    const pool = await warehouse.requirePolicy({ tells: true })
    const question = desk.confirm({ content: cancelQuestion(order, tips) })
    // Someone who can't pay this order gets a question tied to `standing`. A buyer who can pay is
    // asked first, and just then is the payment withdrawn, so a refused question leaves the
    // payment alone.
    if (!mayPay(view)) await askAsShown(steps, question, desk.load, standing)
    else {
      await ask(question)
      if (!(await isSurelyUnpaid(view))) return
    }

    // The policy of the order itself goes before that of the pool. Without a pool the result is
    // falsy even if the order names a policy, and the ordinary request is sent.
    const policyId = pool && (order.policy_id || pool.policyId)
    const body = { order_id: orderId, ...(order.un_support_and_logistics ? { sure: 1 as const } : {}) }
    const request = policyId
      ? $ajax('/api/policy/order/cancel', { ...body, policyId, orderId }, POST)
      : $ajax('/api/order/cancel', body, POST)
    const cancelling = answerOf(request, desk.load.reload)
    // The request is already made when `freeCodes` receives it, so the codes are handled along
    // with its outcome. `Number` accepts both 1 and "1".
    await (Number(order.is_binded) === 1 ? freeCodes(services, orderId, cancelling) : cancelling)
    await succeed(desk, '取消成功')
  })

  const receive = useAction(async ({ ask }, view: OrderView) => {
    const { order, orderId } = view
    await ask(desk.confirm(receiptQuestion(view)))
    // The two paths spell the order's id differently, `orderId` and `order_id`, so their bodies
    // can't be swapped.
    const request = showPolicy(view)
      ? $ajax('/api/policy/order/receive', { orderId, policyId: order.policy_id }, POST)
      : $ajax('/api/order/receive', { order_id: orderId }, POST)
    await answerOf(request, desk.load.reload)
    await succeed(desk, '确认成功')
  })

  const resell = useAction(async ({ ask }, { orderId }: OrderView) => {
    await ask(desk.confirm({ title: '确定转售商品？', content: RESALE_TERMS, pos: 'list' }))
    await answerOf($ajax('/api/order/resale', { orderId }, POST_JSON), desk.load.reload)
    await succeed(desk, '操作成功')
  })

  // The other choice beside `resell`: the goods are sent to the buyer instead of being put up for
  // sale.
  const keep = useAction(async ({ ask }, { orderId }: OrderView) => {
    await ask(desk.confirm({ title: '确定直接发货？', content: '提交后订单将安排发货～' }))
    await answerOf($ajax('/api/order/resale/deliver', { orderId }, POST_JSON), desk.load.reload)
    await succeed(desk, '操作成功')
  })

  return { cancel, receive, resell, keep }
}
