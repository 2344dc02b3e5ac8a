/*
 * Decides what an order's card in a list shows: its state, its tags and its buttons. A list first
 * passes each order through `withDeadline`, which turns the seconds left into a fixed moment, so
 * that 90 seconds become `serverNow()` + 90,000. The card then hands a `CardView` to `cardState`
 * and `cardButtons`, which keep no state and can be called again at each tick of the countdown.
 */
import type { MineConfig } from '@/common/api/home'
import type { OrderRecord } from '@/common/api/order'
import { serverNow } from '@/common/clock'
import { getOrderStateDesc } from '@/common/filters'
import { pageAddress } from '@/common/method'
import { isOwing, isUnderWay, secondsToPay, showShipRecord } from './rules'
import { payText, reviewText } from './texts'

export interface ListedOrder extends OrderRecord {
  /** When the time to pay it is up, by `serverNow()`. */
  payBy?: number
}

/** For a list whose cards count down; to be called as its answer comes. */
export const withDeadline = (order: OrderRecord): ListedOrder =>
  secondsToPay(order) ? { ...order, payBy: serverNow() + secondsToPay(order) * 1000 } : order

export interface CardView {
  order: OrderRecord
  whose: string
  /**
   * Tested here against `me`, `group`, `crowd`, `seller`, `next`, `transfer` and `other`. Any
   * other value gets neither pay nor ship buttons.
   */
  mine: MineConfig
  /** The seconds left to pay; none once they are up. */
  secondsLeft?: number
  /**
   * While set, the pay button reads `CONFIRMING` and is no longer the likely next step.
   */
  isConfirming?: boolean
}

export interface CardButton {
  text: string
  /** None: the tap reaches the card. */
  address?: string
  disabled?: boolean
  /** What the viewer is expected to do next. */
  isLikely?: boolean
}

/**
 * `tone` comes in two shapes: one word when the pay state is shown, otherwise a map of flags.
 */
export function cardState({ order, whose }: CardView, showPayState?: boolean) {
  if (showPayState && order.pay_state_text)
    return { text: order.pay_state_text, tone: isOwing(order) ? 'urgent' : 'muted' }
  const isUrgent = whose !== 'other' && isUnderWay(order)
  return { text: getOrderStateDesc(order), tone: { urgent: isUrgent, muted: order.order_state === 0 } }
}

const WAY_TAGS: Record<string, string> = { store: '门店配送', selfTake: '自提' }

/**
 * An unknown or missing way of delivery gives `undefined`, which the filter drops.
 */
export const deliveryTags = ({ logistics_type, order_partial_cancel_str }: OrderRecord) =>
  [WAY_TAGS[logistics_type ?? ''], order_partial_cancel_str].filter((tag) => !!tag)

/**
 * The company ships it or can be asked to, which rules out the seller's own ship buttons.
 */
const isWithCompany = ({ consignable, consigned }: OrderRecord) => consignable || consigned

/**
 * Only the seller of an order ships it. From `next` and `transfer` that holds for purchases and
 * transfers alone, so a `reserve` order gets no ship button there.
 */
function ships({ order, whose }: CardView) {
  if (!order.user?.is_seller || isWithCompany(order)) return false
  const isFromMember = order.order_type === 'purchase' || order.order_type === 'transfer'
  return whose === 'seller' || (['next', 'transfer'].includes(whose) && isFromMember)
}

export function cardButtons(view: CardView): CardButton[] {
  const { order, whose, mine } = view
  const { order_id: id, consigned, remark_state } = order
  const paying = ['me', 'group', 'crowd'].includes(whose) && payText(view)
  // A missing `remark_state` counts as 2, which offers no review; 0 and 1 do, with different
  // texts.
  const mayReview = mine.detail?.showComment && Number(remark_state ?? 2) !== 2
  // The buttons appear in this order. A condition that fails leaves its own falsy value in the
  // list, such as '' from `payText` or 0 from `deliverable`, and the filter at the end removes it.
  const buttons: (CardButton | false | '' | 0 | undefined)[] = [
    // Its parcels tell where a member lives.
    whose !== 'other' &&
      showShipRecord(order, mine) && {
        text: '发货记录',
        address: pageAddress('/pages_sub/order/deliver_record', { id }),
      },
    whose === 'transfer' && {
      text: '转单记录',
      address: pageAddress('/pages_sub/order/order_transfer', { id }),
    },
    isWithCompany(order) && {
      text: consigned ? '已代发' : '公司代发',
      address: pageAddress('/pages_third/me/transfer_order', { id, type: 'consignment' }),
      disabled: !!consigned,
      isLikely: !consigned,
    },
    ships(view) && order.cw_deliverable && { text: '云仓发货', isLikely: true },
    ships(view) && order.deliverable && { text: '本地发货', isLikely: true },
    paying && { text: paying, isLikely: !view.isConfirming },
    mayReview && {
      text: reviewText(order),
      address: pageAddress('/pages_sub/comment/writing', { order_id: id, remark_state }),
      isLikely: true,
    },
  ]
  return buttons.filter((button) => !!button)
}
