/*
 * Decides which kinds of after-sale an order can have now, and turns what is asked into a stored
 * request. A new filing and a repeated one share the same path: check refuses with a Refusal
 * before anything is stored or changed, then submit moves the request to reviewing, which starts
 * its deadline and writes the first talk. The limits come from the order's lines, both in pieces
 * and in money.
 */
import { Refusal } from '../../endpoint'
import { checkWhole, sum, yuanText } from '../../model/amounts'
import { operation } from '../../model/atomically'
import { now } from '../../model/clock'
import { findSpecOnSale } from '../../model/goods'
import { nextId, serialNumber } from '../../model/ids'
import { isPaid, type Order, type OrderItem } from '../../model/orders'
import type { Place } from '../../world'
import { hasCode, isTillSale, opensContent } from '../order/notes'
import { claimableCount, worthOf } from '../order/worth'
import { type AfterSale, type Application, afterSales, type Claim, isRefused, move } from './requests'

const TYPE_NAMES = { refund: '仅退款', returned: '退货退款', exchange: '换货' }

export const titleOf = ({ type }: Application) => TYPE_NAMES[type]

/** The types that can be asked for now. What was handed over against a code, or into the cloud, can only be refunded. */
export function typesFor(place: Place, order: Order): Application['type'][] {
  const hasLeft = order.state === 'shipped' || order.state === 'completed'
  if (!hasLeft || !isPaid(place, order) || isTillSale(order) || opensContent(order)) return []
  // The after-sale is that of the order which it ships.
  if (order.notes.sourceOrderId) return []
  return hasCode(order) || order.kind === 'reserve' ? ['refund'] : ['refund', 'returned', 'exchange']
}

export function checkType(place: Place, order: Order, type: Application['type']) {
  if (!typesFor(place, order).includes(type)) throw new Refusal(1, '该订单当前不支持此售后方式')
}

export function findLine({ lines }: Order, lineId: number): OrderItem {
  const line = lines.find(({ id }) => id === lineId)
  if (!line) throw new Refusal(400, '订单中没有该商品')
  return line
}

export const worthOfClaims = (order: Order, claims: Claim[]) =>
  sum(claims, ({ lineId, count }) => worthOf(order, findLine(order, lineId), count))

function checkExchange(place: Place, line: OrderItem, { count, exchange }: Claim) {
  if (!exchange) throw new Refusal(400, '请选择换货商品')
  // Fewer pieces may be sent out than are handed back, but not more: with a count of 3, an
  // exchange for 2 passes and one for 4 is refused.
  if (exchange.count > count) throw new Refusal(1, '超过可换数量')
  if (findSpecOnSale(place, exchange.specId).goods.id !== line.goodsId)
    throw new Refusal(1, '只能更换同一商品的规格')
}

function check(place: Place, order: Order, { type, claims, amount, address }: Application) {
  checkType(place, order, type)
  if (!claims.length) throw new Refusal(400, '请至少添加一个商品')
  // The loop below measures each claim by itself, so two claims of 2 on a line with 3 claimable
  // pieces would both pass. claimedOf, too, reads just the first claim of a line.
  if (new Set(claims.map(({ lineId }) => lineId)).size < claims.length) throw new Refusal(400, '商品重复')
  for (const claim of claims) {
    const line = findLine(order, claim.lineId)
    if (claim.count > claimableCount(place, order, line)) throw new Refusal(1, '超出可售后数量')
    if (type === 'exchange') checkExchange(place, line, claim)
  }
  if (type === 'exchange' && !address) throw new Refusal(400, '请选择地址')
  checkWhole(amount, '金额')
  // The worth is an upper limit: of claims worth 5000 fen, 4000 may be asked for, 5001 may not.
  if (amount > worthOfClaims(order, claims)) throw new Refusal(1, '退款金额超过可退金额')
}

function submit(place: Place, sale: AfterSale, verb: string) {
  const { reason, amount, describe, phone, pictures, isByMerchant } = sale
  // An amount of 0, as in an exchange, spreads to nothing, so the talk then has no refund row.
  move(place, sale, 'reviewing', {
    who: isByMerchant ? 'seller' : 'buyer',
    stateStr: `${verb}了${titleOf(sale)}申请`,
    details: {
      原因: reason,
      ...(amount && { 退款金额: yuanText(amount) }),
      问题描述: describe,
      联系方式: phone,
    },
    extPic: pictures,
  })
  return sale
}

export const fileAfterSale = operation(
  (place, order: Order, asked: Application & Partial<Pick<AfterSale, 'id' | 'isByMerchant'>>) => {
    check(place, order, asked)
    const { id = nextId(place) } = asked
    const time = now(place)
    const sale: AfterSale = {
      ...asked,
      id,
      no: `S${serialNumber(place, id)}`,
      orderId: order.id,
      state: 'reviewing',
      createTime: time,
      updateTime: time,
      talks: [],
    }
    // Must come before submit: move rebuilds the order's notes from the stored requests, and would
    // miss this one.
    afterSales(place).push(sale)
    return submit(place, sale, '发起')
  },
)

/** A refused request starts over, and keeps its history. */
export const fileAgain = operation((place, order: Order, sale: AfterSale, asked: Application) => {
  // A refusal has let go of the claimed pieces, and another request may hold them by now, hence
  // the full check again.
  if (sale.orderId !== order.id || !isRefused(sale)) throw new Refusal(1, '当前售后状态不允许此操作')
  check(place, order, asked)
  // The old parcel has to go, or a newly approved return would count as already on its way back.
  Object.assign(sale, asked, { buyerParcel: undefined, isByMerchant: false })
  return submit(place, sale, '重新发起')
})
