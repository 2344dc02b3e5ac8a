import type { AddressRecord } from '@/common/api/address'
import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { type AccountKey, ESCROW, OUTSIDE, postMoney, shopAccount, userAccount } from './accounts'
import { checkWhole, sum } from './amounts'
import { operation } from './atomically'
import { MINUTE, now } from './clock'
import { findSpecOnSale } from './goods'
import { nextId, serialNumber } from './ids'
import {
  askProvider,
  CHANNELS,
  closePayment,
  findPayment,
  openPayment,
  type PaymentPart,
  paidParts,
  pay,
  paymentPaid,
  paymentReturned,
  refundPayment,
  repricePayment,
  splitPayment,
  unpaidRest,
  waitingPart,
} from './payments'
import { findShop } from './shops'
import { signal, timePassed } from './signal'
import { cloudStock, type Holder, localStock, postStock, shelfOf } from './stock'
import { usualPrice } from './usualPrice'

interface KindRule {
  /** Once paid it waits: for its group or target, or for the superior. */
  waits?: boolean
  /** Which of the buyer's stock the goods leave; none: the shop's shelf. */
  from?: typeof cloudStock
  /** Which of the buyer's stock they enter at the end. */
  to?: typeof cloudStock
}

const KINDS = {
  common: {},
  share: {},
  group: { waits: true },
  over_group: { waits: true },
  crowd: { waits: true },
  transfer: { waits: true },
  purchase: { waits: true, to: localStock },
  replenish: { waits: true, to: localStock },
  reserve: { waits: true, to: cloudStock },
  /** A dealer picks up cloud stock. */
  agent: { waits: true, from: cloudStock, to: localStock },
} satisfies Record<string, KindRule>

export type OrderKind = keyof typeof KINDS

export type OrderState = 'unpaid' | 'waiting' | 'toShip' | 'shipped' | 'completed' | OrderEnd

/** "failed": its group or target wasn't reached. */
export type OrderEnd = 'cancelled' | 'expired' | 'failed'

/** The states from which each can be reached. */
const REACHED_FROM: Record<OrderState, OrderState[]> = {
  unpaid: [],
  waiting: ['unpaid'],
  toShip: ['unpaid', 'waiting'],
  shipped: ['toShip'],
  // Without shipping: picked up, written off, or put into cloud stock.
  completed: ['toShip', 'shipped'],
  cancelled: ['unpaid', 'waiting', 'toShip'],
  expired: ['unpaid'],
  failed: ['unpaid', 'waiting'],
}

const TIME_TO_PAY = 30 * MINUTE

/** What areas keep with an order, such as its coupon or group. They add fields with `declare module`. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the areas
export interface OrderNotes {}

/** The same for a line. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the areas
export interface LineNotes {}

export interface Delivery {
  /** "store": in the same city, by the shop; "offlineDelivery": by the seller, without a carrier. */
  way: 'express' | 'selfTake' | 'store' | 'offlineDelivery' | 'none'
  address?: AddressRecord
  /** Reserved for a pick-up or a virtual goods. */
  phone?: string
  slot?: { start: string; end: string }
}

export interface LineDraft {
  specId: number
  /** Single pieces. */
  count: number
  /** Of one piece, in fen; none: the usual one. */
  price?: number
  /** Whose stock it leaves; none: as the order's kind says. */
  from?: Holder
  remark?: string
  notes?: LineNotes
}

/** Amounts are in fen. Working them out is the caller's matter. */
export interface OrderDraft {
  /** Only for a seed that addresses name. */
  id?: number
  kind?: OrderKind
  buyerId: number
  /** The shop that sells; none: the head shop. */
  shopId?: number
  poolId?: number
  lines: LineDraft[]
  delivery: Delivery
  freight?: number
  /** All that promotions, coupons and points take off. */
  discount?: number
  remark?: string
  /** Whose stock the goods enter at the end; null: nobody's; none: as the kind says. */
  to?: Holder | null
  /** Gets the money at the end; none: the shop. */
  payee?: AccountKey
  /** The goods go out before they are paid. */
  isOnCredit?: boolean
  notes?: OrderNotes
}

/** Name, picture and price are as they were when it was ordered. */
export interface OrderItem extends Readonly<Required<LineDraft>> {
  readonly id: number
  readonly goodsId: number
  readonly goodsName: string
  readonly specName: string
  readonly picture: string
  /** Pieces that have gone back into stock. */
  readonly returned: number
  /** Pieces that were paid back and stay with the buyer. */
  readonly kept: number
}

export interface Order extends Readonly<Required<Omit<OrderDraft, 'lines'>>> {
  readonly no: string
  readonly lines: readonly OrderItem[]
  /** The price of the lines. */
  readonly goodsAmount: number
  readonly total: number
  readonly refunded: number
  /** The first of the orders that were placed together. */
  readonly checkoutId: number
  /** Those that are paid together share it. */
  readonly paymentId: number
  readonly state: OrderState
  readonly placedTime: number
  readonly payBy: number
  /** When it reached each state. */
  readonly times: Readonly<Partial<Record<OrderState, number>>>
}

export interface Refund {
  amount: number
  /** The pieces that come back into stock. */
  returned?: Pieces[]
  /** Those that it pays back without taking them back. */
  kept?: Pieces[]
}

interface Pieces {
  lineId: number
  count: number
}

const kept = memory((): Order[] => [])

/** The records are read-only to everybody else. */
const change = <T extends Order | OrderItem>(record: T, fields: Partial<T>) => Object.assign(record, fields)

/** In the order in which they were placed. */
export const orders = (place: Place): readonly Order[] => kept(place)

export const orderPlaced = signal<[order: Order]>()
export const orderPaid = signal<[order: Order]>()
/** It is paid and waits for nobody: its goods can go out. */
export const orderReady = signal<[order: Order]>()
export const orderShipped = signal<[order: Order]>()
export const orderCompleted = signal<[order: Order]>()
/** Also when it has expired or failed. Its stock and money are back. */
export const orderCancelled = signal<[order: Order]>()
/** Of an order that stays; a cancelled one tells only that. */
export const orderRefunded = signal<[order: Order, refund: Refund]>()

export function findOrder(place: Place, orderId: number): Order {
  const found = orders(place).find(({ id }) => id === orderId)
  if (!found) throw new Refusal(404, '订单不存在')
  return found
}

export const paymentOf = (place: Place, order: Order) => findPayment(place, order.paymentId)
export const isPaid = (place: Place, order: Order) => paymentOf(place, order).state === 'paid'
export const canBecome = (order: Order, state: OrderState) => REACHED_FROM[state].includes(order.state)
export const isUnderWay = ({ state }: Order) => ['unpaid', 'waiting', 'toShip', 'shipped'].includes(state)

/** What an order has brought, after its refunds. */
export const netOf = ({ total, refunded }: Order) => total - refunded
export const takings = (list: readonly Order[]) => sum(list, netOf)

/** The pieces of a line that the buyer has bought and not been paid back for. */
export const standingCount = ({ count, returned, kept }: OrderItem) => count - returned - kept

export const ordersOfPayment = (place: Place, id: number) =>
  orders(place).filter(({ paymentId }) => paymentId === id)

export const placedTogether = (place: Place, order: Order) =>
  orders(place).filter(({ checkoutId }) => checkoutId === order.checkoutId)

/** An order that isn't paid is cancelled with the others of its checkout that aren't. */
export const unpaidTogether = (place: Place, order: Order) =>
  placedTogether(place, order).filter((one) => !isPaid(place, one))

function check(isAllowed: boolean) {
  if (!isAllowed) throw new Refusal(1, '当前订单状态不允许此操作')
}

function become(place: Place, order: Order, state: OrderState) {
  check(canBecome(order, state))
  change(order, { state, times: { ...order.times, [state]: now(place) } })
}

function toItem(place: Place, draft: LineDraft, shopId: number, buyerId: number, source?: Holder): OrderItem {
  const { goods, spec } = findSpecOnSale(place, draft.specId)
  const { specId, count, remark = '', notes = {} } = draft
  const price = draft.price ?? usualPrice({ ...place, userId: buyerId }, shopId, spec)
  checkWhole(count, '数量', 1)
  checkWhole(price, '金额')
  const from = draft.from ?? source ?? shelfOf(place, shopId, goods)
  const named = { goodsId: goods.id, goodsName: goods.name, specName: spec.name, picture: spec.picture }
  return { id: nextId(place), specId, count, price, from, remark, notes, ...named, returned: 0, kept: 0 }
}

function toOrder(place: Place, draft: OrderDraft): Order {
  const { id = nextId(place), kind = 'common', buyerId, poolId = 0, freight = 0, discount = 0 } = draft
  const rule: KindRule = KINDS[kind]
  const shopId = findShop(place, draft.shopId).shop_id
  if (!draft.lines.length) throw new Refusal(400, '请选择商品')
  const lines = draft.lines.map((line) => toItem(place, line, shopId, buyerId, rule.from?.(buyerId, poolId)))
  const goodsAmount = sum(lines, ({ price, count }) => price * count)
  const total = goodsAmount + freight - discount
  for (const amount of [freight, discount, total]) checkWhole(amount, '金额')
  const { to = rule.to?.(buyerId, poolId) ?? null, payee = shopAccount(shopId) } = draft
  const { isOnCredit = false, remark = '', notes = {} } = draft
  const state = isOnCredit ? 'toShip' : 'unpaid'
  const placedTime = now(place)
  return {
    id,
    no: serialNumber(place, id),
    kind,
    buyerId,
    shopId,
    poolId,
    remark,
    notes,
    lines,
    to,
    delivery: structuredClone(draft.delivery),
    goodsAmount,
    freight,
    discount,
    total,
    refunded: 0,
    payee,
    isOnCredit,
    checkoutId: 0,
    paymentId: 0,
    state,
    placedTime,
    payBy: placedTime + TIME_TO_PAY,
    times: { [state]: placedTime },
  }
}

/**
 * Places an order and takes its stock. Those split off from it share its payment, until `payApart`, and are
 * cancelled with it as long as they aren't paid. Pay with `pay(place, paymentOf(place, order), …)`.
 */
export const placeOrder = operation((place, draft: OrderDraft, ...splitOff: OrderDraft[]): Order => {
  const first = toOrder(place, draft)
  const placed = [first, ...splitOff.map((other) => toOrder(place, other))]
  const payment = openPayment(place, {
    payerId: first.buyerId,
    purpose: 'order',
    subjectId: first.id,
    title: '订单支付',
    amount: sum(placed, ({ total }) => total),
    payee: ESCROW,
  })
  for (const order of placed) {
    kept(place).push(change(order, { checkoutId: first.id, paymentId: payment.id }))
    for (const { from, specId, count } of order.lines)
      postStock(place, { from, specId, count, reason: '订单出库', orderId: order.id })
  }
  for (const order of placed) orderPlaced.tell(place, order)
  return first
})

/** What is paid of an order. Of a payment for several, each bears its part in proportion to its price. */
export function paidPartsOf(place: Place, order: Order): PaymentPart[] {
  const payment = paymentOf(place, order)
  const together = ordersOfPayment(place, payment.id)
  const paid = payment.amount - unpaidRest(payment)
  const upTo = (count: number) =>
    Math.floor((paid * sum(together.slice(0, count), ({ total }) => total)) / (payment.amount || 1))
  const at = together.indexOf(order)
  let passed = 0
  return paidParts(payment).flatMap((part) => {
    const begin = Math.max(upTo(at), passed)
    passed += part.amount
    const amount = Math.min(upTo(at + 1), passed) - begin
    return amount > 0 ? { ...part, amount } : []
  })
}

/** Orders that weren't paid when they were placed are paid one by one. What costs nothing goes with the first. */
export const payApart = operation((place, order: Order) => {
  const payment = paymentOf(place, order)
  const apart = ordersOfPayment(place, payment.id).filter(({ total }, at) => !at || total)
  if (payment.state !== 'open' || apart.length < 2) return
  const shares = apart.map((one) => ({
    subjectId: one.id,
    amount: one.total,
    paid: paidPartsOf(place, one),
  }))
  for (const [at, own] of splitPayment(place, payment, shares).entries()) {
    const one = apart[at]
    if (one) change(one, { paymentId: own.id })
    if (paidParts(own).length && !unpaidRest(own)) pay(place, own)
  }
})

/** The seller takes more off an order that isn't paid. */
export const discountOrder = operation((place, order: Order, amount: number) => {
  checkWhole(amount, '金额')
  if (amount > order.total) throw new Refusal(400, '优惠金额不能超过订单总额')
  const payment = paymentOf(place, order)
  repricePayment(place, payment, payment.amount - amount)
  change(order, { discount: order.discount + amount, total: order.total - amount })
})

/** Its seller takes the money by hand: it reaches no account. */
export const collectByHand = operation((place, order: Order) => {
  check(!isPaid(place, order))
  change(order, { payee: OUTSIDE })
})

function payOut(place: Place, { id, payee, total, refunded }: Order) {
  postMoney(place, { from: ESCROW, to: payee, amount: total - refunded, reason: '订单收入', orderId: id })
}

paymentPaid.listen((place, payment) => {
  for (const order of ordersOfPayment(place, payment.id)) {
    const { waits }: KindRule = KINDS[order.kind]
    const isReady = order.state === 'unpaid' && !waits
    if (order.state === 'unpaid') become(place, order, waits ? 'waiting' : 'toShip')
    if (order.state === 'completed') payOut(place, order)
    orderPaid.tell(place, order)
    if (isReady) orderReady.tell(place, order)
  }
})

paymentReturned.listen((place, payment) => {
  for (const order of ordersOfPayment(place, payment.id)) change(order, { refunded: order.total })
})

/** The wait is over: the group is full, or the superior agrees. Cloud stock needs no shipping. */
export const confirmOrder = operation((place, order: Order) => {
  check(order.state === 'waiting')
  become(place, order, 'toShip')
  if (order.kind === 'reserve') completeOrder(place, order)
  else orderReady.tell(place, order)
})

export const shipOrder = operation((place, order: Order, way: Delivery['way'] = order.delivery.way) => {
  become(place, order, 'shipped')
  change(order, { delivery: { ...order.delivery, way } })
  orderShipped.tell(place, order)
})

export interface Supply {
  /** Gives the pieces in place of those that the order holds, and gets what is returned. */
  from: Holder
  /** They have left that stock already. */
  hasLeft?: boolean
  reason: string
}

/** Another stock serves a line: the pieces that the order holds go back to where they came from. */
export const supplyLine = operation((place, order: Order, line: OrderItem, supply: Supply) => {
  const { from, hasLeft, reason } = supply
  if (line.from === from) return
  const [specId, count, orderId] = [line.specId, line.count - line.returned, order.id]
  postStock(place, { from: hasLeft ? undefined : from, to: line.from, specId, count, reason, orderId })
  change(line, { from })
})

/** The goods have come back before they were handed over, and are to be shipped again. */
export const recallOrder = operation((_place, order: Order) => {
  check(order.state === 'shipped')
  change(order, { state: 'toShip', times: { ...order.times, shipped: undefined } })
})

/** The buyer has the goods, and the seller gets the money. */
export const completeOrder = operation((place, order: Order) => {
  become(place, order, 'completed')
  const { id: orderId, to, lines } = order
  for (const { specId, count, returned } of lines)
    if (to) postStock(place, { to, specId, count: count - returned, reason: '订单入库', orderId })
  if (isPaid(place, order)) payOut(place, order)
  orderCompleted.tell(place, order)
})

/** However an over-group was paid, its money comes back into the buyer's wallet. */
export const isPaidBackInside = ({ kind }: Order) => kind === 'over_group'

function findStanding(order: Order, { lineId, count }: Pieces): OrderItem {
  const line = order.lines.find(({ id }) => id === lineId)
  if (!line || count > standingCount(line)) throw new Refusal(1, '退货数量超过可退数量')
  return line
}

function giveBack(place: Place, order: Order, { amount, returned = [], kept = [] }: Refund, reason: string) {
  const { id: orderId, payee } = order
  const isCompleted = order.state === 'completed'
  for (const pieces of returned) {
    const { count } = pieces
    const line = findStanding(order, pieces)
    const from = (isCompleted && order.to) || undefined
    postStock(place, { from, to: line.from, specId: line.specId, count, reason, orderId })
    change(line, { returned: line.returned + count })
  }
  for (const pieces of kept) {
    const line = findStanding(order, pieces)
    change(line, { kept: line.kept + pieces.count })
  }
  if (amount > order.total - order.refunded) throw new Refusal(1, '退款金额超过可退金额')
  const from = isCompleted ? payee : ESCROW
  const to = isPaidBackInside(order) ? userAccount(order.buyerId) : undefined
  refundPayment(place, paymentOf(place, order), amount, { from, to, orderId })
  change(order, { refunded: order.refunded + amount })
}

/** Gives money back, and takes goods back, of an order that is paid. */
export const refundOrder = operation((place, order: Order, refund: Refund) => {
  check(isPaid(place, order) && (isUnderWay(order) || order.state === 'completed'))
  giveBack(place, order, refund, '退货入库')
  orderRefunded.tell(place, order, refund)
})

/** Ends an order that hasn't been shipped. Its stock goes back, and all that was paid. */
export const cancelOrder = operation((place, order: Order, end: OrderEnd = 'cancelled') => {
  const wasPaid = isPaid(place, order)
  const ended = wasPaid ? [order] : unpaidTogether(place, order)
  for (const one of ended) {
    become(place, one, end)
    const returned = one.lines.map((line) => ({ lineId: line.id, count: standingCount(line) }))
    giveBack(place, one, { amount: wasPaid ? one.total - one.refunded : 0, returned }, '订单取消')
  }
  for (const payment of new Set(ended.map((one) => paymentOf(place, one))))
    if (payment.state === 'open') closePayment(place, payment)
  for (const one of ended) orderCancelled.tell(place, one)
})

timePassed.listen((place) => {
  for (const order of orders(place)) {
    if (order.state !== 'unpaid' || now(place) < order.payBy) continue
    const payment = askProvider(place, paymentOf(place, order))
    const part = waitingPart(payment)
    // A voucher waits for staff, however long they take.
    const isWithStaff = part && CHANNELS[part.channel].endedBy === 'staff'
    if (payment.state === 'paid' || isWithStaff) continue
    if (unpaidTogether(place, order).every((one) => canBecome(one, 'expired')))
      cancelOrder(place, order, 'expired')
  }
})
