/*
 * Ships a seller's orders and ties the codes of the goods to them. `bind` gives each code a hop
 * with the order's id, and by that id `unbind`, the test for a second binding and the refund
 * listener find the codes again. Delivery with codes takes the stock, sends the parcel and binds
 * within one `atomically`, so a refusal at the end undoes the start. The waybill endpoint sends
 * without binding, and a separate call can bind codes to an order that has already shipped.
 */
import { type Area, endpoint, id, json, listOf, oneOf, optional, Refusal, text } from '../../endpoint'
import { sum } from '../../model/amounts'
import { atomically } from '../../model/atomically'
import {
  type Code,
  checkApart,
  checkHeld,
  findCode,
  findCodeById,
  hops,
  lastHops,
  moveCode,
  piecesIn,
} from '../../model/codes'
import { type Order, orderRefunded, orders, shipOrder } from '../../model/orders'
import { localStock } from '../../model/stock'
import { me } from '../../people'
import type { Place } from '../../world'
import { confirm } from '../order/actions'
import { needsCodes } from '../order/lines'
import { supplyOrder } from '../order/linked'
import { isTillSale } from '../order/notes'
import { CARRIERS, sendParcel, usualParcel } from '../order/parcels'
import { toOrderRecord } from '../order/record'
import { findOrderTo } from '../order/rights'
import { findOwnOrder, isDealersOrder, isSeller, type Viewer } from '../order/roles'
import { checkOrdered, codeCheck, codeIds, findCodes, toScannedCode } from './checks'

/**
 * 'SF1234' passes; 'SF1' is too short, and a blank anywhere is refused.
 */
const EXPRESS_NUMBER = /^[\w.-]{4,40}$/

/** With the pieces that are left of each after a part was cancelled. */
const codedLines = (seller: Viewer, order: Order) =>
  order.lines
    .filter((line) => needsCodes(seller, order, line))
    .map((line) => ({ ...line, count: line.count - line.returned }))
    .filter(({ count }) => count)

/**
 * `findOwnOrder` finds an order for its buyer too, so the seller is tested separately here.
 */
function findSoldOrder(seller: Viewer, orderId: number) {
  const order = findOwnOrder(seller, orderId)
  if (!isSeller(seller, order)) throw new Refusal(403, '没有权限')
  return order
}

/** The codes of a shipment: the seller's to send, and enough for every line. */
function findCovering(seller: Viewer, order: Order, ids: number[]): Code[] {
  // Surplus is accepted: a box of 6 covers a line of 5. Pieces that were returned no longer need a
  // code, because `codedLines` has already taken them off.
  const codes = findCodes(seller, ids)
  for (const code of codes) {
    checkOrdered(order, code)
    checkHeld(seller, code, seller.userId)
  }
  for (const { specId, count, goodsName } of codedLines(seller, order))
    if (sum(codes, (code) => (code.spec.id === specId ? code.count : 0)) < count)
      throw new Refusal(1, `${goodsName}扫码数量不足`)
  return codes
}

/**
 * The hop carries no `stock`, so binding moves the codes and leaves the stock alone. A `buyerId`
 * of 0 becomes undefined, meaning no receiver.
 */
function bind(seller: Viewer, order: Order, ids: number[]) {
  const move = isTillSale(order) ? 'pos' : 'sell'
  const hop = {
    move,
    senderId: seller.userId,
    receiverId: order.buyerId || undefined,
    orderId: order.id,
  } as const
  // The whole set is checked before the first code moves, since `findCovering` runs once, ahead of
  // the loop.
  for (const code of findCovering(seller, order, ids)) moveCode(seller, code, hop)
  order.notes.hasSecurityCodes = ids.length > 0
}

/** The codes are where they were before, unless one has gone on from there. */
function unbind(place: Place, order: Order) {
  // This must be the world's own list and not a copy, or the `splice` below would change nothing.
  // The loop runs over a filtered copy, so removing hops doesn't make it skip one.
  const all = hops(place)
  for (const hop of all.filter(({ orderId }) => orderId === order.id)) {
    // For a box, one piece that has moved on is enough to refuse. Hops removed before that come
    // back through the caller's `atomically`.
    if (lastHops(place, findCodeById(place, hop.codeId)).some((last) => last !== hop))
      throw new Refusal(1, '商品已再次流转，不能解绑')
    // The hop is deleted and no return is booked, so the code's previous hop is its last again.
    all.splice(all.indexOf(hop), 1)
  }
  order.notes.hasSecurityCodes = false
}

/** The pieces of a spec whose codes an order has brought to its buyer, and that are still there. */
const piecesWithBuyer = (place: Place, { id }: Order, specId: number) =>
  hops(place)
    .filter(({ orderId }) => orderId === id)
    .map(({ codeId }) => findCodeById(place, codeId))
    .flatMap((code) => (code.isBox ? piecesIn(code) : code))
    .filter((piece) => piece.spec.id === specId && lastHops(place, piece)[0]?.orderId === id)

// What comes back can be shipped again. Nobody scans it, so the codes that went out last are taken for its.
orderRefunded.listen((place, order, { returned = [] }) => {
  // A refund of money alone has no `returned`, so nothing moves.
  const returnedIds = order.lines.flatMap((line) =>
    returned.some(({ lineId }) => lineId === line.id) ? line.specId : [],
  )
  for (const specId of new Set(returnedIds)) {
    const own = order.lines.filter((line) => line.specId === specId)
    // This `returned` is the line's own total, not the list of the event, and it must already
    // include the present refund. Lines of the same spec are added up, as a code names its spec
    // and not a line.
    const staying = sum(own, ({ count, returned }) => count - returned)
    // With 3 coded pieces at the buyer and 1 staying, the last 2 go back. If fewer are coded than
    // stay, the slice is empty. Boxes were split into pieces before, so part of a box can return.
    for (const piece of piecesWithBuyer(place, order, specId).slice(staying)) {
      const [hop] = lastHops(place, piece)
      if (hop) moveCode(place, piece, { move: 'return', senderId: order.buyerId, receiverId: hop.senderId })
    }
  }
})

/** What a dealer sends a member comes from the dealer's own home. */
function takeFromHome(seller: Viewer, order: Order) {
  // Does nothing unless the order is a dealer's and the seller is an agent.
  if (!isDealersOrder(order) || !me(seller).agent) return
  supplyOrder(seller, order, { from: localStock(seller.userId), reason: '订单出库' })
}

/**
 * The caller sends the carrier's code, but the parcel keeps its name.
 */
function sendByExpress(seller: Viewer, order: Order, no?: string, carrierCode?: string) {
  const carrier = CARRIERS.find(({ code }) => code === carrierCode)?.name
  if (!carrier) throw new Refusal(400, '请选择物流公司')
  if (!no || !EXPRESS_NUMBER.test(no)) throw new Refusal(400, '物流单号不正确')
  sendParcel(seller, order, { no, carrier })
}

export const endpoints: Area = {
  'POST /api/order/waybill/input': endpoint({
    params: {
      order_id: id(),
      logistics_type: oneOf('express', 'offlineDelivery'),
      codeIds: listOf(id()),
      scan: oneOf(0, 1),
      number: optional(text()),
      code: optional(text()),
    },
    ignored: ['sellerUserId'],
    answer(call) {
      const { order_id, logistics_type, number, code } = call.params
      const order = findOrderTo(call, 'ship', order_id)
      // Called for its refusals; the codes it finds aren't bound here.
      findCovering(call, order, call.params.codeIds)
      atomically(call, () => {
        // Runs before the waybill number is checked, so `atomically` is what gives the stock back
        // when that number is refused.
        takeFromHome(call, order)
        if (logistics_type === 'express') sendByExpress(call, order, number, code)
        else shipOrder(call, order, 'offlineDelivery')
      })
    },
  }),
  'POST /api/securityCode/dstribution/logistics': endpoint({
    params: {
      orderId: id(),
      isTransfer: oneOf(0, 1),
      compatible: listOf(json<{ specId: string; codeId: number[] }>()),
    },
    ignored: ['buyerName', 'buyerUserId', 'logisticsType'],
    answer(call) {
      const order = findSoldOrder(call, call.params.orderId)
      if (!order.times.shipped) throw new Refusal(1, '订单尚未发货')
      // A second set of codes needs the first unbound, which deletes the hops found here.
      if (hops(call).some(({ orderId }) => orderId === order.id)) throw new Refusal(1, '该订单已绑定防伪码')
      // The grouping by spec is dropped, as each code knows its own.
      const ids = call.params.compatible.flatMap(({ codeId }) => codeId).map(Number)
      atomically(call, () => bind(call, order, ids))
    },
  }),
  'POST /api/antifake/unbindlogistics': endpoint({
    params: { orderId: id() },
    answer(call) {
      const order = findOwnOrder(call, call.params.orderId)
      // Once the goods are received nobody can unbind. While they are on the way the seller still
      // can, and before shipping the buyer can too.
      if (order.state === 'completed') throw new Refusal(1, '订单已收货，不能解绑')
      if (order.state === 'shipped' && !isSeller(call, order)) throw new Refusal(1, '订单已发货，不能解绑')
      atomically(call, () => unbind(call, order))
    },
  }),

  'GET /api/logistics/transform/orderId': endpoint({
    params: { logisticsNo: text() },
    answer(call) {
      // Matches the number of the first parcel or the order's own number.
      const isFound = (order: Order) => [usualParcel(order, 0).no, order.no].includes(call.params.logisticsNo)
      const found = orders(call).find((order) => isFound(order) && isSeller(call, order))
      if (!found) throw new Refusal(404, '未找到该快递单号的订单')
      return found.id
    },
  }),
  'GET /api/logistics/order/detail': endpoint({
    params: { orderId: id() },
    answer(call) {
      const order = findSoldOrder(call, call.params.orderId)
      const to = order.delivery.address
      return {
        orderNo: order.no,
        orderState: toOrderRecord(call, order).order_state,
        receiver: to && {
          name: to.name,
          phone: to.phone,
          address: [to.province, to.city, to.county, to.detail].join(''),
        },
        items: codedLines(call, order).map(({ specId, goodsName, specName, count, picture }) => ({
          specId,
          goodsName,
          specName,
          num: count,
          specNumName: '件',
          img: { picThumb: picture },
        })),
      }
    },
  }),
  'POST /api/admin/order/agent/confirm': endpoint({
    params: { orderId: id() },
    // `confirm` returns what is lacking, and an empty list means success.
    answer(call) {
      const lacks = confirm(call, findOrderTo(call, 'confirm', call.params.orderId))
      if (lacks.length) throw new Refusal(1, lacks.join('；'))
    },
  }),
  'GET /api/logistics/express': endpoint({
    params: { orderId: id() },
    answer(call) {
      // Turns the stored carrier name back into its code; a name that isn't in `CARRIERS` gives
      // undefined.
      const { carrier } = usualParcel(findSoldOrder(call, call.params.orderId), 0)
      return { logisticsCode: CARRIERS.find(({ name }) => name === carrier)?.code }
    },
  }),
  'POST /api/logistics/scanning/spec/check': endpoint({
    params: {
      ...codeCheck,
      orderId: id(),
      scannedSpecList: listOf(json<{ specId: number; scanAccumulatedGoodsNum: number }>()),
    },
    answer(call) {
      const { codeValue, scannedSnList, orderId } = call.params
      const code = findCode(call, codeValue)
      // Here the list is looked up by `findCode`, so it has to hold scanned values, unlike the
      // list of the plain scan.
      checkApart(
        code,
        scannedSnList.map((value) => findCode(call, value)),
      )
      checkOrdered(findOrderTo(call, 'ship', orderId), code)
      checkHeld(call, code, call.userId)
      return toScannedCode(code)
    },
  }),
  'POST /api/logistics/deliver/confirm': endpoint({
    params: { orderId: id(), logisticsNo: text(), logisticsCode: text(), codeIds },
    answer(call) {
      const { orderId, logisticsNo, logisticsCode } = call.params
      const order = findOrderTo(call, 'ship', orderId)
      // Too few codes are noticed last, in `bind`; by then the stock and the parcel are booked,
      // and both are undone.
      atomically(call, () => {
        takeFromHome(call, order)
        sendByExpress(call, order, logisticsNo, logisticsCode)
        bind(
          call,
          order,
          call.params.codeIds.map(({ codeId }) => Number(codeId)),
        )
      })
    },
  }),
}
