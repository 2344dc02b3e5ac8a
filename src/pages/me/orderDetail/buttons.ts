/*
 * Decides which buttons the bottom bar of an order shows, in what order, and which of them fit in
 * one row. `barButtons` asks `roleOf` for the viewer's side, has that side's builder list
 * candidate rows with their conditions, drops the rows whose condition is falsy and puts the main
 * buttons last. `splitBar` then measures what remains when buttons are taken off the front, so the
 * main ones are the last to be pushed out. Nothing is changed here: a button only carries a link
 * or the name of an action.
 */
import { isPos, showShipRecord } from '@/areas/order/rules'
import { payText, reviewText, timeLeftText } from '@/areas/order/texts'
import type { Id } from '@/common/api'
import type { OrderRecord } from '@/common/api/order'
import { pageAddress } from '@/common/method'
import { sum } from '@/common/method/number'
import type { Link } from '@/common/navigator'
import type { ActionName } from './actions'
import {
  COURSE,
  creditPay,
  hasVirtualType,
  LIVE_TICKET,
  type OrderView,
  type Role,
  roleOf,
  tradeOf,
} from './view'

export interface BarView extends OrderView {
  /** Of the count-down that runs. */
  secondsLeft?: number
  isConfirming?: boolean
  /** The live that a ticket is for. */
  liveId?: Id
}

/** It opens a page, or sets an action off. */
export interface Button {
  text: string
  link?: Link
  action?: ActionName
  /** It moves the order on. */
  isMain?: boolean
  isDisabled?: boolean
}

/** A row of a bar: when it is shown, and the button. */
type Row = [isShown: unknown, button: Button]

/**
 * An unknown level matches no list, so then only the general switch hides the link. Level 2 with a
 * list of [2] hides it.
 */
const hideLink = ({ mine: { warehouse }, level }: OrderView) =>
  !!warehouse?.hideOrderLink || (level !== undefined && !!warehouse?.hideOrderLinkLevel?.includes(level))

/**
 * A `cancel` object decides alone; `cancelable` counts only without one. An order with
 * `cancelable: true` and a `cancel` status of 'hide' gets no button.
 */
const showCancel = ({ cancel, cancelable }: OrderRecord) => (cancel ? cancel.status !== 'hide' : !!cancelable)

/**
 * Any one of three signs will do, but an order of type 'transfer' fails whatever its logistics
 * say.
 */
const hasExpress = ({ order_type, logistics, logistics_type }: OrderRecord) =>
  order_type !== 'transfer' &&
  (logistics?.type === 'express' || logistics_type === 'offlineDelivery' || logistics_type === 'store')

function showRefund({ order, companyType }: OrderView) {
  const { order_state, order_type = '', crowd, pay_state = 0 } = order
  // State -1 counts only for a group, over_group or crowd order, while state 0 is enough by
  // itself. Either way `pay_state` must be above 3, so 3 shows nothing.
  const hasFailed = order_state === -1 && (['group', 'over_group', 'crowd'].includes(order_type) || !!crowd)
  return companyType !== 'dealer' && (order_state === 0 || hasFailed) && pay_state > 3
}

/**
 * All the conditions must hold. Logistics of type 'none' are let in beside those of `hasExpress`,
 * and one supported line is enough for the whole order, but a single course or live ticket among
 * the lines rules it out.
 */
const showAfter = (order: OrderRecord) =>
  !isPos(order) &&
  (hasExpress(order) || order.logistics?.type === 'none') &&
  !!order.has_after_sale &&
  !!order.items?.some(({ is_supported }) => is_supported) &&
  (order.order_state === 3 || order.order_state === 4) &&
  ![COURSE, LIVE_TICKET].some((type) => hasVirtualType(order, type))

/**
 * With `multiDelivery` on, `multiple_deliver_state` must be exactly 0: 1 or a missing value keeps
 * the button away. Without it that state isn't looked at.
 */
const showTake = ({ order, mine }: OrderView) =>
  hasExpress(order) &&
  order.order_state === 3 &&
  !order.relation &&
  (!mine.order?.multiDelivery || order.multiple_deliver_state === 0)

/**
 * A level that isn't known counts as 0 here and is checked against the list like any other.
 */
const showTransferBtn = ({ order, mine, level = 0 }: OrderView) =>
  order.order_state === 2 &&
  !order.is_binded &&
  !order.ban_transfer &&
  !mine.order?.hideTransferBtnLevel?.includes(level)

/**
 * `tradeOf` gives an object for virtual or picked-up goods even when it holds no code, so
 * `virtual: {}` already leads to the page with `type=refund`. Other orders go to 'choose_apply'
 * with no type set.
 */
function afterSaleLink({ order, orderId: id }: OrderView) {
  const rest = { launchType: 'common', ot: order.order_type }
  return tradeOf(order)
    ? pageAddress('/pages_sub/order/order_apply', { id, type: 'refund', ...rest })
    : pageAddress('/pages_sub/order/choose_apply', { id, ...rest })
}

export const scanLink = (id: Id) => pageAddress('/pages_sub/fake/scan', { id })

/** The buttons that several roles have. */
function commonButtons(view: BarView) {
  const { orderId: id, isConfirming } = view
  // `satisfies` checks each entry as a Button yet keeps the keys, so `common.pay` is known to
  // exist. The builders supply the conditions.
  return {
    cancel: { text: '取消订单', action: 'cancel' },
    shipRecord: { text: '发货记录', link: pageAddress('/pages_sub/order/deliver_record', { id }) },
    transferRecord: { text: '转单记录', link: pageAddress('/pages_sub/order/order_transfer', { id }) },
    pay: { text: payText(view), action: 'pay', isMain: true, isDisabled: isConfirming },
    cloud: { text: '云仓发货', action: 'shipFromCloud', isMain: true },
    local: { text: '本地发货', link: scanLink(id), isMain: true },
  } satisfies Record<string, Button>
}

function buyerBar(view: BarView): Row[] {
  const { order, orderId: id, mine, companyType, liveId, secondsLeft } = view
  const { group, over_group, remark_state, resale_state = 0, pay_state = 0 } = order
  const common = commonButtons(view)
  const isDealer = companyType === 'dealer'
  // In resale state 1 the buyer may resell, and the group details make way for that; in state 2
  // the details are back. Shipping directly is offered in both, as long as a count-down is given.
  const isResalable = order.order_type === 'over_group' && order.order_state === 1
  const showResale = isResalable && resale_state === 1
  const review = pageAddress('/pages_sub/comment/writing', { order_id: id, remark_state })
  const team = (query: Record<string, Id | undefined>) => ({
    text: '拼团详情',
    link: pageAddress('/pages_third/me/group_detail', query),
  })
  // This order holds within the plain buttons and within the main ones. The pay row tests its own
  // text: an empty one from `payText` means no button.
  return [
    [liveId, { text: '返回直播间', link: pageAddress('/pages_sub/live/notice', { id: liveId }) }],
    [showRefund(view), { text: '退款进度', link: pageAddress('/pages_sub/order/refund', { id }) }],
    [isDealer && !hideLink(view), { text: `联系${mine.member?.masterName || '导师'}`, action: 'callShop' }],
    [showCancel(order), common.cancel],
    [showShipRecord(order, mine), common.shipRecord],
    [order.has_transferred, common.transferRecord],
    [
      mine.detail?.showComment && remark_state !== 2,
      { text: reviewText(order), link: { url: review, replace: true } },
    ],
    [!isDealer && order.order_type !== 'reserve' && !view.isDvBo, { text: '联系客服', action: 'askService' }],
    [showAfter(order), { text: '申请售后', link: afterSaleLink(view) }],
    [common.pay.text, common.pay],
    [group && pay_state >= 3, team({ group_id: group?.group_id, og_id: group?.og_id })],
    [
      over_group && pay_state >= 3 && !showResale,
      team({ market_id: over_group?.market_id, og_id: over_group?.og_id }),
    ],
    [showTake(view), { text: '确认收货', action: 'receive', isMain: true }],
    [showResale, { text: '我要转售', action: 'resell', isMain: true }],
    [
      isResalable && [1, 2].includes(resale_state) && secondsLeft !== undefined,
      { text: `直接发货${timeLeftText(secondsLeft ?? 0)}`, action: 'keep', isMain: true },
    ],
  ]
}

/**
 * `consignable` takes the two shipping rows away: such an order offers consignment or, once
 * consigned, a disabled label with neither link nor action. Writing off opens a page for card
 * orders and runs an action for others. The last two rows set off the same 'pay' action, and both
 * need `isPos`.
 */
function sellerBar(view: BarView): Row[] {
  const { order, orderId: id, mine } = view
  const { consignable, consigned, can_write_off, is_card_order } = order
  const common = commonButtons(view)
  const consignment = pageAddress('/pages_third/me/transfer_order', { id, type: 'consignment' })
  const verification = pageAddress('/pages_third/card/verification', { id })
  return [
    [order.show_order_discount, { text: '整单优惠', action: 'discount' }],
    [showCancel(order), common.cancel],
    [showShipRecord(order, mine), common.shipRecord],
    [consignable && !consigned, { text: '公司代发', link: consignment, isMain: true }],
    [consignable && consigned, { text: '已代发', isDisabled: true }],
    [!consignable && order.cw_deliverable, common.cloud],
    [!consignable && order.deliverable, common.local],
    [
      can_write_off && is_card_order,
      { text: '核销', link: { url: verification, replace: true }, isMain: true },
    ],
    [can_write_off && !is_card_order, { text: '核销出库', action: 'writeOff', isMain: true }],
    [order.can_confirm_delivery, { text: '确认配送', action: 'confirmDelivery', isMain: true }],
    [order.can_assign_courier, { text: '选择配送', action: 'assignCourier', isMain: true }],
    [order.can_confirm_delivered, { text: '确认送达', action: 'confirmDelivered', isMain: true }],
    [order.can_cancel_delivery, { text: '取消配送', action: 'cancelDelivery' }],
    [isPos(order) && common.pay.text, common.pay],
    [isPos(order) && creditPay(order), { text: '立即收款', action: 'pay', isMain: true }],
  ]
}

function superiorBar(view: BarView): Row[] {
  const { order, mine, whose } = view
  const { order_type = '', order_state, pay_state } = order
  const common = commonButtons(view)
  const isAgentOrder = ['reserve', 'purchase', 'transfer'].includes(order_type)
  // A purchase counts in any context, a transfer only outside the context 'transfer'. A 'reserve'
  // order can be confirmed, but is neither passed on nor shipped from this bar.
  const isOwnToShip = order_type === 'purchase' || (order_type === 'transfer' && whose !== 'transfer')
  return [
    [!hideLink(view), { text: '联系成员', action: 'callOrderer' }],
    [showCancel(order), common.cancel],
    [showShipRecord(order, mine), common.shipRecord],
    [order.has_transferred, common.transferRecord],
    [
      isAgentOrder && order_state === 1 && pay_state === 3 && whose !== 'transfer',
      { text: '确认订单', action: 'confirm', isMain: true },
    ],
    [isOwnToShip && showTransferBtn(view), { text: '转单', action: 'transfer' }],
    [isOwnToShip && order.cw_deliverable, common.cloud],
    [isOwnToShip && order.deliverable, common.local],
  ]
}

const BARS: Record<Role, (view: BarView) => Row[]> = {
  buyer: buyerBar,
  seller: sellerBar,
  superior: superiorBar,
}

/** The bottom bar of the viewer's role, what moves the order on last. */
export function barButtons(view: BarView): Button[] {
  const role = roleOf(view)
  // Without a role the bar is empty.
  const buttons = role ? BARS[role](view).flatMap(([isShown, button]) => (isShown ? [button] : [])) : []
  return [...buttons.filter(({ isMain }) => !isMain), ...buttons.filter(({ isMain }) => isMain)]
}

/** In rpx, each with the gap beside it. */
const BAR = 718
/**
 * Taken off the room of the row as soon as one button is left out, for what opens the rest.
 */
const MORE = 120
/**
 * Each pair of neighbouring digits or brackets counts as one full-width character. Four characters
 * give 4 * 28 + 68 = 180; two give 124, which is raised to 160. '去支付(02分05秒)' counts as 9 and
 * gives 320.
 */
const widthOf = ({ text }: Button) => Math.max(160, text.replace(/[\d()]{2}/g, '口').length * 28 + 68)

/** One row of buttons, and those that it has no room for. */
export function splitBar(buttons: Button[]): { more: Button[]; row: Button[] } {
  // `at` is how many buttons are left out. Four of 180 make 720, just over 718; without the first
  // they make 540, within 718 - 120 = 598, so one goes to `more` and three stay.
  const fits = (at: number) => sum(buttons.slice(at), widthOf) <= BAR - (at ? MORE : 0)
  // The last button stays even if it is too wide by itself. For an empty list the index is -1, and
  // both slices are empty.
  const first = buttons.findIndex((_, at) => fits(at) || at === buttons.length - 1)
  return { more: buttons.slice(0, first), row: buttons.slice(first) }
}
