/*
 * Builds the body that places an order, from the order's state and a few extras of the session.
 * getOrderObj first makes sure that there is a logistics type, then joins the fields for delivery,
 * for activities found on the lines, and for the special context the order was opened from. Absent
 * values are turned into undefined, while null and empty strings are kept and do get sent.
 */
import type { CheckoutLine, SpecialOrderContext } from '@/common/api/cart'
import type { OrderBody } from '@/common/api/checkout'
import { decode } from '@/common/method/url'
import type { RootState } from '@/common/store/types'
import { firstOf } from './kind'
import { toItems } from './lines'
import type { Order } from './order'

// A field that stays undefined isn't sent.

function deliveryFields({ delivery, choice, address }: Order) {
  const { isVirtual, isSelfTake, isStore } = delivery
  // With no slot chosen, both times go out as empty strings. For a pick-up addr_id is an explicit
  // null, even if an address is selected.
  const { phone, slot: { start = '', end = '' } = {} } = choice
  return {
    addr_id: isSelfTake ? null : (address?.addr_id ?? null),
    ...(isVirtual && ({ virtual: { phone }, category: 1 } as const)),
    ...(isSelfTake && {
      self_take: { reserved_phone: phone, pick_up_start_time: start, pick_up_end_time: end },
    }),
    ...(isStore && { intra_city: { deliver_start_time: start, deliver_end_time: end } }),
  }
}

/**
 * Of a crowd or group only the ids and the support type are passed on, with an empty og_id where
 * the group has none yet; the other two go as they are.
 */
function activityFields(lines: readonly CheckoutLine[]) {
  const crowd = firstOf(lines, '_crowd')
  const group = firstOf(lines, '_group')
  return {
    crowd: crowd && { crowd_id: crowd.crowd_id, support_type: crowd.support_type },
    group: group && { group_id: group.group_id, og_id: group.og_id || '' },
    over_group: firstOf(lines, '_over_group'),
    share: firstOf(lines, '_shareObj'),
  }
}

/**
 * Scene is compared with undefined, so a scene of 0 is still sent, whereas an id of 0 or an empty
 * one is dropped. A foreign id goes along only when there is a scene.
 */
function contextFields(context: SpecialOrderContext = {}): Partial<OrderBody> {
  const { scene, foreignId, resale_market_id: market_id } = context
  return {
    belong_user_id: context.belong_user_id || undefined,
    ...(scene !== undefined && { scene, foreign_id: foreignId || undefined }),
    goods_source: market_id ? { from_type: 'resale', market_id } : undefined,
    source_order_id: context.sourceOrderId || undefined,
    exchange_item_id: context.exchange_item_id || undefined,
  }
}

export interface BodyExtras extends Pick<RootState, 'queryVal' | 'shareCode'> {
  order_profile?: OrderBody['order_profile']
}

/** None when the goods can't travel. */
export function getOrderObj(
  order: Order,
  { queryVal, shareCode, order_profile }: BodyExtras,
): OrderBody | undefined {
  const { choice, specilObj, purchase } = order
  const { logistics_type } = order.delivery
  if (!logistics_type) return undefined
  // A coupon fixed by the special context beats the one chosen on the page, and with neither an
  // empty string is sent. The pay_order list is copied, so later changes to the choice don't reach
  // a body already built.
  return {
    items: toItems(purchase.lines),
    type: order.type,
    logistics_type,
    ...deliveryFields(order),
    coupon_id: specilObj?.coupon_id || (choice.coupon?.coupon_id ?? ''),
    point_num: choice.points,
    remark: choice.desc,
    pay_order: order.isOffline ? [...choice.pay_order] : undefined,
    order_profile,
    ...activityFields(purchase.lines),
    ...contextFields(specilObj),
    source: choice.source,
    invite_code: queryVal?.invite_code || undefined,
    attach: queryVal?.attach ? decode(queryVal.attach) : undefined,
    share_code: shareCode || undefined,
  }
}
