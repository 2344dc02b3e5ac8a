import type {
  OrderActivity,
  OrderAmounts,
  OrderDelivery,
  OrderListFields,
  OrderRecord,
  OrderRights,
  OrderType,
} from '@/common/api/order'
import { readAccount, userAccount } from '../../model/accounts'
import { sum } from '../../model/amounts'
import { MINUTE, now, timeText } from '../../model/clock'
import { earningOf, profitOf } from '../../model/earnings'
import { hasProgramme } from '../../model/members'
import { isPaid, type Order, type OrderState, orders, paidPartsOf, paymentOf } from '../../model/orders'
import { CHANNELS } from '../../model/payments'
import { pools } from '../../model/pools'
import { findOwnShop, findShop } from '../../model/shops'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { payFieldsOf } from '../pay/orders'
import { stands, toOrderLine, withoutGoods } from './lines'
import { shipperOf } from './linked'
import { codeOf, hasCode, isTillSale, opensContent, SOURCES } from './notes'
import { parcelsOf, shippedCount, tracesOf } from './parcels'
import { awaitsReceipt, isInGroup, isPartlyShipped, isSplit, may } from './rights'
import { hidesGoods, isBuyer, isDealersOrder, isParty, isSeller, sellerOf, type Viewer } from './roles'

const STATES: Record<OrderState, number> = {
  expired: -2,
  failed: -1,
  cancelled: 0,
  unpaid: 1,
  waiting: 1,
  toShip: 2,
  shipped: 3,
  completed: 4,
}

const TILL_PAY_STATES = ['', '待收款', '收款中', '已收款', '退款成功']

const typeOf = ({ kind }: Order): OrderType =>
  kind === 'share' ? 'common' : kind === 'replenish' ? 'purchase' : kind

const secondsUntil = (place: Place, time: number) => Math.max(Math.floor((time - now(place)) / 1000), 0)

export function payStateOf(viewer: Viewer, order: Order): number {
  if (order.refunded && order.refunded === order.total) return 4
  // By confirming the order, the superior acknowledges the money.
  if (isDealersOrder(order) && awaitsReceipt(viewer, order)) return 3
  return payFieldsOf(viewer, order).pay_state
}

const billOf = ({ goodsAmount, freight, discount }: Order) => [
  { name: '货款', amount: goodsAmount },
  { name: '运费', amount: freight },
  { name: '政策优惠', amount: 0 - discount },
]

function amountsOf(viewer: Viewer, order: Order): OrderAmounts {
  const { goodsAmount, freight, discount, total, poolId, notes } = order
  const { payment, payment_detail, payment_process_type } = payFieldsOf(viewer, order)
  const parts = paidPartsOf(viewer, order)
  const isCombined = parts.length > 1 && isPaid(viewer, order)
  // It leads to the viewer's own pools, whichever side that is.
  const pool = poolId && readAccount(viewer, userAccount(viewer.userId, 'pool', poolId))
  return {
    amt_total: total,
    amt_after_discount: total,
    amt_goods: goodsAmount,
    amt_logistics: freight,
    amt_discount: discount,
    payment,
    payment_detail,
    account_amt_available: pool ? pool.available : 0,
    bill: poolId ? billOf(order) : [],
    payment_process_type: isCombined ? 'unionPay' : payment_process_type,
    union_pay_results: isCombined
      ? parts.map(({ channel, amount }) => ({ payTypeRemark: CHANNELS[channel].name, amount }))
      : [],
    pay_order: isParty(viewer, order) ? notes.vouchers?.map((value) => ({ value })) : undefined,
  }
}

function logisticsOf(viewer: Viewer, order: Order): OrderDelivery['logistics'] {
  const parcels = isParty(viewer, order) ? parcelsOf(order) : []
  const newest = parcels.at(-1)
  if (!newest) return { type: order.delivery.way === 'express' ? 'express' : 'none' }
  const [trace] = tracesOf(viewer, order, newest)
  return {
    type: 'express',
    no: newest.no,
    name: newest.carrier,
    msg: trace?.desc,
    time: trace?.time,
    state: trace?.state,
    list: parcels.map(({ no, carrier }) => ({ no, name: carrier })),
  }
}

function courierOf({ notes: { courier }, times }: Order) {
  if (!courier) return null
  const { time, ...person } = courier
  const delivered_time = times.completed ? timeText(times.completed) : ''
  return { ...person, confirm_time: timeText(time), pick_up_time: timeText(time + MINUTE), delivered_time }
}

/** Who has invited the buyer learns what was bought, but neither who gets it nor where. */
function deliveryOf(viewer: Viewer, order: Order): OrderDelivery {
  const { notes, delivery } = order
  const { way } = delivery
  const isOwn = isParty(viewer, order)
  const { address, phone, slot } = isOwn ? delivery : {}
  const slotText = slot ? `${slot.start} 至 ${slot.end}` : ''
  // Only the buyer learns the code: it is the proof that the seller asks for.
  const consumption_code = isBuyer(viewer, order) && STATES[order.state] > 1 ? codeOf(order) : ''
  return {
    address,
    logistics_type: way,
    logistics: logisticsOf(viewer, order),
    ...(way === 'store' &&
      isOwn && {
        intra_city: { courier: courierOf(order), deliver_time: slotText || '尽快送达' },
      }),
    ...(way === 'selfTake' && {
      self_take: { consumption_code, reserved_phone: phone, pick_up_time: slotText },
      shop_address: findShop(viewer, order.shopId).address,
    }),
    ...(way === 'none' && hasCode(order) && { virtual: { consumption_code, addr: { phone } } }),
    multiple_deliver_state: isPartlyShipped(order) ? 1 : 0,
    in_stock_shop_name: notes.stockShopId ? findShop(viewer, notes.stockShopId).name : '',
    is_binded: notes.hasSecurityCodes ? 1 : 0,
  }
}

function activityOf(place: Place, { notes }: Order): OrderActivity {
  const { group, overGroup, crowd, resale } = notes
  return {
    group: group && { group_id: group.groupId, og_id: group.ogId },
    crowd: crowd && { crowd_id: crowd.id, support_type: crowd.supportType },
    ...(overGroup && {
      over_group: { market_id: overGroup.marketId, og_id: overGroup.ogId },
      resale_state: resale ? 1 + Number(resale.isOffered) : 0,
      t_last_deliver: resale ? secondsUntil(place, resale.shipBy) : 0,
      fail_type: notes.wasNotDrawn ? 2 : 1,
    }),
  }
}

const hasPassedOn = (viewer: Viewer, order: Order) =>
  order.notes.handedOn === 'transfer' && isSeller(viewer, order)

/** Whoever has passed it on is told of the order that ships it, and anybody else of the one from which it came. */
function relatedTo(viewer: Viewer, order: Order) {
  const { sourceOrderId, handedOn } = order.notes
  const source = orders(viewer).find(({ id }) => id === sourceOrderId)
  const shipper = handedOn && isSeller(viewer, order) ? shipperOf(viewer, order) : undefined
  return hasPassedOn(viewer, order) ? shipper : (source ?? shipper)
}

function rightsOf(viewer: Viewer, order: Order): OrderRights {
  const { notes } = order
  const { handedOn } = notes
  const isConsigned = handedOn === 'consignment' && isSeller(viewer, order)
  return {
    cancelable: may(viewer, 'cancel', order),
    ...(isInGroup(order) &&
      !order.notes.resale && {
        cancel: { status: 'show', popup_tips: '活动结束前不能取消订单，未成功将自动退款' },
      }),
    un_support_and_logistics: isSplit(viewer, order),
    has_after_sale:
      isBuyer(viewer, order) && STATES[order.state] > 2 && !opensContent(order) && !notes.sourceOrderId,
    ban_transfer: !may(viewer, 'transfer', order),
    has_transferred: hasPassedOn(viewer, order),
    can_write_off: may(viewer, 'writeOff', order),
    can_confirm_delivery: may(viewer, 'confirmDelivery', order),
    can_assign_courier: may(viewer, 'assignCourier', order),
    can_confirm_delivered: may(viewer, 'endDelivery', order),
    can_cancel_delivery: may(viewer, 'endDelivery', order),
    consignable: isConsigned || may(viewer, 'consign', order),
    consigned: isConsigned,
    cw_deliverable: may(viewer, 'shipFromCloud', order),
    deliverable: may(viewer, 'ship', order),
    show_order_discount: may(viewer, 'discount', order),
  }
}

function listFieldsOf(viewer: Viewer, order: Order): OrderListFields {
  const buyer = findPerson(viewer, order.buyerId)?.info
  const uses = order.lines.flatMap((line) => toOrderLine(viewer, order, line).child_order_item_list ?? [])
  const isEarning = STATES[order.state] > 1 && !isBuyer(viewer, order)
  const profit = hasProgramme(viewer) ? (earningOf(viewer, order)?.amount ?? 0) : profitOf(viewer, order)
  const isBack = stands(order) && order.lines.some(({ returned }) => returned)
  const isPartly = order.lines.some(({ count, returned }) => returned < count)
  return {
    member_user_id: order.buyerId,
    avatar: buyer?.avatar,
    username: buyer?.nickname,
    invitor_avatar: buyer?.invitor_avatar,
    invitor_name: buyer?.invitor_nickname,
    amt_total_profit: isEarning ? profit : 0,
    partial_send_goods_total: sum(order.lines, (line) => shippedCount(order, line)),
    verication_total_num: sum(uses, ({ total_num = 0 }) => total_num),
    verication_use_num: sum(uses, ({ use_num = 0 }) => use_num),
    order_partial_cancel_str: isBack ? (isPartly ? '部分取消' : '已取消') : '',
  }
}

function tillFieldsOf(place: Place, order: Order, payState: number): Partial<OrderRecord> {
  const { paidTime } = paymentOf(place, order)
  const collectorId = order.notes.collection?.userId ?? order.notes.cashierId ?? sellerOf(place, order)
  return {
    // Nobody collects the money of a sale that has ended without any.
    pay_state_text: payState < 3 && !stands(order) ? '已取消' : TILL_PAY_STATES[payState],
    guiders: order.notes.guides?.map((id) => ({ name: findPerson(place, id)?.info.nickname })),
    ...(paidTime && {
      collect_nick_name: findPerson(place, collectorId)?.info.nickname,
      collect_time: timeText(paidTime),
    }),
  }
}

/** An order as the viewer gets it, in its detail and in every list. Whether they may see it is the caller's matter. */
export function toOrderRecord(viewer: Viewer, order: Order): OrderRecord {
  const { notes, state } = order
  const { shop_id, name, phone, province, city, county, detail } = findShop(viewer, order.shopId)
  const buyer = findPerson(viewer, order.buyerId)?.info
  const buyersShop = findOwnShop({ ...viewer, userId: order.buyerId })
  const source = notes.source && SOURCES[notes.source]
  const isOwn = isParty(viewer, order)
  const related = relatedTo(viewer, order)
  const pay_state = payStateOf(viewer, order)
  const lines = order.lines.map((line) => toOrderLine(viewer, order, line))
  return {
    order_id: order.id,
    order_no: order.no,
    order_type: typeOf(order),
    order_state: STATES[state],
    pay_state,
    pay_expire: state === 'unpaid' ? secondsUntil(viewer, order.payBy) : 0,
    order_source: source?.code ?? 0,
    order_source_str: source?.name ?? '',
    t_created: timeText(order.placedTime),
    ...(isOwn && { remark: order.remark, order_profile: notes.profile }),
    items: hidesGoods(viewer, order) ? lines.map(withoutGoods) : lines,
    ...(order.poolId && {
      policy_id: order.poolId,
      policy_name: pools(viewer).find(({ id }) => id === order.poolId)?.name,
    }),
    shop: { shop_id, name, phone, province, city, county, detail, allow_cross: true },
    user: { is_seller: isSeller(viewer, order) },
    orderer: {
      name: buyer ? buyer.nickname : '散客',
      phone: isOwn ? buyer?.phone : undefined,
      shop_name: buyersShop?.name ?? buyer?.nickname,
    },
    relation: related && { title: '关联订单', orderNo: related.no },
    post_sale: { switch: notes.afterSaleState ? 2 : 1, state: notes.afterSaleState },
    remark_state: may(viewer, 'review', order) ? (notes.reviews ?? 0) : 2,
    is_card_order: !!notes.isCardOrder,
    cancel_agent_split: !!notes.isBeingChanged,
    ...(isTillSale(order) && tillFieldsOf(viewer, order, pay_state)),
    ...amountsOf(viewer, order),
    ...deliveryOf(viewer, order),
    ...activityOf(viewer, order),
    ...rightsOf(viewer, order),
    ...listFieldsOf(viewer, order),
  }
}
