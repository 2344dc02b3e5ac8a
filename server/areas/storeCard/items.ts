/*
 * Shows what is left of the services in card orders and lets a seller write visits off. usesOf
 * flattens an order's lines into countable uses, which itemsOf turns into rows and writeOff
 * searches by the same ids. The count lives in the order's own parts, so a write-off shows in the
 * next listing.
 */
import type { CardItem, WriteOffLine } from '@/common/api/storeCard/items'
import { type Area, endpoint, id, listOf, paged, paging, Refusal, record } from '../../endpoint'
import { checkWhole } from '../../model/amounts'
import { atomically } from '../../model/atomically'
import { completeOrder, type Order, orders, shipOrder } from '../../model/orders'
import { findShop } from '../../model/shops'
import { partId } from '../order/lines'
import { findOrderTo } from '../order/rights'
import { findOwnOrder, isBuyer, type Viewer } from '../order/roles'
import { cardUses } from '../order/worth'

/** The parts of its lines that are used up one by one. */
const usesOf = ({ lines }: Order) =>
  lines.flatMap((line) =>
    cardUses(line).map(({ part, index, left }) => ({
      id: partId(line, index),
      part,
      left,
      used: part.used ?? 0,
      total: part.count * line.count,
    })),
  )

const itemsOf = (order: Order): CardItem[] =>
  usesOf(order).map(({ id, part, used, total, left }) => ({
    cardItemId: id,
    userId: order.buyerId,
    goodsPic: part.picture,
    goodsCombinedName: part.name,
    specName: part.specName,
    totalNum: total,
    useNum: used,
    availableNum: left,
  }))

/**
 * Expects to run within atomically, as it changes the part first and may ship or complete the
 * order afterwards.
 */
function writeOff(seller: Viewer, { cardItemId, num, userId }: WriteOffLine) {
  // The id is looked up among the orders of the named buyer; whether the seller may touch the
  // order found is left to findOrderTo below.
  const [found] = orders(seller)
    .filter(({ buyerId }) => buyerId === userId)
    .flatMap((order) => usesOf(order).flatMap((use) => (use.id === cardItemId ? { ...use, order } : [])))
  if (!found) throw new Refusal(404, '卡项不存在')
  const order = findOrderTo(seller, 'writeOff', found.order.id)
  checkWhole(num, '数量', 1)
  if (num > found.left) throw new Refusal(1, `${found.part.name}仅剩${found.left}次`)
  // found is a fresh object, but its part is the one that cardUses gave, so the count has to be
  // written there.
  found.part.used = found.used + num
  // Once it is in use it can't be cancelled any more.
  if (order.state === 'toShip') shipOrder(seller, order)
  // usesOf is read anew to see the count just written. One use with a visit left keeps the order
  // open.
  if (usesOf(order).every(({ left }) => !left)) completeOrder(seller, order)
}

/**
 * Includes toShip, as it is the first write-off that ships an order.
 */
const isInForce = ({ state }: Order) => ['toShip', 'shipped', 'completed'].includes(state)

export const endpoints: Area = {
  'GET /api/card/order/list': endpoint({
    params: paging,
    answer(call) {
      const rows = orders(call)
        .filter((order) => order.notes.isCardOrder && isBuyer(call, order) && isInForce(order))
        .map((order) => ({
          orderId: order.id,
          orderNo: order.no,
          shopName: findShop(call, order.shopId).name,
          cardServiceItems: itemsOf(order),
        }))
      return paged(rows.reverse(), call.params)
    },
  }),
  'GET /api/cardItem/list': endpoint({
    params: { ...paging, orderId: id() },
    answer: (call) => paged(itemsOf(findOwnOrder(call, call.params.orderId)), call.params),
  }),
  'POST /api/cardItem/verification': endpoint({
    params: { items: listOf(record({ cardItemId: id(), num: id(), userId: id() })) },
    // The lines run in turn within one atomically block, each reading what the former ones left.
    // If the second asks for too much, the first is undone as well.
    answer(call) {
      if (!call.params.items.length) throw new Refusal(400, '请选择核销商品')
      atomically(call, () => {
        for (const line of call.params.items) writeOff(call, line)
      })
    },
  }),
}
