/*
 * Carries a filed request from review to its end. STEPS holds the steps that can be taken, each
 * with the condition it needs and its effect; takeStep tests the one and runs the other, and the
 * effects end in move, which sets the new state and deadline. Steps are started by callers, by the
 * merchant's errands and by deadlines that pass. Sending a parcel back and the cancelling of the
 * whole order work beside the table.
 */
import { Refusal } from '../../endpoint'
import { yuanText } from '../../model/amounts'
import { operation } from '../../model/atomically'
import { now } from '../../model/clock'
import {
  completeOrder,
  findOrder,
  isPaidBackInside,
  orderCancelled,
  refundOrder,
  standingCount,
} from '../../model/orders'
import { findShop } from '../../model/shops'
import { timePassed } from '../../model/signal'
import { postStock } from '../../model/stock'
import { errandsWanted } from '../../providers'
import type { Place } from '../../world'
import { hasCode, type Parcel } from '../order/notes'
import { findLine, titleOf } from './filing'
import { type AfterSale, afterSales, isOpen, isRefused, move, type Talk } from './requests'

type Who = Talk['who']

interface Step {
  /** The merchant's button; none: it is the buyer's step. */
  button?: string
  when(sale: AfterSale): boolean
  take(place: Place, sale: AfterSale, who: Who): void
}

const isInReview = ({ state }: AfterSale) => state === 'reviewing'
/**
 * The state returning covers two situations, told apart by the buyer's parcel: before it is sent
 * the buyer has to act, afterwards the merchant.
 */
const awaitsParcel = ({ state, buyerParcel }: AfterSale) => state === 'returning' && !buyerParcel
const isOnItsWayBack = ({ state, buyerParcel }: AfterSale) => state === 'returning' && !!buyerParcel
/**
 * Inspecting is optional: the merchant may accept or reject straight from the parcel's way back.
 */
const isInspected = (sale: AfterSale) => isOnItsWayBack(sale) || sale.state === 'handling'

const parcelDetails = ({ carrier, no }: Parcel) => ({ 物流公司: carrier, 物流单号: no })

/**
 * Moves no money yet; payBack does that, once the refund is confirmed or its deadline passes.
 */
function beginRefund(place: Place, sale: AfterSale, who: Who) {
  move(place, sale, 'refunding', { who, stateStr: '同意退款', details: { 退款金额: yuanText(sale.amount) } })
}

/**
 * A plain refund has nothing to send back and goes straight to refunding. The other types are
 * given the shop's address and wait for the buyer's parcel.
 */
function approve(place: Place, sale: AfterSale, who: Who) {
  if (sale.type === 'refund') return beginRefund(place, sale, who)
  const { name, phone, province, city, county, detail } = findShop(
    place,
    findOrder(place, sale.orderId).shopId,
  )
  const details = { 收货人: name, 联系电话: phone, 退货地址: [province, city, county, detail].join('') }
  move(place, sale, 'returning', { who, stateStr: `同意了${titleOf(sale)}申请`, details })
}

function sendExchange(place: Place, sale: AfterSale, who: Who) {
  const order = findOrder(place, sale.orderId)
  // Unless the order is completed this is undefined, and the postings below name no buyer's side.
  const buyers = (order.state === 'completed' && order.to) || undefined
  // For 2 pieces exchanged for 2 of another spec, 2 of the bought spec go in to the line's source
  // and 2 of the wanted one go out from it.
  for (const { lineId, count, exchange } of sale.claims) {
    const { from: sellers, specId } = findLine(order, lineId)
    const orderId = order.id
    postStock(place, { from: buyers, to: sellers, specId, count, reason: '换货入库', orderId })
    if (exchange) postStock(place, { from: sellers, to: buyers, ...exchange, reason: '换货出库', orderId })
  }
  // Set before move, which copies the parcels of the order's requests into its notes. For sale 97
  // the number is SF1500000768143.
  sale.sellerParcel = { carrier: '顺丰速运', no: `SF${1_500_000_000_000 + sale.id * 7919}`, time: now(place) }
  move(place, sale, 'exchanging', {
    who,
    stateStr: '已发出换货商品',
    details: parcelDetails(sale.sellerParcel),
  })
}

function payBack(place: Place, sale: AfterSale) {
  const order = findOrder(place, sale.orderId)
  // What was never handed over comes back by itself.
  const comesBack = sale.type === 'returned' || !sale.isReceived || order.kind === 'reserve'
  const { amount, claims } = sale
  // Goods that come back are passed as returned, the others as kept. A plain refund of received
  // goods keeps them, except on a reserve order.
  refundOrder(place, order, comesBack ? { amount, returned: claims } : { amount, kept: claims })
  const details = { 退款金额: yuanText(sale.amount) }
  const way = isPaidBackInside(order) ? '退回钱包' : '原路退回'
  move(place, sale, 'completed', { who: 'system', stateStr: `退款成功，款项已${way}`, details })
  // Nothing is left to receive, and a code must not be good for what was refunded.
  const isAllBack = order.lines.every(
    (line) => line.notes.present || line.returned === line.count || (hasCode(order) && !standingCount(line)),
  )
  // A shipped order whose only line has 3 pieces stays open with 2 returned and is completed with
  // 3. Presents don't hold it up.
  if (order.state !== 'completed' && isAllBack) completeOrder(place, order)
}

/**
 * Makes the effect of a refusing step. Both refused states stay open for 7 days, in which the
 * buyer can file again or cancel.
 */
const refusal =
  (state: AfterSale['state'], reason: string): Step['take'] =>
  (place, sale, who) =>
    move(place, sale, state, { who, stateStr: '拒绝了本次售后', details: { 拒绝理由: reason } })

const STEPS = {
  approve: { button: '同意申请', when: isInReview, take: approve },
  refuse: {
    button: '拒绝申请',
    when: isInReview,
    take: refusal('review_refused', '凭证不足，请补充商品照片'),
  },
  inspect: {
    button: '已签收，先验货',
    when: isOnItsWayBack,
    // Gives the merchant a fresh 3 days to accept or reject.
    take: (place, sale, who) => move(place, sale, 'handling', { who, stateStr: '已签收退货，正在验货' }),
  },
  accept: {
    button: '确认收货',
    when: isInspected,
    take: (place, sale, who) => (sale.type === 'exchange' ? sendExchange : beginRefund)(place, sale, who),
  },
  reject: {
    button: '拒绝收货',
    when: isInspected,
    take: refusal('handle_refused', '商品已拆封使用，影响二次销售'),
  },
  payBack: { button: '退款到账', when: ({ state }) => state === 'refunding', take: payBack },
  cancel: {
    // Not once the goods are on their way back: the merchant would have them, and owe nothing.
    when: (sale) => isInReview(sale) || isRefused(sale) || awaitsParcel(sale),
    take: (place, sale, who) =>
      move(place, sale, 'canceled', {
        who,
        stateStr: who === 'buyer' ? '撤销了本次申请' : '逾期未处理，售后已关闭',
      }),
  },
  confirm: {
    when: ({ state }) => state === 'exchanging',
    // Posts neither stock nor money, as sendExchange has already moved the goods.
    take: (place, sale, who) => move(place, sale, 'completed', { who, stateStr: '已确认收到换货' }),
  },
} satisfies Record<string, Step>

export type StepName = keyof typeof STEPS

function check(isAllowed: boolean) {
  if (!isAllowed) throw new Refusal(1, '当前售后状态不允许此操作')
}

/** Whether it is this user's step is the caller's matter. */
export const takeStep = operation((place, sale: AfterSale, name: StepName, who?: Who) => {
  const { when, take, button }: Step = STEPS[name]
  // Tested at the moment of taking, so a step that was already taken is refused the second time.
  check(when(sale))
  take(place, sale, who ?? (button ? 'seller' : 'buyer'))
})

export const sendBack = operation((place, sale: AfterSale, parcel: Pick<Parcel, 'carrier' | 'no'>) => {
  check(awaitsParcel(sale))
  // The state stays returning, so this parcel alone makes a second sendBack fail and opens the
  // merchant's steps. The move renews the 7 days and notes the parcel on the order.
  sale.buyerParcel = { ...parcel, time: now(place) }
  move(place, sale, 'returning', {
    who: 'buyer',
    stateStr: '已寄回商品',
    details: parcelDetails(sale.buyerParcel),
  })
})

/** Whoever lets a deadline pass gives way: the first of these that the state allows is taken. */
const ON_DEADLINE: StepName[] = ['approve', 'accept', 'payBack', 'confirm', 'cancel']

timePassed.listen((place) => {
  for (const sale of afterSales(place)) {
    if (!sale.deadline || now(place) < sale.deadline) continue
    // In review this finds approve; with a parcel on its way back or in inspection, accept; while
    // waiting for the parcel or after a refusal, cancel.
    const due = ON_DEADLINE.find((name) => STEPS[name].when(sale))
    try {
      if (due) takeStep(place, sale, due, 'system')
    } catch (error) {
      // Stock or money is short; that is no matter of the request that happens to come now.
      if (!(error instanceof Refusal)) throw error
      // The request gets a new deadline of 7 days this way, instead of failing again each time
      // this runs; after that, cancel is what applies.
      refusal('handle_refused', error.msg)(place, sale, 'system')
    }
  }
})

// An order whose delivery was called off can be cancelled, which pays all of it back.
orderCancelled.listen((place, { id }) => {
  // Goes past the condition of the cancel step, so that requests with goods already on their way
  // back are closed as well.
  for (const sale of afterSales(place))
    if (sale.orderId === id && isOpen(sale))
      move(place, sale, 'canceled', { who: 'system', stateStr: '订单已取消，售后已关闭' })
})

// The merchant answers in a back office, not in the app.
errandsWanted.listen((place, errands) => {
  const steps: [string, Step][] = Object.entries(STEPS)
  for (const sale of afterSales(place).toReversed()) {
    // Steps without a button belong to the buyer and are left out, so a request that waits for the
    // buyer gives no errand.
    const choices = steps.flatMap(([name, { button, when }]) =>
      button && when(sale) ? [[name, button]] : [],
    )
    if (!choices.length) continue
    errands.push({
      id: sale.id,
      title: `商家售后 · ${titleOf(sale)} ${sale.no}`,
      orderIds: [],
      choices: Object.fromEntries(choices),
      // takeStep tests the condition again, as the request may have moved on since the errand was
      // listed.
      end: (name) => takeStep(place, sale, name as StepName),
    })
  }
})
