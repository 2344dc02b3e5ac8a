/*
 * Looks up scanned codes and refuses those that can't join the list being scanned. `findNext`
 * finds the code and holds it against the ones already scanned; then the scan to send tests order
 * and holder, and the scan to return looks for the hop to undo. These endpoints move no code. The
 * bookings therefore run `findCodes`, `checkOrdered` and `hopToUndo` afresh on the ids they are
 * given.
 */
import type { CodeOfSpec, ScannedCode } from '@/common/api/code'
import { type Area, endpoint, id, json, listOf, oneOf, optional, Refusal, text } from '../../endpoint'
import {
  type Code,
  checkApart,
  checkHeld,
  findCode,
  findCodeById,
  findCodeBySn,
  type Hop,
  hops,
  lastHops,
  piecesIn,
  unitOf,
} from '../../model/codes'
import { priceInShop } from '../../model/goods'
import { findOrder, type Order } from '../../model/orders'
import { workShop } from '../../model/shops'
import { ownShelf, stockOf } from '../../model/stock'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { findOrderTo } from '../order/rights'
import { findOwnOrder, isDealersOrder, isSeller, type Viewer } from '../order/roles'

export const codeCheck = { codeValue: text(), scannedSnList: listOf(text()) }
export const codeIds = listOf(json<CodeOfSpec>())

export function toScannedCode(code: Code): ScannedCode {
  const { sn, id: codeId, count: scanCount, goods, spec } = code
  const named = { goodsName: goods.name, specName: spec.name, pic: spec.picture }
  return { sn, codeId, scanCount, unit: unitOf(code), goodsId: goods.id, specId: spec.id, ...named }
}

/**
 * An agent's name goes before the nickname; a person who isn't found gives undefined.
 */
export function nameOf(place: Place, userId?: number) {
  const person = findPerson(place, userId)
  return person?.agent?.name ?? person?.info.nickname
}

/** The codes of one booking, no two of which stand for the same piece. */
export function findCodes(place: Place, ids: number[]): Code[] {
  const codes = [...new Set(ids)].map((codeId) => findCodeById(place, codeId))
  for (const [at, code] of codes.entries()) checkApart(code, codes.slice(0, at))
  return codes
}

/**
 * Compares the spec and not the amount; whether the codes suffice is settled when the shipment is
 * bound.
 */
export function checkOrdered(order: Order, code: Code) {
  if (!order.lines.some(({ specId }) => specId === code.spec.id))
    throw new Refusal(1, '该码的商品不在此订单中')
}

/** The hop that a return undoes: only who sent the goods takes them back. */
export function hopToUndo(seller: Viewer, code: Code): Hop {
  // Hops are compared by identity: if the pieces of a box last moved by different hops, no single
  // hop can be undone for the box.
  const [hop, ...others] = lastHops(seller, code)
  if (others.some((other) => other !== hop)) throw new Refusal(1, '该箱已拆开，请扫描单品码')
  // A return is a hop too, so the same code can't be returned twice in a row.
  if (!hop || hop.move === 'return') throw new Refusal(1, '该码尚未出货，无需退货')
  if (hop.senderId !== seller.userId) throw new Refusal(1, '该码不是由您发出的')
  return hop
}

/** An order to ship, or one that was shipped and still lacks its codes. */
function findOrderToScan(seller: Viewer, orderId: number) {
  // Shipped without codes means that no hop carries this order's id. Such an order is open to its
  // seller here, and the rest must pass the right to ship.
  const order = findOwnOrder(seller, orderId)
  const lacksCodes = order.times.shipped && !hops(seller).some((hop) => hop.orderId === order.id)
  return lacksCodes && isSeller(seller, order) ? order : findOrderTo(seller, 'ship', orderId)
}

/**
 * `codeValue` is what was scanned, while the list holds serial numbers, hence the two different
 * lookups.
 */
function findNext(
  place: Place,
  { codeValue, scannedSnList }: { codeValue: string; scannedSnList: string[] },
) {
  const code = findCode(place, codeValue)
  checkApart(
    code,
    scannedSnList.map((sn) => findCodeBySn(place, sn)),
  )
  return code
}

export const endpoints: Area = {
  'POST /api/securityCode/scan': endpoint({
    params: {
      ...codeCheck,
      logisticsType: oneOf('sell', 'distribution', 'out', 'self'),
      orderId: optional(id()),
    },
    ignored: ['orderGoods', 'orderType', 'userId'],
    answer(call) {
      const { logisticsType, orderId = 0 } = call.params
      const code = findNext(call, call.params)
      // A sale scanned without an order looks for order 0; the other types don't read `orderId`.
      if (logisticsType === 'sell') checkOrdered(findOrderToScan(call, orderId), code)
      checkHeld(call, code, call.userId)
      const { goods, spec } = code
      const price = priceInShop(call, workShop(call).shop_id, spec)
      const available = stockOf(call, ownShelf(call, goods), spec.id)
      return {
        ...toScannedCode(code),
        ...(logisticsType === 'out' && { price, available, specNumName: '件' }),
      }
    },
  }),
  'POST /api/securityCode/return/scan': endpoint({
    params: codeCheck,
    ignored: ['userId'],
    answer(call) {
      const code = findNext(call, call.params)
      const { move, orderId, receiverId, buyerName } = hopToUndo(call, code)
      // Where the hop belongs to an order, the order decides; a hop without one came from a dealer
      // if it was a distribution.
      const isFromDealer = orderId ? isDealersOrder(findOrder(call, orderId)) : move === 'distribution'
      return {
        ...toScannedCode(code),
        return_type: isFromDealer ? ('purchase' as const) : ('common' as const),
        return_user_name: buyerName ?? nameOf(call, receiverId ?? call.userId),
      }
    },
  }),
  'GET /api/securityCode/subSn/get': endpoint({
    params: { sn: text() },
    answer: (call) => ({
      snList: piecesIn(findCodeBySn(call, call.params.sn)).map((piece) => ({
        sn: piece.sn,
        unit: unitOf(piece),
      })),
    }),
  }),
}
